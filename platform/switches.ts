/** How the platform behaves. Only tests change it, while it runs. */
export interface Switches {
  /** a new teacher must open the link in the mail before the first sign-in */
  confirmation: boolean;
  /** a second start of the same attempt is answered with the first one's row */
  mergeStarts: boolean;
  /** lessons bring their lists as JSON text */
  listsAsText: boolean;
  /** results bring their start as "YYYY-MM-DD HH:MM:SS", in UTC and without saying so */
  plainTimes: boolean;
  /** lists come without an `ETag`, so that a browser has to fetch them whole each time */
  unstamped: boolean;
  /** `HEAD` doesn't tell how long a list is */
  unmeasured: boolean;
  /** nobody answers for the hosted auth and database service */
  hostedAway: boolean;
  /** how far the server's clock is ahead, in ms */
  clockShift: number;
}

export const usual: Switches = {
  confirmation: true,
  mergeStarts: true,
  listsAsText: false,
  plainTimes: false,
  unstamped: false,
  unmeasured: false,
  hostedAway: false,
  clockShift: 0,
};
