const codeSigns = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** A code that can be read out: nothing in it looks like something else. */
export const createClubInviteShortCode = (): string =>
  `TVO-${[...crypto.getRandomValues(new Uint8Array(5))].map((byte) => codeSigns[byte % 32]).join('')}`;

/** A random UUID; the browser's own exists only where the page came over a safe connection. */
export function createPlayerInviteToken(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const digits = [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join('');
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

interface LinkedInvite {
  readonly token: string;
  readonly clubInviteId: string;
  readonly code: string;
}

export function buildPlayerInvitationLink(origin: string, { token, clubInviteId, code }: LinkedInvite): string {
  const query = new URLSearchParams({ invite: token, clubInviteId, code });
  return `${origin}/invite/${encodeURIComponent(code)}?${query}`;
}

/** On the admin's calendar, at the same time of day. */
export function createIsoDateAfterDays(days: number, now = new Date()): string {
  const then = new Date(now);
  then.setDate(then.getDate() + days);
  return then.toISOString();
}
