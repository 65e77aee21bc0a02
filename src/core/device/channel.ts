/** What open pages of one browser tell each other about attempts and sign-outs. */
export interface DashboardMessage {
  type:
    | 'assessment_progress'
    | 'assessment_started'
    | 'assessment_completed'
    | 'sync_bug_report'
    | 'assessment_reset_by_teacher'
    | 'attempt_opened'
    | 'signed_out';
  [field: string]: unknown;
}

export const DASHBOARD_CHANNEL = 'teacher_dashboard_updates';
export const DEVICE_CHANNEL = 'ovrana_device_sync';
export const SIGN_OUT_CHANNEL = 'ovrana_sign_outs';

/** Tells the other pages; one without the channel simply hears nothing. */
export function post(message: DashboardMessage, ...channels: string[]): void {
  for (const name of channels.length ? channels : [DASHBOARD_CHANNEL]) {
    try {
      const channel = new BroadcastChannel(name);
      channel.postMessage(message);
      channel.close();
    } catch (error) {
      console.warn(`⚠️ ${message.type} could not be posted`, error);
    }
  }
}

/** Hears the messages of a channel until the returned function is called. */
export function listen(channelName: string, heard: (message: DashboardMessage) => void): () => void {
  try {
    const channel = new BroadcastChannel(channelName);
    channel.onmessage = event => heard(event.data as DashboardMessage);
    return () => channel.close();
  } catch {
    // Firefox refuses channels where site data is blocked.
    return () => {};
  }
}

/** A teacher took an attempt back: dashboards hear it first, then the student's own page. */
export function postReset(attempt: { studentLrn?: string; lessonId?: unknown; resultId: unknown }): void {
  post({ type: 'assessment_reset_by_teacher', ...attempt }, DASHBOARD_CHANNEL, DEVICE_CHANNEL);
}
