const accountRequest = /\/v1\/(accounts:lookup|token)\b/;

/**
 * At the start, the SDK signs the user out if the accounts service fails, but not if the network fails. This wrapper of
 * `fetch` turns an outage of the service into a network error, so that the user stays signed in.
 */
export function staySignedInThroughOutages(): void {
  const originalFetch = globalThis.fetch;
  globalThis.fetch = async (...request) => {
    const response = await originalFetch(...request);
    const isOutage = response.status >= 500 || response.status === 429;
    if (isOutage && accountRequest.test(String(request[0])))
      throw new TypeError(`The accounts service is unavailable: ${response.status}`);
    return response;
  };
}
