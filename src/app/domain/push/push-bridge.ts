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
  await FirebaseMessaging.addListener('tokenReceived', ({ token }) => events.registered(token));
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

let lastToken = '';
let deletedToken = '';

/** Android answers before a token is deleted, and until then hands it out again. Without a connection, it remains. */
export async function registerDevice(): Promise<string> {
  for (let wait = 500; ; wait += 500) {
    lastToken = (await FirebaseMessaging.getToken()).token;
    if (lastToken !== deletedToken || wait > 5000) return lastToken;
    await pause(wait);
  }
}

/** Without a connection, an iPhone tries for a minute. It goes on after this timeout, so that a sign-out doesn't wait. */
export function unregisterDevice(): Promise<void> {
  deletedToken = lastToken;
  return withPatience(FirebaseMessaging.deleteToken(), 3000);
}
