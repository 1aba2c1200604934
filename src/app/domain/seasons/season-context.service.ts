import { inject, Injectable, untracked } from '@angular/core';

import { buildSeasonId, getLeagueIdFromSeasonId, seasonNumberOf } from '../../core/names/competition-id.rules';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { whenKnown, type Answer } from '../../core/data/live-records';
import { clock } from '../../core/tools/clock';
import { uniqueById } from '../../core/tools/lists';
import { nowText } from '../../core/tools/time';
import { localDate } from '../../core/tools/calendar.rules';
import { numberedName } from '../../core/names/competition-names';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { RecordsByKey } from '../../core/data/loaded/records-by-key';

/** The seasons of each league, as loaded on this device. Changes made here are not stored: callers must do that. */
@Injectable({ providedIn: 'root' })
export class SeasonContextService {
  private readonly backend = inject(FirebaseReadService);
  private readonly seasons = new RecordsByKey<Season>('épocas', ({ leagueId }) => leagueId, this.backend.followSeasons);

  /** The seasons of a league, latest first. */
  readonly getSeasonsForLeague = derivedByKey((leagueId): readonly Season[] =>
    [...this.seasons.of(leagueId)].sort((a, b) => seasonNumberOf(b.id) - seasonNumberOf(a.id)),
  );
  /** The seasons of a league, or the reason why they failed to load. Undefined while they load. */
  readonly answerForLeague = (leagueId: string): Answer<readonly Season[]> =>
    whenKnown(this.seasons.answerOf(leagueId), () => this.getSeasonsForLeague(leagueId));
  readonly getSourceForLeague = this.seasons.sourceOf; // no page calls this
  readonly getErrorForLeague = this.seasons.errorOf; // no page calls this

  getActiveSeasonForLeague(leagueId: string): Season | undefined {
    return this.getSeasonsForLeague(leagueId).find(({ status }) => status === 'active');
  }

  getClosedSeasonsForLeague(leagueId: string): readonly Season[] {
    return this.getSeasonsForLeague(leagueId).filter(({ status }) => status === 'closed');
  }

  /** If the season is not loaded, its name is generated from its id. */
  readonly getSeasonName = (seasonId: string): string => {
    const leagueId = getLeagueIdFromSeasonId(seasonId);
    const season = this.getSeasonsForLeague(leagueId).find(({ id }) => id === seasonId);
    return season?.name ?? numberedName(leagueId, 'season', seasonNumberOf(seasonId));
  };

  async refreshLeagueSeasons(leagueId: string): Promise<void> {
    await this.seasons.load(leagueId);
  }

  /** Adds or updates a season on this device, until the live query answers again. No page calls this. */
  upsertSeason(season: Season): void {
    const { leagueId } = season;
    this.seasons.put(leagueId, uniqueById([...untracked(() => this.getSeasonsForLeague(leagueId)), season]));
  }

  /** Closes the season on this device only. `SeasonTransitionService` closes it for all users. No page calls this. */
  closeActiveSeasonAndCreateNext(leagueId: string): Season | undefined {
    const change = this.planNextSeason(leagueId);
    if (!change) return undefined;
    this.upsertSeason(change.closed);
    this.upsertSeason(change.opened);
    return change.opened;
  }

  /** Returns the active season as closed, and the season that follows it. Changes nothing. */
  planNextSeason(leagueId: string): { readonly closed: Season; readonly opened: Season } | undefined {
    const active = untracked(() => this.getActiveSeasonForLeague(leagueId));
    if (!active) return undefined;
    const closed: Season = { ...active, status: 'closed', endDate: clock.today() };
    return { closed, opened: this.planSeason(leagueId, nowText()) };
  }

  /** Returns the active season, or creates one on this device, which the caller must store. No page calls this. */
  ensureActiveSeasonForLeague(leagueId: string, options: { timestamp?: string; startDate?: string } = {}): Season {
    const active = untracked(() => this.getActiveSeasonForLeague(leagueId));
    if (active) return active;
    const season = this.planSeason(leagueId, options.timestamp ?? nowText(), options.startDate);
    this.upsertSeason(season);
    return season;
  }

  /** Returns a new season that follows the league's latest one. Changes nothing. */
  planSeason(leagueId: string, createdAt: string, startDate = localDate(new Date(createdAt))): Season {
    const latest = untracked(() => this.getSeasonsForLeague(leagueId))[0];
    const number = (latest ? seasonNumberOf(latest.id) : 0) + 1;
    const name = numberedName(leagueId, 'season', number);
    return { id: buildSeasonId(leagueId, number), leagueId, name, status: 'active', startDate, createdAt };
  }
}
