import { inject } from '@angular/core';

import { Refusal } from '../../../core/connection/refusal';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { League } from '../../../core/data/leagues/league.record';
import { isUnfinishedLeague, refuseUnfinishedLeague } from '../../../core/data/leagues/unfinished-league';
import { leagueBelongsToClub } from '../../../core/selection/league-club.rules';
import {
  forgetEnteredPlayersOf,
  keepEnteredPlayersOf,
  noteStoring,
  signOfLifeMs,
} from '../../../core/selection/league-setup';
import { foldText } from '../../../core/names/text-keys';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { inParts } from '../../../core/tools/lists';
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

/** Players per transaction. The security rules read each existing card, and can read at most 20 documents. */
const batchSize = 10;

/**
 * Stores a new league with its season, divisions and players. Until all of them are stored, the league is a draft that
 * players don't see. A retry after a failure continues with this draft.
 */
export function injectLeagueCreation() {
  const { currentUser } = inject(CurrentUserService);
  const support = inject(SupportSessionService);
  const { language } = inject(AppLanguageService);
  const read = inject(FirebaseReadService);
  const dataService = injectDataService();
  const giveFirstAddresses = injectFirstAddresses();
  const prepareBaseChannels = injectBaseChannels();
  /** The league that each run of the wizard has created, and when. A retry uses it, even if the name was changed. */
  const begun = new Map<string, { readonly id: string; readonly since: string }>();

  /** Stores each card together with its place. An existing card only gets the new league. */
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

  /** Removes places of an earlier attempt that are no longer on the list. */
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

  /** Until the returned function is called, all devices of the club can see that this one is storing the league. */
  function showStoring(leagueId: string, runId: string): () => void {
    const renew = async () =>
      (await dataService()).changeRecords(async (records) => {
        const stored = await records.league(leagueId);
        if (!stored || !isUnfinishedLeague(stored) || stored.setupRunId !== runId) return;
        records.changeLeague(stored, { setupUpdatedAt: nowText() });
      });
    const timer = setInterval(() => void renew().catch(() => undefined), signOfLifeMs);
    const end = noteStoring(leagueId);
    return () => {
      clearInterval(timer);
      end();
    };
  }

  async function createLeague(scene: NewLeagueScene, noteBegin: (leagueId: string) => void): Promise<League> {
    const { club, now, players, runId, unfinishedId } = scene;
    const wantedId = wantedLeagueId(club.id, scene.fields.leagueName, now);

    const known = await read.getClubPlayersForClub(club.id);
    refuseDisabled(players, known);
    const data = await dataService();
    // Whether to continue with a league that has the wanted id. It may be complete, if only the last response got lost.
    const isOwn = (found: League): boolean => {
      const isDraft = isUnfinishedLeague(found);
      if (found.setupRunId === runId || (isDraft && found.id === unfinishedId)) return true;
      const isNamesake = foldText(found.name) === foldText(scene.fields.leagueName);
      if (!isNamesake || !leagueBelongsToClub(found, club.id)) return false;
      refuseUnfinishedLeague(found);
      throw new Refusal(newLeagueRefusals, 'nameTaken', found.name);
    };
    /** The draft to store. Keeps settings that the wizard doesn't ask for: another admin may have changed them. */
    const draftOf = (id: string, unfinished?: League): League => ({
      ...unfinished,
      ...buildLeague(id, scene),
      ...(unfinished && { colors: unfinished.colors, chatSettings: unfinished.chatSettings }),
      active: false,
      setupStatus: 'season_draft',
      setupUpdatedAt: nowText(),
      setupRunId: runId,
    });
    const leagueId = await data.createLeague(begun.get(runId)?.id ?? unfinishedId ?? wantedId, draftOf, isOwn);
    const { since } = begun.get(runId) ?? { since: now };
    begun.set(runId, { id: leagueId, since });
    noteBegin(leagueId);
    keepEnteredPlayersOf(leagueId, scene.fields.playersImportText);
    const league = buildLeague(leagueId, scene);
    const season = buildFirstSeason(league.id, now);
    await data.upsertSeason(season);
    const user = currentUser();
    // Support staff must not remain an admin of the league after their session ends.
    if (user && !support.isActiveForClub(club.id)) {
      const member = { id: `${league.id}__${user.id}`, leagueId: league.id, userId: user.id, joinedAt: now };
      await data.upsertLeagueMember({ ...member, role: 'super_admin', status: 'active' });
    }
    const divisions = buildDivisions(season.id, league.structureSettings, players.length);
    await Promise.all(divisions.map((division) => data.upsertDivision(division)));
    // A retry gives new players the ids of the cards that the first attempt has stored for them.
    const meant = new Set(players.map((player) => player.meant.person?.id));
    const others = known.filter(({ id, createdAt }) => createdAt < since || meant.has(id));
    const newPlayers = buildPlayers(league, season.id, players, others);
    await removeOthers(league, newPlayers);
    for (const batch of inParts(newPlayers, batchSize)) await storePlayers(batch);
    await prepareBaseChannels([league], language());

    const { name, slug, active, setupStatus, setupUpdatedAt, setupCompletedAt, structureSettings } = league;
    await data.changeRecords(async (records) => {
      const stored = await records.league(league.id);
      const isOwn = stored?.setupRunId === runId;
      if (!stored || (!isOwn && !isUnfinishedLeague(stored))) return;
      if (!isOwn) throw new Refusal(newLeagueRefusals, 'takenOver', stored.name);
      // If only the last response was lost, the league is complete, but the user may have changed the form since.
      const changes = { name, slug, active, setupStatus, setupUpdatedAt, setupCompletedAt };
      records.changeRules({ ...records.changeLeague(stored, changes), structureSettings });
    });
    forgetEnteredPlayersOf(leagueId);
    // Best effort: the league works without the addresses, and its creator may lack the right to edit cards.
    await giveFirstAddresses(players).catch((failure: unknown) => console.warn('Addresses were not stored', failure));
    return league;
  }

  return async (scene: NewLeagueScene): Promise<League> => {
    let end = (): void => undefined;
    try {
      return await createLeague(scene, (leagueId) => (end = showStoring(leagueId, scene.runId)));
    } finally {
      end();
    }
  };
}

/** Throws if a player on the list is disabled, because disabled players must not return through an import. */
function refuseDisabled(players: NewLeagueScene['players'], known: readonly ClubPlayer[]): void {
  const wanted = new Set(players.map(({ meant }) => meant.person?.id));
  const disabled = known.find(({ id, accountStatus }) => accountStatus === 'disabled' && wanted.has(id));
  if (disabled) throw new Refusal(newLeagueRefusals, 'disabled', disabled.displayName);
}

/** Returns the place with the name and the account of an existing card. */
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
