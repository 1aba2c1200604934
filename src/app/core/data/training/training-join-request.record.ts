export const trainingJoinRequestStatuses = ['pending', 'accepted', 'rejected', 'withdrawn'] as const;
export type TrainingJoinRequestStatus = (typeof trainingJoinRequestStatuses)[number];

export interface TrainingJoinRequest {
  readonly id: string;
  readonly clubId: string;
  readonly groupId: string;
  readonly userId: string;
  readonly coachId: string;
  readonly displayName: string;
  readonly email?: string;
  readonly status: TrainingJoinRequestStatus;
  readonly requestedAt: string;
  readonly requestCount: number;
  readonly resolvedAt?: string;
  readonly resolvedByUserId?: string;
  readonly updatedAt: string;
}
