export interface PlayerAvailabilitySlot {
  readonly id: string;
  /** From Sunday (0) on. */
  readonly dayOfWeek: number;
  readonly startTime: string;
  readonly endTime: string;
  readonly active: boolean;
}

export interface PlayerAvailability {
  readonly id: string;
  readonly leagueId: string;
  readonly seasonId: string;
  readonly userId: string;
  readonly slots: readonly PlayerAvailabilitySlot[];
  readonly updatedAt?: string;
}
