import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import type { Draft } from '../documents/documents';
import { isFields, text, type Fields } from '../documents/values';
import type { PushLevel } from './push-audience';
import type { PushWords } from './push-words';
import type { RecordWorld, SentPush } from './record-world';

export type PushCategory = 'chat' | 'match' | 'admin';

/** The user setting that turns off each category. */
const settingOf: Readonly<Record<PushCategory, string>> = {
  chat: 'chatEnabled',
  match: 'matchEnabled',
  admin: 'adminEnabled',
};

/** The payload of a push. The app opens this target when the user taps it. */
export interface PushTarget {
  readonly kind: string;
  readonly category: PushCategory;
  readonly targetType: 'chat' | 'match' | 'training' | 'training_admin';
  readonly leagueId?: string;
  readonly channelId?: string;
  readonly messageId?: string;
  readonly divisionId?: string;
  readonly matchId?: string;
  readonly clubId?: string;
  readonly groupId?: string;
  readonly requestId?: string;
  readonly notificationId?: string;
}

/**
 * Sends a push to each of the user's devices, in the user's language, unless the user has switched off this category.
 */
export function push(world: RecordWorld, draft: Draft, userId: string, target: PushTarget, words: PushWords): void {
  const devices = devicesOf(draft, userId);
  if (devices.length === 0) return;
  const profile = draft.get(`users/${userId}`)?.fields;
  const stored = profile?.['notificationSettings'];
  const settings = isFields(stored) ? stored : {};
  if (settings['pushEnabled'] === false || settings[settingOf[target.category]] === false) return;
  const { title, body } = words(normalizeAppLanguage(text(profile?.['language'])));
  const content = { kind: target.kind, title, body, sentAt: draft.now.toISOString(), payload: { ...target, userId } };
  for (const to of devices) world.pushes.push({ to, ...content });
}

/** Deletes the token of a device that the push service no longer reaches. */
export function forgetDevice(draft: Draft, { to, payload }: SentPush): void {
  for (const { path } of draft.find(`users/${text(payload['userId'])}/pushTokens`, { token: to })) draft.remove(path);
}

/** The maximum number of devices per user. Each push reads all of the user's tokens, so more would raise its cost. */
const mostDevices = 20;

/** Returns the user's most recently updated devices. Deletes the tokens of older ones, up to 200 at once. */
function devicesOf(draft: Draft, userId: string): string[] {
  const known = draft.list(`users/${userId}/pushTokens`);
  const latest = [...known].sort((a, b) => b.updatedAt.getTime() - a.updatedAt.getTime());
  for (const { path } of latest.slice(mostDevices, mostDevices + 200)) draft.remove(path);
  return latest
    .slice(0, mostDevices)
    .flatMap(({ fields }) => (fields['enabled'] === true ? text(fields['token']) : []));
}

/** Returns the notification level that the user has chosen for a channel, from the row of this channel. */
export const levelIn = (row: Fields | undefined): PushLevel =>
  (['all', 'mentions', 'muted'] as const).find((level) => level === row?.['level']);
