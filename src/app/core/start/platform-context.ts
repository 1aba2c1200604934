import { platformAdminHosts } from '../../../config/hosts.config';

/** The same build also serves the host of the platform, where it opens the platform pages. */
export function isPlatformAdminHost(hostname = globalThis.location?.hostname ?? ''): boolean {
  const host = hostname.toLowerCase();
  return platformAdminHosts.includes(host) || host.startsWith('admin.');
}

/** The address of a platform page: on this host if the platform has none of its own. */
export const platformAddress = (path: string, [host = '.example'] = platformAdminHosts): string =>
  host.endsWith('.example') ? path : `https://${host}${path}`;

export const isPlatformContext = (): boolean =>
  isPlatformAdminHost() || (globalThis.location?.pathname ?? '').startsWith('/platform');
