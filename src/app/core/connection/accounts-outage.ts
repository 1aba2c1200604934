const accountRequest = /\/v1\/(accounts:lookup|token)\b/;

/**
 * While the app starts, the SDK signs the user out if the accounts service fails, but not if the network does. So this
 * reports an outage of the service as a network error.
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
