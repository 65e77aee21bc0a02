/** How the platform behaves. Only tests change it, while it runs. */
export const usual = {
  /** a new teacher must open the link in the mail before the first sign-in */
  confirmation: true,
  /** a second start of the same attempt is answered with the first one's row */
  mergeStarts: true,
  /** lists come without an `ETag`, so that a browser has to fetch them whole each time */
  unstamped: false,
  /** `HEAD` doesn't tell how long a list is */
  unmeasured: false,
  /** nobody answers for the hosted auth and database service */
  hostedAway: false,
};
export type Switches = typeof usual;
