import { platformAdminHosts } from '../../../config/hosts.config';

/** The same build serves the platform's own host, where it opens on the platform pages. */
export function isPlatformAdminHost(hostname = globalThis.location?.hostname ?? ''): boolean {
  const host = hostname.toLowerCase();
  return platformAdminHosts.includes(host) || host.startsWith('admin.');
}

export const isPlatformContext = (): boolean =>
  isPlatformAdminHost() || (globalThis.location?.pathname ?? '').startsWith('/platform');
