import { clock } from '../../../core/tools/clock';
/** The characters of invite codes. I, O, 0 and 1 are left out, because they are easily confused. */
const codeCharacters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

export const createClubInviteShortCode = (): string =>
  `TVO-${[...crypto.getRandomValues(new Uint8Array(5))].map((byte) => codeCharacters[byte % 32]).join('')}`;

/** A random UUID. `crypto.randomUUID` only exists in secure contexts. */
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

/** Returns the same local time of day, `days` days later, even if the clocks change in between. */
export function createIsoDateAfterDays(days: number, now = clock.now()): string {
  const then = new Date(now);
  then.setDate(then.getDate() + days);
  return then.toISOString();
}
