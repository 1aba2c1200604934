import type { Page } from '@playwright/test';

type PushData = Readonly<Record<string, string>>;

/** Simulates the Android app, optionally opened by a tap on a push notification with this data. */
export const actAsPhoneApp = (page: Page, data: PushData = {}) =>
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
        if (asked.eventName !== 'notificationActionPerformed') return;
        const tapPush = (later: PushData) => tell({ notification: { data: later } });
        Object.assign(globalThis, { tapPush });
        tapPush(tapped);
      },
    };
    Object.assign(globalThis, { androidBridge: {}, Capacitor });
  }, data);

/** Taps a push notification with this data while the simulated Android app is running. */
export async function tapPush(page: Page, data: PushData): Promise<void> {
  await page.waitForFunction(() => 'tapPush' in globalThis);
  await page.evaluate(
    (tapped) => (globalThis as unknown as { tapPush: (data: PushData) => void }).tapPush(tapped),
    data,
  );
}
