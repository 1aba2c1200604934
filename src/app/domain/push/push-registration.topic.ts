import { effect, inject, signal, untracked, type Signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';

import { CurrentUserService } from '../../core/session/current-user.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { UserProfile } from '../../core/data/people/user-profile.record';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { inTurn } from '../../core/tools/in-turn';
import { safeLocalStorage } from '../../core/tools/storage';
import { hashPushToken } from './push-token-id';

type PushPermissionStatus = 'checking' | 'unavailable' | 'granted' | 'prompt' | 'denied';

/** The device has two prompt states: "prompt", and "prompt-with-rationale" if it should explain the reason first. */
export const mapPermissionStatus = (permission: string): PushPermissionStatus =>
  permission === 'granted' ? 'granted' : permission.startsWith('prompt') ? 'prompt' : 'denied';

export const logFailure =
  (message: string) =>
  (error: unknown): void =>
    console.warn(`[PushNotifications] ${message}`, error);

const bridge = () => import('./push-bridge');

/** Marks a device that was registered for a user at some time. A new one has no token to delete. */
const registeredKey = 'tovalo-push-registered';

/** Registers the device for its current user. The server sends to the tokens that are stored under a user. */
export function pushRegistrationTopic(url: Signal<string>, tapped: (data: unknown) => void) {
  const users = inject(CurrentUserService);
  const auth = inject(FirebaseAuthService);
  const dataService = injectDataService();
  // The app can be built without the push plugin.
  const nativePushAvailable = Capacitor.isNativePlatform() && Capacitor.isPluginAvailable('FirebaseMessaging');
  const permissionStatus = signal<PushPermissionStatus>(nativePushAvailable ? 'checking' : 'unavailable');
  const isReady = signal(false);

  let isInitialized = false;
  let handledState = '';
  let registeredUserId = '';
  let activeRegistration: { readonly userId: string; readonly tokenId: string } | undefined;

  const accountId = (): string => auth.getCurrentFirebaseUser()?.uid ?? '';
  const wantsPushes = (user: UserProfile | null): boolean => user?.notificationSettings.pushEnabled === true;

  const takeTurn = inTurn();
  /** Runs tasks one after the other, so that an old token is removed before the next one is stored. */
  const enqueueRegistrationTask = <T>(task: () => Promise<T>): Promise<T> => takeTurn('registration', task);

  const enqueueSync = (user: UserProfile | null): Promise<void> =>
    enqueueRegistrationTask(() => syncNativeRegistration(user, wantsPushes(user)));

  effect(() => {
    const user = users.currentUser();
    if (!isReady() || !url().startsWith('/app/')) return;
    untracked(() => enqueueSync(user)).catch(logFailure('Falha ao sincronizar o registo.'));
  });

  /**
   * Registers or unregisters the device for this user. Does nothing if neither the account nor the setting has changed.
   */
  async function syncNativeRegistration(user: UserProfile | null, enabled: boolean): Promise<void> {
    const state = [accountId(), user?.id ?? '', enabled].join(':');
    if (state === handledState) return;
    handledState = state;
    if (!user || accountId() !== user.id) return;
    if (!enabled) return leaveDevice('Não foi possível desativar o registo nativo.');
    if (registeredUserId === user.id) return;
    try {
      const device = await bridge();
      if (registeredUserId) {
        await removeActiveRegistration();
        await device.unregisterDevice();
        registeredUserId = '';
      }
      if ((await refreshPermissionStatus()) !== 'granted') return;
      registeredUserId = user.id;
      // Not awaited: without a connection it takes a minute, and a sign-out would have to wait for its turn.
      void device.registerDevice().then(storeToken, (error: unknown) => {
        registeredUserId = '';
        handledState = '';
        logFailure('Falha no registo nativo.')(error);
      });
    } catch (error) {
      // Let the next sync retry.
      handledState = '';
      throw error;
    }
  }

  async function leaveDevice(failure: string): Promise<void> {
    await removeActiveRegistration();
    try {
      await (await bridge()).unregisterDevice();
    } catch (error) {
      logFailure(failure)(error);
    }
    registeredUserId = '';
  }

  async function removeActiveRegistration(): Promise<void> {
    const registration = activeRegistration;
    activeRegistration = undefined;
    if (!registration) return;
    try {
      await (await dataService()).deletePushToken(registration.userId, registration.tokenId);
    } catch (error) {
      logFailure('Não foi possível remover o token remoto.')(error);
    }
  }

  function storeToken(token: string): void {
    enqueueRegistrationTask(() => persistRegistrationToken(token)).catch((error: unknown) => {
      // Without a stored token, no pushes arrive: the next sync registers again.
      registeredUserId = '';
      logFailure('Não foi possível guardar o token.')(error);
    });
  }

  async function persistRegistrationToken(token: string): Promise<void> {
    const user = users.currentUser();
    const trimmed = token.trim();
    if (!trimmed || !user || accountId() !== user.id || !wantsPushes(user)) return;
    const registration = { userId: user.id, tokenId: await hashPushToken(trimmed) };
    const isKnown =
      activeRegistration?.userId === registration.userId && activeRegistration.tokenId === registration.tokenId;
    if (isKnown) return;
    await removeActiveRegistration();
    const platform = Capacitor.getPlatform() === 'ios' ? 'ios' : 'android';
    safeLocalStorage.write(registeredKey, 'yes');
    await (await dataService()).upsertPushToken({ ...registration, token: trimmed, platform });
    activeRegistration = registration;
  }

  async function refreshPermissionStatus(): Promise<PushPermissionStatus> {
    if (nativePushAvailable) permissionStatus.set(mapPermissionStatus(await (await bridge()).checkPermission()));
    return permissionStatus();
  }

  /** Asks for the permission if it is undecided. Returns whether pushes are enabled. */
  async function requestPermissionAndEnable(): Promise<boolean> {
    if (!nativePushAvailable) return false;
    if ((await refreshPermissionStatus()) === 'prompt') {
      permissionStatus.set(mapPermissionStatus(await (await bridge()).requestPermission()));
    }
    const isGranted = permissionStatus() === 'granted';
    await users.setNotificationSetting('pushEnabled', isGranted);
    if (isGranted) {
      handledState = '';
      await enqueueSync(users.currentUser());
    }
    return isGranted;
  }

  const disablePush = (): Promise<void> => users.setNotificationSetting('pushEnabled', false);

  /** Runs before the sign-out, while the account may still delete its token. */
  async function prepareForSignOut(): Promise<void> {
    if (!nativePushAvailable) return;
    await enqueueRegistrationTask(async () => {
      await leaveDevice('Não foi possível anular o registo nativo.');
      handledState = '';
    });
  }

  /**
   * Deletes the device's token if no user is signed in: after a sign-out without a connection, the device would go on
   * getting the pushes of the last user.
   */
  async function leaveLastUser(): Promise<void> {
    if (!safeLocalStorage.read(registeredKey)) return;
    if (users.currentUser() || (await auth.waitForInitialAuthUser())) return;
    await enqueueRegistrationTask(async () => {
      if (!users.currentUser() && !accountId())
        await leaveDevice('Não foi possível anular o registo do último utilizador.');
    });
  }

  /** Runs when the user returns to the app, because the permission may have changed in the device's settings. */
  async function resume(): Promise<void> {
    await leaveLastUser();
    if ((await refreshPermissionStatus()) !== 'granted') return;
    handledState = '';
    const user = users.currentUser();
    if (wantsPushes(user)) await enqueueSync(user);
  }

  async function initializeNativePush(): Promise<void> {
    const device = await bridge();
    await device.listenToPushes({
      registered: storeToken,
      tapped,
      resumed: () => void resume().catch(logFailure('Falha ao renovar o registo.')),
    });
    await refreshPermissionStatus();
    isReady.set(true);
    await leaveLastUser();
  }

  function initialize(): void {
    if (isInitialized || !nativePushAvailable) return;
    isInitialized = true;
    initializeNativePush().catch(logFailure('Não foi possível inicializar as notificações.'));
  }

  return {
    nativePushAvailable,
    permissionStatus: permissionStatus.asReadonly(),
    initialize,
    refreshPermissionStatus,
    requestPermissionAndEnable,
    disablePush,
    prepareForSignOut,
    enqueueRegistrationTask,
    syncNativeRegistration,
    persistRegistrationToken,
    removeActiveRegistration,
  };
}
