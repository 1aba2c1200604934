import { linkedPaths, linkScheme } from '../../../../phone-apps.config';
import { appWebHost } from '../../../config/hosts.config';
import { parseUrl } from '../tools/urls';

const deepLinkConfig = {
  appLinkHost: appWebHost,
  customScheme: linkScheme,
  invitePath: linkedPaths.invite,
  loginPath: linkedPaths.signIn,
} as const;

const { appLinkHost, customScheme, invitePath, loginPath } = deepLinkConfig;

const segmentsOf = (path: string): string[] => path.split('/').filter((segment) => segment !== '');

const firstPathSegment = (path: string): string => segmentsOf(path)[0] ?? '';

const normalizeInternalPath = (path: string): string => `/${path.replace(/^\//, '').replace(/\/+$/, '')}`;

/** The route of a deep link, or null: only invitations and the sign-in page have one. */
export function toInternalRoute(link: string): string | null {
  const url = parseUrl(link);
  if (!url) return null;
  const scheme = url.protocol.slice(0, -1);
  if (scheme === customScheme) return mapCustomSchemeUrl(url.hostname.toLowerCase(), url.pathname, url.search);
  const onAppHost = (scheme === 'https' || scheme === 'http') && url.hostname === appLinkHost;
  return onAppHost ? mapHttpUrl(url.pathname, url.search) : null;
}

function mapCustomSchemeUrl(host: string, path: string, query: string): string | null {
  if (host === 'invite') {
    const code = firstPathSegment(path);
    return code ? `${invitePath}/${encodeURIComponent(code)}${query}` : `${invitePath}${query}`;
  }
  if (host === 'auth' && path.startsWith('/login')) return `${loginPath}${query}`;
  return mapHttpUrl(`/${[host, ...segmentsOf(path)].join('/')}`, query);
}

function mapHttpUrl(path: string, query: string): string | null {
  const route = normalizeInternalPath(path);
  const known = route === invitePath || route.startsWith(`${invitePath}/`) || route === loginPath;
  return known ? `${route}${query}` : null;
}
