import type { IsoWeekday } from './training-coach.record';

export const trainingLevels = ['beginner', 'intermediate', 'advanced', 'all'] as const;
export type TrainingLevel = (typeof trainingLevels)[number];

export const trainingGroupStatuses = ['open', 'full', 'closed', 'archived'] as const;
export type TrainingGroupStatus = (typeof trainingGroupStatuses)[number];

export interface TrainingGroupParticipant {
  readonly userId: string;
  readonly displayName: string;
}

export interface TrainingWeeklySlot {
  readonly id: string;
  readonly weekday: IsoWeekday;
  readonly startTime: string;
}

/** A class that a coach gives every week. */
export interface TrainingGroup {
  readonly id: string;
  readonly clubId: string;
  readonly coachId: string;
  readonly name: string;
  readonly startDate: string;
  readonly endDate?: string;
  readonly coachName: string;
  readonly description?: string;
  readonly level: TrainingLevel;
  readonly courtName: string;
  readonly durationMinutes: number;
  readonly capacity: number;
  readonly acceptedCount: number;
  readonly participantUserIds: readonly string[];
  readonly participants: readonly TrainingGroupParticipant[];
  readonly weeklySlots: readonly TrainingWeeklySlot[];
  readonly status: TrainingGroupStatus;
  readonly createdAt: string;
  readonly createdByUserId: string;
  readonly updatedAt: string;
  readonly updatedByUserId: string;
}
