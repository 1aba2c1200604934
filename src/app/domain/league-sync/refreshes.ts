interface Running {
  done: Promise<void>;
  outdated: boolean;
}

/** Loads by key: callers share one that runs, and what is young enough is not loaded again. */
export class Refreshes {
  private readonly running = new Map<string, Running>();
  private readonly doneAt = new Map<string, number>();

  isYoungerThan(key: string, ageMs: number): boolean {
    return Date.now() - (this.doneAt.get(key) ?? -Infinity) < ageMs;
  }

  /** Undefined also when what runs began before the key was marked as stale. */
  runningFor(key: string): Promise<void> | undefined {
    const running = this.running.get(key);
    return running?.outdated ? undefined : running?.done;
  }

  /** What could not be read whole (`load` answers false) counts as not loaded. */
  run(key: string, load: () => Promise<boolean>): Promise<void> {
    const shared = this.runningFor(key);
    if (shared) return shared;
    const before = this.running.get(key)?.done.catch(() => undefined);
    const started: Running = { done: Promise.resolve(), outdated: false };
    this.running.set(key, started);
    started.done = this.follow(key, started, before, load);
    return started.done;
  }

  markStale(key: string): void {
    this.doneAt.delete(key);
    const running = this.running.get(key);
    if (running) running.outdated = true;
  }

  markAllStale(): void {
    for (const key of [...this.doneAt.keys(), ...this.running.keys()]) this.markStale(key);
  }

  private async follow(
    key: string,
    started: Running,
    before: Promise<void> | undefined,
    load: () => Promise<boolean>,
  ): Promise<void> {
    await before;
    this.doneAt.delete(key);
    try {
      if ((await load()) && !started.outdated) this.doneAt.set(key, Date.now());
    } finally {
      if (this.running.get(key) === started) this.running.delete(key);
    }
  }
}
