import type { Page } from '@playwright/test';

/** Simulates the Android app, optionally opened by a tap on a push notification with this data. */
export const actAsPhoneApp = (page: Page, data: Readonly<Record<string, string>> = {}) =>
  page.addInitScript((tapped) => {
    const promised = ['checkPermissions', 'getToken', 'deleteToken', 'createChannel', 'getLaunchUrl'];
    const methods = [
      { name: 'addListener', rtype: 'callback' },
      ...promised.map((name) => ({ name, rtype: 'promise' })),
    ];
    const Capacitor = {
      PluginHeaders: ['App', 'FirebaseMessaging'].map((name) => ({ name, methods })),
      nativePromise: async () => ({ receive: 'denied' }),
      nativeCallback(_plugin: string, _method: string, asked: { eventName: string }, tell: (event: object) => void) {
        if (asked.eventName === 'notificationActionPerformed') tell({ notification: { data: tapped } });
      },
    };
    Object.assign(globalThis, { androidBridge: {}, Capacitor });
  }, data);
