/** The open page and the open dialogs, each since it was opened: one that opens again is another one. */
const open = new Set<object>();

/** Since which navigation the user has been on the current page. */
let visit = {};
export const notePage = (): void => void (visit = {});

/** Returns a function that says whether the user has left the current page since. */
export function departure(): () => boolean {
  const before = visit;
  return () => visit !== before;
}

let session = {};
/** Notes that the user has signed out, or another one in. */
export const noteUser = (): void => void (session = {});

/** Returns a function that says whether the same user is still signed in. */
export function sameUser(): () => boolean {
  const before = session;
  return () => session === before;
}

/** Notes that a page or a dialog opens. Returns a function to call when it closes. */
export function noteOpened(): () => void {
  const opened = {};
  open.add(opened);
  return () => void open.delete(opened);
}

/** Returns a function that says whether the user is still there: they have opened no other page or dialog since. */
export function whereabouts(): () => boolean {
  const before = new Set(open);
  return () => [...open].every((opened) => before.has(opened));
}

/** The address of a page without its parameters. */
export const pathOf = (url: string): string | undefined => url.split(/[?#]/)[0];
