/** The app sends messages under these names. The access rules do not let users take them. */
const namesOfApp: readonly string[] = ['sistema', 'tovalo'];

export const isNameOfApp = (name: string): boolean => namesOfApp.includes(name.trim().toLowerCase());

/** Returns the trimmed name, or an empty text if the name is reserved for the app. */
export const nameForPerson = (name: string | null | undefined): string =>
  name && !isNameOfApp(name) ? name.trim() : '';
