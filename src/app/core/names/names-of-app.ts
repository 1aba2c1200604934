/** The app itself speaks under these names: the access rules let no account bear them. */
const namesOfApp: readonly string[] = ['sistema', 'tovalo'];

export const isNameOfApp = (name: string): boolean => namesOfApp.includes(name.trim().toLowerCase());

/** The name as an account may bear it, or "". */
export const nameForPerson = (name: string | null | undefined): string =>
  name && !isNameOfApp(name) ? name.trim() : '';
