const whoIsHere = /\/v1\/(accounts:lookup|token)\b/;

/**
 * While the app opens, the SDK signs out whoever the accounts service doesn't confirm, also when that is only out of
 * order. A broken connection it sits out, so an outage is told to it as one.
 */
export function staySignedInThroughOutages(): void {
  const ask = globalThis.fetch;
  globalThis.fetch = async (...request) => {
    const answer = await ask(...request);
    const isOut = answer.status >= 500 || answer.status === 429;
    if (isOut && whoIsHere.test(String(request[0])))
      throw new TypeError(`The accounts service is out: ${answer.status}`);
    return answer;
  };
}
