/**
 * Splits the source of a rules file into texts, numbers, words and signs, and gives the parser one
 * position that moves forward through them. The parser looks at `next`, and then takes the token,
 * demands it or fails with its line.
 */
const token =
  /\s+|\/\/[^\n]*|\/\*[^]*?\*\/|(?<text>'(?:[^'\\\n]|\\.)*'|"(?:[^"\\\n]|\\.)*")|(?<number>\d+(?:\.\d+)?)|(?<word>[A-Za-z_]\w*)|(?<sign>&&|\|\||[=!<>]=|\$\(|[^\s\w])/gy;

/**
 * Any other escaped character stands for itself: `\'` is a quote.
 */
const escapes: Readonly<Record<string, string>> = { n: '\n', r: '\r', t: '\t' };

export class Tokens {
  private readonly found: readonly RegExpExecArray[];
  private at = 0;

  constructor(private readonly source: string) {
    // Spaces and comments match without a named group and are dropped here. An empty text stays,
    // because its group includes the quotes.
    this.found = [...source.matchAll(token)].filter(({ groups = {} }) => Object.values(groups).some(Boolean));
  }

  get next(): string {
    return this.found[this.at]?.[0] ?? '';
  }

  take(): string {
    const taken = this.next;
    this.at += 1;
    return taken;
  }

  takeIf(wanted: string): boolean {
    const isNext = this.next === wanted;
    if (isNext) this.at += 1;
    return isNext;
  }

  expect(...wanted: readonly string[]): void {
    for (const one of wanted) if (!this.takeIf(one)) this.fail(`"${one}"`);
  }

  word(): string {
    return this.found[this.at]?.groups?.['word'] ? this.take() : this.fail('a name');
  }

  /** Reads a text or number; undefined if the next token is something else. */
  literal(): string | number | undefined {
    const { text, number } = this.found[this.at]?.groups ?? {};
    if (number) return Number(this.take());
    if (!text) return undefined;
    return this.take()
      .slice(1, -1)
      .replace(/\\(.)/g, (_, sign: string) => escapes[sign] ?? sign);
  }

  /** Reads items that are separated by commas, up to the token `end`. */
  list<T>(end: string, item: () => T): T[] {
    const items: T[] = [];
    while (!this.takeIf(end)) {
      items.push(item());
      // Allows a comma after the last item, but not a missing one between two items.
      if (!this.takeIf(',') && this.next !== end) this.fail(`"${end}"`);
    }
    return items;
  }

  fail(wanted: string): never {
    // At the end of the source there is no index, so the whole text is sliced and the last line is
    // reported.
    const line = this.source.slice(0, this.found[this.at]?.index).split('\n').length;
    throw new SyntaxError(`Line ${line}: ${wanted} expected, but found "${this.next}".`);
  }
}
