/** Monday is 1, Sunday 7. */
export const isoWeekdays = [1, 2, 3, 4, 5, 6, 7] as const;
export type IsoWeekday = (typeof isoWeekdays)[number];

export interface CoachAvailability {
  readonly id: string;
  readonly weekday: IsoWeekday;
  readonly startTime: string;
  readonly endTime: string;
}

/** One day off. */
export interface CoachUnavailability {
  readonly date: string;
  readonly kind: 'vacation' | 'unavailable';
}

export const trainingCoachStatuses = ['draft', 'active', 'archived'] as const;
export type TrainingCoachStatus = (typeof trainingCoachStatuses)[number];

export interface TrainingCoach {
  readonly id: string;
  readonly clubId: string;
  readonly name: string;
  readonly description: string;
  readonly photoUrl?: string;
  readonly photoStoragePath?: string;
  readonly availability: readonly CoachAvailability[];
  readonly unavailability: readonly CoachUnavailability[];
  readonly status: TrainingCoachStatus;
  readonly createdAt: string;
  readonly createdByUserId: string;
  readonly updatedAt: string;
  readonly updatedByUserId: string;
}
