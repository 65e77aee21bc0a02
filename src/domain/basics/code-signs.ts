/**
 * What new codes are made of. Students copy them from a board, so neither sign of a pair that looks alike there is in them:
 * O and 0, I and 1, S and 5, Z and 2, B and 8.
 */
export const CODE_SIGNS = 'ACDEFGHJKLMNPQRTUVWXY34679';
