/** A failure's own words, without the service's name before them and its code behind them. */
export function backendMessage(failure: unknown, fallback: string): string {
  const message = String((failure as { message?: unknown } | null)?.message ?? '').trim();
  return message.replace(/^firebase:\s*/i, '').replace(/\s*\([^()]*\)\.?$/, '') || fallback;
}
