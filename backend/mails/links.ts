import { appWebHost } from '../../src/config/hosts.config';

export const isLoopback = (hostname: string): boolean =>
  /^(localhost|.+\.localhost|127\.0\.0\.1|\[::1\])$/.test(hostname);

/** Where everybody finds the app. */
export const appOrigin = `https://${appWebHost}`;

/**
 * On a developer's machine mails lead to the page there, by the first of these addresses that is one. The phone apps'
 * pages have addresses like "https://localhost", which nothing else can open.
 */
export function nearOrigin(...addresses: readonly unknown[]): string {
  for (const address of addresses) {
    if (typeof address !== 'string' || !URL.canParse(address)) continue;
    const { protocol, hostname, origin } = new URL(address);
    if (protocol === 'http:' && isLoopback(hostname)) return origin;
  }
  return appOrigin;
}
