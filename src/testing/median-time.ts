declare module 'vitest' {
  interface TaskMeta {
    /** The time that a benchmark has measured. `npm run bench` prints it. */
    milliseconds?: number;
  }
}

export function medianTime(runs: number, work: (run: number) => void): number {
  const times = Array.from({ length: runs }, (_, run) => {
    const start = performance.now();
    work(run);
    return performance.now() - start;
  });
  return times.sort((a, b) => a - b)[Math.floor(runs / 2)] ?? NaN;
}
