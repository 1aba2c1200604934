/** A player's place in a class. */
export interface TrainingEnrollment {
  readonly id: string;
  readonly clubId: string;
  readonly groupId: string;
  readonly userId: string;
  readonly coachId: string;
  readonly status: 'active' | 'cancelled';
  readonly joinedAt: string;
  readonly updatedAt: string;
}
