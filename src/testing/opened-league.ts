import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { ActionMessagesService } from '../app/admin/shared/action-messages.service';
import { requireAuth } from '../app/core/connection/accounts';
import { CurrentUserService } from '../app/core/session/current-user.service';
import type { Season } from '../app/core/data/competition/season.record';
import { FirebaseReadService } from '../app/core/data/firebase-read.service';
import { LeagueContextService } from '../app/core/selection/league-context.service';
import { LiveContextService } from '../app/core/start/live-context';
import { DivisionMembershipService } from '../app/domain/divisions/division-membership.service';
import { DivisionService } from '../app/domain/divisions/division.service';
import { MatchService } from '../app/domain/matches/match.service';
import { SeasonContextService } from '../app/domain/seasons/season-context.service';
import { StandingsService } from '../app/domain/standings/standings.service';

/** Opens a league of the seeded club as after an app start: with data from the database only. */
export async function openLeague(leagueId: string, userId = 'olga', isLive = true): Promise<Season> {
  const season = await enterLeague(leagueId, userId, isLive);
  await readDivisions(season);
  return season;
}

/** Selects the league without reading its divisions. */
export async function enterLeague(leagueId: string, userId: string, isLive = true): Promise<Season> {
  // In the app, the dashboard's page provides this service.
  TestBed.resetTestingModule().configureTestingModule({ providers: [ActionMessagesService] });
  const auth = requireAuth();
  const signIn = async () => (await signInWithEmailAndPassword(auth, `${userId}@clube.test`, 'Padel2026')).user;
  const user = auth.currentUser?.uid === userId ? auth.currentUser : await signIn();
  TestBed.inject(CurrentUserService).setCurrentUserFromFirebaseUser(user);
  const seasons = TestBed.inject(SeasonContextService);
  const [leagues] = await Promise.all([
    TestBed.inject(FirebaseReadService).getAccessibleLeagues(user.uid),
    seasons.refreshLeagueSeasons(leagueId),
  ]);
  const league = leagues.find(({ id }) => id === leagueId);
  const season = seasons.getActiveSeasonForLeague(leagueId);
  if (!league || !season) throw new Error(`${leagueId} is missing or has no active season.`);
  TestBed.inject(LeagueContextService).setAvailableLeagues(leagues);
  TestBed.inject(LeagueContextService).selectLeague(league);
  if (isLive) TestBed.inject(LiveContextService);
  return season;
}

/** Reads all divisions of the season and its player pool. */
export async function readDivisions({ id: seasonId }: Season): Promise<void> {
  const divisions = TestBed.inject(DivisionService);
  await divisions.refreshSeasonDivisions(seasonId);
  const ids = [...divisions.getDivisionsForSeason(seasonId).map(({ id }) => id), `${seasonId}-player-pool`];
  await Promise.all(
    ids.flatMap((id) => [
      TestBed.inject(DivisionMembershipService).refreshDivisionMembers(id),
      TestBed.inject(MatchService).refreshDivisionMatches(id),
      TestBed.inject(StandingsService).refreshDivisionPenalties(id),
    ]),
  );
}
