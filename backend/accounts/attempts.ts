export class Attempts {
  private readonly times = new Map<string, number[]>();

  constructor(
    private readonly limit: number,
    private readonly span: number,
  ) {}

  isExhausted(key: string): boolean {
    return this.recent(key).length >= this.limit;
  }

  add(key: string): void {
    this.times.set(key, [...this.recent(key), Date.now()]);
  }

  forget(key: string): void {
    this.times.delete(key);
  }

  private recent(key: string): number[] {
    const since = Date.now() - this.span;
    return (this.times.get(key) ?? []).filter((time) => time > since);
  }
}
