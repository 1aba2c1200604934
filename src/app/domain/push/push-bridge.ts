import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { PushNotifications, type Channel } from '@capacitor/push-notifications';

export interface PushEvents {
  readonly registered: (token: string) => void;
  readonly refused: (error: unknown) => void;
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
  await PushNotifications.addListener('registration', ({ value }) => events.registered(value));
  await PushNotifications.addListener('registrationError', events.refused);
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    events.tapped(notification.data),
  );
  if (Capacitor.getPlatform() === 'android') {
    for (const channel of androidChannels) await PushNotifications.createChannel(channel);
  }
  await App.addListener('appStateChange', ({ isActive }) => {
    if (isActive) events.resumed();
  });
}

export const checkPermission = async (): Promise<string> => (await PushNotifications.checkPermissions()).receive;
export const requestPermission = async (): Promise<string> => (await PushNotifications.requestPermissions()).receive;
export const registerDevice = (): Promise<void> => PushNotifications.register();
export const unregisterDevice = (): Promise<void> => PushNotifications.unregister();
