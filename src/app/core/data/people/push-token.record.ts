/** A device that receives a user's push notifications. Written by the app, read by the sender only. */
export interface PushToken {
  readonly userId: string;
  readonly token: string;
  readonly platform: 'ios' | 'android';
  readonly enabled: true;
}
