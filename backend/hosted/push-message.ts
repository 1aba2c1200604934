import type { TokenMessage } from 'firebase-admin/messaging';

import type { PushCategory } from '../records/pushes';
import type { SentPush } from '../records/record-world';

/** The channels that the app makes on Android, by which people choose what may ring. */
const channels: Readonly<Record<PushCategory, string>> = {
  chat: 'chat_mentions',
  match: 'match_notifications',
  admin: 'admin_notifications',
};

/** A push as the service takes it; all that it carries for the app is text. */
export function messageOf({ to, title, body, payload }: SentPush): TokenMessage {
  const data = Object.entries(payload).flatMap(([name, value]) =>
    typeof value === 'string' && value ? [[name, value] as const] : [],
  );
  return {
    token: to,
    notification: { title, body },
    data: Object.fromEntries(data),
    android: { priority: 'high', notification: { channelId: channels[payload['category'] as PushCategory] } },
    apns: { payload: { aps: { sound: 'default' } } },
  };
}

const goneCodes = ['messaging/registration-token-not-registered', 'messaging/invalid-registration-token'];

/** The app was removed from the device, or the device has another token by now. */
export const isGone = (failure: { readonly code: string } | undefined): boolean =>
  failure !== undefined && goneCodes.includes(failure.code);
