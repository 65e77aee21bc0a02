/** How the platform behaves. Only tests change it, while it runs. */
export interface Switches {
  /** a new teacher must open the link in the mail before the first sign-in */
  confirmation: boolean;
  /** a second start of the same attempt is answered with the first one's row */
  mergeStarts: boolean;
}

export const usual: Switches = { confirmation: true, mergeStarts: true };
