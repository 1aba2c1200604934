import { inject } from '@angular/core';

import { Refusal } from '../../../core/connection/refusal';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { League } from '../../../core/data/leagues/league.record';
import { isUnfinishedLeague, refuseUnfinishedLeague } from '../../../core/data/leagues/unfinished-league';
import { leagueBelongsToClub } from '../../../core/selection/league-club.rules';
import { foldText } from '../../../core/names/text-keys';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { inParts } from '../../../core/tools/lists';
import { localKeep } from '../../../core/tools/storage';
import { nowText } from '../../../core/tools/time';
import { SupportSessionService } from '../../../core/session/support-session.service';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { injectBaseChannels } from '../../../domain/chat/channels/base-channels';
import { injectFirstAddresses } from '../../shared/first-addresses';
import { newLeagueRefusals } from '../setup.texts';
import {
  buildDivisions,
  buildFirstSeason,
  buildLeague,
  buildPlayers,
  wantedLeagueId,
  type NewLeagueScene,
  type NewPlayer,
} from './new-league.rules';

/** Older cards do not tell by their ids whose they are: the access rules look each of them up, and twenty at most. */
const playersAtOnce = 10;

const textKey = (leagueId: string): string => `tovalo-unfinished-league:${leagueId}`;
/** The players that were entered for a league whose storing was cut off on this device. */
export const enteredPlayersOf = (leagueId: string): string | undefined => localKeep.read(textKey(leagueId));
export const forgetEnteredPlayersOf = (leagueId: string): void => localKeep.keep(textKey(leagueId), undefined);

/**
 * Stores a new league with its season, divisions and players. Until the last of them is stored the league is a
 * draft that no player sees; asked again after a failure, it goes on with that draft.
 */
