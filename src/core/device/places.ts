type Place = (name: string) => string;

let placeOfRecord: Place = name => name;

/** `owners.ts` keeps people's records apart. A student's page reads none of them, and doesn't load it. */
export function findPlacesBy(find: Place): void {
  placeOfRecord = find;
}

/** Where the record stands that the code knows by `name`, a key or a database. */
export const placeOf: Place = name => placeOfRecord(name);
