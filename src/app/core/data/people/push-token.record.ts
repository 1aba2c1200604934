/** A device that gets a user's push notifications. The app only writes it. */
export interface PushToken {
  readonly userId: string;
  readonly token: string;
  readonly platform: 'ios' | 'android';
  readonly enabled: true;
}
