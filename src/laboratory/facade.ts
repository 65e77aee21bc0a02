import { page, publish } from '../core/page';

/** Adds handlers to `MAPEH_LAB`, the one object that grows as the laboratory's files arrive. */
export function addToFacade(members: object): void {
  publish({ MAPEH_LAB: Object.assign((page as { MAPEH_LAB?: object }).MAPEH_LAB ?? {}, members) });
}
