/** How often this device has stored something at a path, and in a collection. */
const changes = new Map<string, number>();

const count = (place: string): void => void changes.set(place, (changes.get(place) ?? 0) + 1);
const stateOf = (places: readonly string[]): string => places.map((place) => changes.get(place) ?? 0).join();

/**
 * What is asked for while a change is on its way may be answered as it was before, and arrive after it: the own result
 * would vanish from the screen again.
 */
export const ownChanges = {
  /** Before whoever made the change hears that it is stored. */
  add(paths: Iterable<string>): void {
    const stored = new Set(paths);
    const collections = new Set([...stored].map((path) => path.slice(0, path.lastIndexOf('/'))));
    for (const place of [...stored, ...collections]) count(place);
  },

  /** Asks again as long as this device has changed something in these places meanwhile. */
  async seen<T>(places: readonly string[], ask: () => Promise<T>): Promise<T> {
    const before = stateOf(places);
    const answer = await ask();
    return stateOf(places) === before ? answer : ownChanges.seen(places, ask);
  },
};
