/** A device that gets a user's push notifications. The app writes this record, but never reads it. */
export interface PushToken {
  readonly userId: string;
  readonly token: string;
  readonly platform: 'ios' | 'android';
  readonly enabled: true;
}
