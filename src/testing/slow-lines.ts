import type { RefusalCode } from './refusals';

const requests = XMLHttpRequest.prototype;
/** Read only once: a test that runs again would read the spies of its first try. */
const { open, send, setRequestHeader } = requests;

/** Delays each database request by a random time of up to `longestMs`. */
export function slowLines(longestMs: number, random: () => number): void {
  const slow = new WeakSet<XMLHttpRequest>();
  vi.spyOn(requests, 'open').mockImplementation(function (this: XMLHttpRequest, ...request: unknown[]) {
    if (/documents:(batchGet|commit|runQuery)/.test(String(request[1]))) slow.add(this);
    return open.apply(this, request as Parameters<typeof open>);
  });
  vi.spyOn(requests, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
    if (!slow.has(this)) return send.call(this, body);
    const [there = 0, whole = 0] = [random(), random()].sort((a, b) => a - b);
    const handler = this.onreadystatechange;
    this.onreadystatechange = (event) => setTimeout(() => handler?.call(this, event), (whole - there) * longestMs);
    setTimeout(() => send.call(this, body), there * longestMs);
  });
}

/** When the connection is lost: before the request arrives, before the response arrives, or after the response. */
export type Cut = 'before' | 'during' | 'after';

/** Returns a function that completes the request with a fake response. */
function answerFor(request: XMLHttpRequest) {
  const handler = request.onreadystatechange;
  return (status: number, responseText: string): void => {
    for (const [name, value] of Object.entries({ readyState: 4, status, responseText })) {
      Object.defineProperty(request, name, { value });
    }
    handler?.call(request, new Event('readystatechange'));
  };
}

/** Returns `cut`, which breaks the connection for requests about one match or refuses its writes, until `mend`. */
export function breakableLines() {
  const cuts = new Map<string, Cut | RefusalCode>();
  vi.spyOn(requests, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
    const text = String(body);
    const [matchId = '', where] = [...cuts].find(([id]) => text.includes(`${id}"`) || text.includes(`${id}__`)) ?? [];
    const handler = this.onreadystatechange;
    const answer = answerFor(this);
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
        else handler?.call(this, event);
      };
    }
    send.call(this, body);
  });
  return {
    cut: (matchId: string, where: Cut | RefusalCode): void => void cuts.set(matchId, where),
    mend: (): void => cuts.clear(),
  };
}

/** A failure of a single write: its response is lost, or the browser sends it twice and gets the second response. */
export type Mishap = 'unheard' | 'twice';

/** Returns `cut`, which makes this device's next write fail. A `Cut` also blocks all later requests until `mend`. */
export function breakableLine() {
  let cut: Cut | Mishap | 'refused' | undefined;
  const isDead = () => cut === 'before';
  const refused = JSON.stringify({ error: { status: 'PERMISSION_DENIED', message: 'PERMISSION_DENIED' } });
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => !['before', 'during', 'after'].includes(cut ?? ''));
  /** Uses up the failure. Returns what happens to the response of this write. */
  function strike() {
    const struck = cut;
    cut = struck === 'unheard' || struck === 'twice' ? undefined : 'before';
    return { isLost: struck === 'during' || struck === 'unheard', isTwice: struck === 'twice' };
  }

  const ask = window.fetch.bind(window);
  const known = new WeakMap<XMLHttpRequest, { readonly address: string; readonly headers: Headers }>();
  vi.spyOn(requests, 'open').mockImplementation(function (this: XMLHttpRequest, ...request: unknown[]) {
    known.set(this, { address: String(request[1]), headers: new Headers() });
    return open.apply(this, request as Parameters<typeof open>);
  });
  vi.spyOn(requests, 'setRequestHeader').mockImplementation(function (this: XMLHttpRequest, name, value) {
    known.get(this)?.headers.set(name, value);
    setRequestHeader.call(this, name, value);
  });
  vi.spyOn(requests, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
    const answer = answerFor(this);
    if (isDead()) return void setTimeout(() => answer(0, ''));
    if (!cut || !String(body).includes('"writes":[{')) return send.call(this, body);
    if (cut === 'refused') return void setTimeout(() => answer(403, refused));
    if (cut === 'twice') {
      strike();
      const { address, headers } = known.get(this)!;
      return void ask(address, { method: 'POST', headers, body: String(body) }).then(() => send.call(this, body));
    }
    const handler = this.onreadystatechange;
    let isLost: boolean | undefined;
    this.onreadystatechange = (event) => {
      if (this.readyState !== 4) return;
      isLost ??= strike().isLost;
      if (isLost) answer(0, '');
      else handler?.call(this, event);
    };
    send.call(this, body);
  });

  const lost = () => new TypeError('Failed to fetch');
  vi.spyOn(window, 'fetch').mockImplementation(async (address, options) => {
    const isFunction = String(address).includes('/europe-west1/');
    if (!cut || !isFunction) return ask(address, options);
    if (isDead()) throw lost();
    if (cut === 'refused') return new Response(refused, { status: 403 });
    const response = await ask(address, options);
    const { isLost, isTwice } = strike();
    if (isLost) throw lost();
    return isTwice ? ask(address, options) : response;
  });
  return {
    cut: (where: Cut | Mishap | 'refused'): void => void (cut = where),
    /** Whether the failure has yet to happen, or still blocks requests. */
    isCut: (): boolean => cut !== undefined,
    mend: (): void => void (cut = undefined),
  };
}
