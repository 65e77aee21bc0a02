import { publish } from '../core/page';

/** The members of `MAPEH_LAB` that code calls. The engine adds the types of its own. */
export interface Laboratory {
  /** Draws the laboratory into the element with this id, the dashboard's by default. */
  init(containerId?: string): Promise<void>;
}

declare module '../core/page' {
  interface PageOperations {
    MAPEH_LAB: Laboratory;
  }
}

export const DEFAULT_ROOT = 'mapeh-lab-root';

/** A screen calls through this what it can't import: the screens that draw it. */
export const lab = {} as Laboratory;

/** Adds handlers to `MAPEH_LAB`, the one object that grows as the laboratory's files arrive. */
export function addToFacade(members: object): void {
  publish({ MAPEH_LAB: Object.assign(lab, members) });
}
