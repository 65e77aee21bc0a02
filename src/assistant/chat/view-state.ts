import type { AssistantTurn } from '../../domain/assistant/conversation';

export interface Bubble extends AssistantTurn {
  id: string;
}

/** What only the panel needs to know. `bubbles` are this visit's messages: stored turns are not drawn again. */
export const view = {
  bubbles: [] as Bubble[],
  indicator: null as 'typing' | 'thinking' | null,
  showsSuggestions: true,
  showsMemories: false,
  /** the Listen button whose reply is being read */
  speakingId: '',
};

let draw = (): void => {};

/** The panel imports every operation for its controls, so they reach it through here. */
export function onRedraw(listener: () => void): void {
  draw = listener;
}

export function redraw(changes: Partial<typeof view> = {}): void {
  Object.assign(view, changes);
  draw();
}
