import { App } from '@capacitor/app';
import { FirebaseMessaging, type Channel } from '@capacitor-firebase/messaging';
import { Capacitor } from '@capacitor/core';

import { withPatience } from '../../core/connection/patience';
import { pause } from '../../core/tools/time';

export interface PushEvents {
  readonly registered: (token: string) => void;
  readonly tapped: (data: unknown) => void;
  readonly resumed: () => void;
}

/**
 * The kinds of notifications in Android's settings, where users can silence each one. All have a high importance, and
 * hide their content on the lock screen.
 */
const androidChannels: readonly Channel[] = [
  {
    id: 'chat_mentions',
    name: 'Menções no chat',
    description: 'Notificações quando alguém te menciona numa conversa.',
  },
  {
    id: 'match_notifications',
    name: 'Jogos',
    description: 'Resultados, reagendamentos e ações relacionadas com jogos.',
  },
  {
    id: 'admin_notifications',
    name: 'Administração',
    description: 'Alertas administrativos e ações da liga.',
  },
].map((channel) => ({ ...channel, importance: 4, visibility: 0, vibration: true }));

/** Connects the native push notifications. Load this on a device only. */
export async function listenToPushes(events: PushEvents): Promise<void> {
  await FirebaseMessaging.addListener('tokenReceived', ({ token }) => {
    lastToken = token;
    events.registered(token);
  });
  await FirebaseMessaging.addListener('notificationActionPerformed', ({ notification }) =>
    events.tapped(notification.data),
  );
  if (Capacitor.getPlatform() === 'android') {
    for (const channel of androidChannels) await FirebaseMessaging.createChannel(channel);
  }
  await App.addListener('appStateChange', ({ isActive }) => {
    if (isActive) events.resumed();
  });
}

export const checkPermission = async (): Promise<string> => (await FirebaseMessaging.checkPermissions()).receive;
export const requestPermission = async (): Promise<string> => (await FirebaseMessaging.requestPermissions()).receive;

/** A phone can go on deleting a token for this long after it has answered. Until then, it hands the token out again. */
const deletionMs = 30_000;
let lastToken: string | undefined;
/** The last deletion. Its token is unknown if this run of the app has not asked for it before. */
let deletion: { token?: string; readonly endsAt: number } | undefined;

/** Returns the device's token. After a deletion, it waits for a new one: the old one would soon be dead. */
export async function registerDevice(): Promise<string> {
  for (;;) {
    const { token } = await FirebaseMessaging.getToken();
    lastToken = token;
    if (!deletion || performance.now() > deletion.endsAt) return token;
    deletion.token ??= token;
    if (token !== deletion.token) return token;
    await pause(1000);
  }
}

/** Without a connection, an iPhone tries for a minute. It goes on after this timeout, so that a sign-out doesn't wait. */
export function unregisterDevice(): Promise<void> {
  deletion = { token: lastToken, endsAt: performance.now() + deletionMs };
  return withPatience(FirebaseMessaging.deleteToken(), 3000);
}
