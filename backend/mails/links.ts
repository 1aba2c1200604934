import { appWebHost } from '../../src/config/hosts.config';

export const isLoopback = (hostname: string): boolean =>
  /^(localhost|.+\.localhost|127\.0\.0\.1|\[::1\])$/.test(hostname);

const isOwn = ({ protocol, host, hostname }: URL): boolean =>
  protocol === 'https:' ? host === appWebHost || isLoopback(hostname) : protocol === 'http:' && isLoopback(hostname);

/** The first of these addresses that is the app's own: a mail in its name leads nowhere else. */
export function linkOrigin(...addresses: readonly unknown[]): string {
  for (const address of addresses) {
    if (typeof address === 'string' && URL.canParse(address) && isOwn(new URL(address))) return new URL(address).origin;
  }
  return `https://${appWebHost}`;
}
