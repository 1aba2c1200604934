export interface Round {
  readonly id: string;
  readonly seasonId: string;
  readonly divisionId: string;
  readonly number: number;
  readonly name: string;
  readonly scheduledDate: string;
}
