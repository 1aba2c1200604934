import type { RefusalCode } from './refusals';

/** Numbers that look random and are the same for the same seed, so that a failing order can be played again. */
export function randomFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Every request for documents takes up to `longestMs` there and back, each on its own. */
export function slowLines(longestMs: number, random: () => number): void {
  const requests = XMLHttpRequest.prototype;
  const { open, send } = requests;
  const slow = new WeakSet<XMLHttpRequest>();
  vi.spyOn(requests, 'open').mockImplementation(function (this: XMLHttpRequest, ...request: unknown[]) {
    if (/documents:(batchGet|commit|runQuery)/.test(String(request[1]))) slow.add(this);
    return open.apply(this, request as Parameters<typeof open>);
  });
  vi.spyOn(requests, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
    if (!slow.has(this)) return send.call(this, body);
    const [there = 0, whole = 0] = [random(), random()].sort((a, b) => a - b);
    const told = this.onreadystatechange;
    this.onreadystatechange = (event) => setTimeout(() => told?.call(this, event), (whole - there) * longestMs);
    setTimeout(() => send.call(this, body), there * longestMs);
  });
}

/** Where the line breaks: on the way to the backend, on the way back, or once the match is stored. */
export type Cut = 'before' | 'during' | 'after';

/** Breaks the line for all that concerns one match, or has the backend turn down what would change it, until mended. */
export function breakableLines() {
  const cuts = new Map<string, Cut | RefusalCode>();
  const requests = XMLHttpRequest.prototype;
  const { send } = requests;
  vi.spyOn(requests, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
    const text = String(body);
    const [matchId = '', where] = [...cuts].find(([id]) => text.includes(`${id}"`) || text.includes(`${id}__`)) ?? [];
    const told = this.onreadystatechange;
    const answer = (status: number, responseText: string) => {
      for (const [name, value] of Object.entries({ readyState: 4, status, responseText })) {
        Object.defineProperty(this, name, { value });
      }
      told?.call(this, new Event('readystatechange'));
    };
    const lose = () => answer(0, '');
    if (where === 'before') return void setTimeout(lose);
    const stores = text.includes('"update"') && text.includes(`/matches/${matchId}"`);
    if (where && where !== 'during' && where !== 'after') {
      const status = where.toUpperCase().replaceAll('-', '_');
      if (stores) return void setTimeout(() => answer(500, JSON.stringify({ error: { status, message: status } })));
    } else if (where && stores) {
      this.onreadystatechange = (event) => {
        if (this.readyState !== 4) return;
        cuts.set(matchId, 'before');
        if (where === 'during') lose();
        else told?.call(this, event);
      };
    }
    send.call(this, body);
  });
  return {
    cut: (matchId: string, where: Cut | RefusalCode): void => void cuts.set(matchId, where),
    mend: (): void => cuts.clear(),
  };
}
