/**
 * As the student's list and the teacher's views show them. A new one also belongs into the rules that students read before
 * they start (`attempt/instructions.html`), and into what the privacy text says of the monitor.
 */
export const VIOLATION_TYPES = {
  TAB_CHANGE: 'Tab Change',
  SCREENSHOT: 'Screenshot Attempt',
  COPY_PASTE: 'Copy/Paste Attempt',
  PAGE_RELOAD: 'Page Reload/Refresh',
  APP_SWITCH: 'Application/Window Switch',
  LOGOUT_ATTEMPT: 'Logout Attempt',
} as const;
