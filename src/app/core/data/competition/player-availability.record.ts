import type { StoredFields } from '../document';
import { fieldsOf, flag, list, number, optionalText, text } from '../stored-values';

export interface PlayerAvailabilitySlot {
  readonly id: string;
  /** 0 is Sunday. */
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

/** `asked` has the requested ids, for documents that lack them. */
export const mapPlayerAvailability = (
  id: string,
  stored: StoredFields,
  asked: Pick<PlayerAvailability, 'leagueId' | 'seasonId' | 'userId'>,
): PlayerAvailability => ({
  id,
  leagueId: text(stored['leagueId'], asked.leagueId),
  seasonId: text(stored['seasonId'], asked.seasonId),
  userId: text(stored['userId'], asked.userId),
  slots: mapPlayerAvailabilitySlots(stored['slots']),
  updatedAt: optionalText(stored['updatedAt']),
});

export const mapPlayerAvailabilitySlots = (value: unknown): PlayerAvailabilitySlot[] =>
  list(value).map((item, index) => {
    const stored = fieldsOf(item) ?? {};
    return {
      id: text(stored['id'], `slot-${index + 1}`),
      dayOfWeek: number(stored['dayOfWeek'], 1),
      startTime: text(stored['startTime'], '19:00'),
      endTime: text(stored['endTime'], '20:30'),
      active: flag(stored['active'], true),
    };
  });
