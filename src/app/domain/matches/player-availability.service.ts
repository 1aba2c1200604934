import { inject, Injectable } from '@angular/core';

import { cellOfUser } from '../../core/session/cell-of-user';
import type {
  PlayerAvailability,
  PlayerAvailabilitySlot,
} from '../../core/data/competition/player-availability.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import { activeSlotsOn, freeHoursOn, type FreeHours } from './availability.rules';

const keyOf = (leagueId: string, seasonId: string, userId: string): string => [leagueId, seasonId, userId].join(':');

/** The weekly times at which players are available, by season. */
@Injectable({ providedIn: 'root' })
export class PlayerAvailabilityService {
  private readonly backend = inject(FirebaseReadService);
  private readonly dataService = injectDataService();
  private readonly known = cellOfUser<ReadonlyMap<string, PlayerAvailability>>(() => new Map());

  getAvailability(leagueId: string, seasonId: string, userId: string): PlayerAvailability {
    const known = this.known().get(keyOf(leagueId, seasonId, userId));
    return known ?? { id: `availability-${seasonId}-${userId}`, leagueId, seasonId, userId, slots: [] };
  }

  getFreeHours(leagueId: string, seasonId: string, userId: string, weekday: number): FreeHours {
    return freeHoursOn(this.getAvailability(leagueId, seasonId, userId).slots, weekday);
  }

  /** The times that a player has entered for a weekday, earliest first. No page calls this. */
  getActiveSlotsForUser(leagueId: string, seasonId: string, userId: string, weekday: number): PlayerAvailabilitySlot[] {
    return activeSlotsOn(this.getAvailability(leagueId, seasonId, userId).slots, weekday);
  }

  async refreshAvailability(leagueId: string, seasonId: string, userId: string): Promise<PlayerAvailability> {
    const stored = await this.backend.getPlayerAvailability(leagueId, seasonId, userId);
    if (stored) this.put(stored);
    return stored ?? this.getAvailability(leagueId, seasonId, userId);
  }

  async saveAvailability(availability: PlayerAvailability): Promise<void> {
    await (await this.dataService()).upsertPlayerAvailability(availability);
    this.put(availability);
  }

  private put(availability: PlayerAvailability): void {
    const { leagueId, seasonId, userId } = availability;
    this.known.update((known) => new Map(known).set(keyOf(leagueId, seasonId, userId), availability));
  }
}
