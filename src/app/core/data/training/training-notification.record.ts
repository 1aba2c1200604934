export const trainingNotificationKinds = [
  'training_join_request_received',
  'training_join_request_accepted',
  'training_join_request_rejected',
] as const;
export type TrainingNotificationKind = (typeof trainingNotificationKinds)[number];

export interface TrainingNotification {
  readonly id: string;
  readonly kind: TrainingNotificationKind;
  readonly userId: string;
  readonly clubId: string;
  readonly groupId: string;
  readonly requestId?: string;
  readonly title: string;
  readonly body: string;
  readonly createdAt: string;
}
