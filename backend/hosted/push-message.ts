import type { TokenMessage } from 'firebase-admin/messaging';

import type { PushCategory } from '../records/pushes';
import type { SentPush } from '../records/record-world';

/** The notification channels that the app creates on Android. */
const channels: Readonly<Record<PushCategory, string>> = {
  chat: 'chat_mentions',
  match: 'match_notifications',
  admin: 'admin_notifications',
};

/** Converts a push to the format of the push service, which accepts only texts as data. */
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

/** Earlier releases of the iPhone app stored a token of Apple's own push service, which Firebase doesn't know. */
export const isAppleToken = (token: string): boolean => /^[\dA-F]{64}$/i.test(token);

const goneCodes = ['messaging/registration-token-not-registered', 'messaging/invalid-registration-token'];

/** Whether the device can't be reached any more: the app was uninstalled, or the device has a new token. */
export const isGone = (failure: { readonly code: string } | undefined): boolean =>
  failure !== undefined && goneCodes.includes(failure.code);
