import { appWebHost } from '../../src/config/hosts.config';

export const isLoopback = (hostname: string): boolean =>
  /^(localhost|.+\.localhost|127\.0\.0\.1|\[::1\])$/.test(hostname);

/** The app's public address. */
export const appOrigin = `https://${appWebHost}`;

/**
 * Returns the first of these addresses that is on this machine, otherwise the app's public address. The phone apps have
 * origins such as "https://localhost", which work only inside the app.
 */
export function nearOrigin(...addresses: readonly unknown[]): string {
  for (const address of addresses) {
    if (typeof address !== 'string' || !URL.canParse(address)) continue;
    const { protocol, hostname, origin } = new URL(address);
    if (protocol === 'http:' && isLoopback(hostname)) return origin;
  }
  return appOrigin;
}