export function injectLeagueCreation() {
  const { currentUser } = inject(CurrentUserService);
  const support = inject(SupportSessionService);
  const { language } = inject(AppLanguageService);
  const read = inject(FirebaseReadService);
  const dataService = injectDataService();
  const giveFirstAddresses = injectFirstAddresses();
  const prepareBaseChannels = injectBaseChannels();
  /** By run: the league that it has begun, whatever it is called by now. */
  const begun = new Map<string, string>();

  /** The card and the place of a player change together; a card that the club has already keeps what it says. */
  const storePlayers = async (players: readonly NewPlayer[]): Promise<void> =>
    (await dataService()).changeRecords(async (records) => {
      const known = await Promise.all(
        players.map(({ card, place }) => Promise.all([records.card(card.id), records.place(place.id)])),
      );
      players.forEach(({ card, place }, index) => {
        const [knownCard, knownPlace] = known[index]!;
        if (knownCard?.accountStatus === 'disabled')
          throw new Refusal(newLeagueRefusals, 'disabled', knownCard.displayName);
        const newLeagues = card.activeLeagueIds.filter((id) => !knownCard?.activeLeagueIds.includes(id));
        if (!knownCard) records.addCard(card);
        else if (newLeagues.length > 0) {
          records.changeCard(card, { activeLeagueIds: [...knownCard.activeLeagueIds, ...newLeagues] });
        }
        if (!knownPlace) records.addPlace(knownCard ? placeOfCard(place, knownCard) : place);
      });
    });

  /** The draft of an earlier attempt may hold players who are no longer wanted, or not there. */
  async function removeOthers({ id: leagueId, clubAccountId: clubId = '' }: League, wanted: readonly NewPlayer[]) {
    const wantedIds = new Set(wanted.map(({ place }) => place.id));
    const others = (await read.getDivisionMembersForLeagues([leagueId])).filter(({ id }) => !wantedIds.has(id));
    const data = await dataService();
    for (const other of others) {
      const { id, clubPlayerId = '' } = other;
      const clubPlayer = await read.getClubPlayerById(clubPlayerId);
      const membership = { clubId, clubPlayerId, leagueId, status: 'removed' } as const;
      if (clubPlayer) await data.removeClubPlayerLeagueMembership({ membership, clubPlayer, leftPlaceIds: [id] });
      else await data.changeRecords(async (records) => records.removePlace(other));
    }
  }

  return async function createLeague(scene: NewLeagueScene): Promise<League> {
    const { club, now, players, runId, unfinishedId } = scene;
    const wantedId = wantedLeagueId(club.id, scene.fields.leagueName, now);

    const known = await read.getClubPlayersForClub(club.id);
    refuseDisabled(players, known);
    const data = await dataService();
    // The last answer may have been lost: then it is no draft any more.
    const isOwn = (found: League): boolean => {
      const isDraft = isUnfinishedLeague(found);
      if (found.setupRunId === runId || (isDraft && found.id === unfinishedId)) return true;
      const isNamesake = foldText(found.name) === foldText(scene.fields.leagueName);
      if (!isNamesake || !leagueBelongsToClub(found, club.id)) return false;
      refuseUnfinishedLeague(found);
      throw new Refusal(newLeagueRefusals, 'nameTaken', found.name);
    };
    /** What the wizard doesn't ask for stays as others have set it meanwhile. */
    const draftOf = (id: string, unfinished?: League): League => ({
      ...unfinished,
      ...buildLeague(id, scene),
      ...(unfinished && { colors: unfinished.colors, chatSettings: unfinished.chatSettings }),
      active: false,
      setupStatus: 'season_draft',
      setupUpdatedAt: nowText(),
      setupRunId: runId,
    });
    const leagueId = await data.createLeague(begun.get(runId) ?? unfinishedId ?? wantedId, draftOf, isOwn);
    begun.set(runId, leagueId);
    localKeep.keep(textKey(leagueId), scene.fields.playersImportText);
    const league = buildLeague(leagueId, scene);
    const season = buildFirstSeason(league.id, now);
    await data.upsertSeason(season);
    const user = currentUser();
    // Whoever only helps must not stay when their hour ends.
    if (user && !support.isActiveForClub(club.id)) {
      const member = { id: `${league.id}__${user.id}`, leagueId: league.id, userId: user.id, joinedAt: now };
      await data.upsertLeagueMember({ ...member, role: 'super_admin', status: 'active' });
    }
    const divisions = buildDivisions(season.id, league.structureSettings, players.length);
    await Promise.all(divisions.map((division) => data.upsertDivision(division)));
    const newPlayers = buildPlayers(league, season.id, players, known);
    await removeOthers(league, newPlayers);
    for (const some of inParts(newPlayers, playersAtOnce)) await storePlayers(some);
    await prepareBaseChannels([league], language());

    const { active, setupStatus, setupUpdatedAt, setupCompletedAt } = league;
    await data.changeRecords(async (records) => {
      const stored = await records.league(league.id);
      if (!stored || !isUnfinishedLeague(stored)) return;
      if (stored.setupRunId !== runId) throw new Refusal(newLeagueRefusals, 'takenOver', stored.name);
      const changes = { active, setupStatus, setupUpdatedAt, setupCompletedAt };
      records.changeLeague(stored, changes);
    });
    forgetEnteredPlayersOf(leagueId);
    // The league stands without them, and not everybody who makes one may change cards.
    await giveFirstAddresses(players).catch((failure: unknown) => console.warn('Addresses were not stored', failure));
    return league;
  };
}

/** Nobody whom the club has disabled comes back by a list. */
function refuseDisabled(players: NewLeagueScene['players'], known: readonly ClubPlayer[]): void {
  const wanted = new Set(players.map(({ meant }) => meant.person?.id));
  const disabled = known.find(({ id, accountStatus }) => accountStatus === 'disabled' && wanted.has(id));
  if (disabled) throw new Refusal(newLeagueRefusals, 'disabled', disabled.displayName);
}

/** Whoever is known in the club plays under their name there, and with their account. */
const placeOfCard = (
  place: DivisionMember,
  { displayName, nickname, userId, accountStatus }: ClubPlayer,
): DivisionMember => ({
  ...place,
  displayName,
  nickname,
  userId: userId || place.userId,
  accountStatus: userId ? 'active' : accountStatus === 'invited' ? 'invited' : 'local',
});
