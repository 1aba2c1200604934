export const pushPlatforms = ['ios', 'android'] as const;
export type PushPlatform = (typeof pushPlatforms)[number];

/** A device that receives a user's push notifications. Written by the app, read by the sender only. */
export interface PushToken {
  readonly userId: string;
  readonly token: string;
  readonly platform: PushPlatform;
  readonly enabled: true;
}
