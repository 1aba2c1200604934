import { mapDivisionMember } from '../../src/app/core/data/competition/division-member.record';
import {
  divisionMemberFields,
  divisionMemberPath,
  rosterMark,
} from '../../src/app/core/data/competition/division-member.writes';
import { seasonPath } from '../../src/app/core/data/competition/competition.writes';
import { mapSeason, type Season } from '../../src/app/core/data/competition/season.record';
import { mapLeague, type League } from '../../src/app/core/data/leagues/league.record';
import { mostDivisions, mostImportedPlayers } from '../../src/app/core/data/leagues/league-settings';
import { leaguePath } from '../../src/app/core/data/leagues/league.writes';
import { mapMatch } from '../../src/app/core/data/matches/match.record';
import { mapClubPlayer } from '../../src/app/core/data/people/club-player.record';
import { clubPlayerFields, clubPlayerPath } from '../../src/app/core/data/people/club-player.writes';
import { merge } from '../../src/app/core/data/write-values';
import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import { buildDivisionId, buildPlayerPoolId } from '../../src/app/core/names/competition-id.rules';
import { emailKey, isEmailAddress } from '../../src/app/core/names/text-keys';
import { placeNewPlayer, type Newcomer } from '../../src/app/domain/season-changes/new-player.rules';
import { rosterRefusals } from '../../src/app/domain/season-changes/roster-refusal.texts';
import { judgeNewcomers } from '../../src/app/domain/season-changes/season-roster.rules';
import { applyWrite } from '../documents/app-writes';
import type { Draft } from '../documents/documents';
import { Beginning } from '../documents/search';
import { text } from '../documents/values';
import { BackendError, refuse } from '../errors';
import { leagueClubId } from '../rules/roles';
import type { Call, Callable } from './call';
import { stampOf } from './document-tools';
import { firstAddress, leagueStatusOf, maySetAddresses, readPlayers, type ListedPlayer } from './new-league';
import { invalid, requireId, requireList, textOf } from './payload';
import { requirePermission } from './permissions';

/** A pasted list of players for a season. */
export interface PlayerList {
  readonly seasonId: string;
  /** New players, and people of the club who get their first email address. */
  readonly players: readonly ListedPlayer[];
  /** The cards with these names that the admin has seen. */
  readonly seenIds: readonly string[];
  /** The ids of the new players contain this time, so that a retry finds them. */
  readonly enteredAt: string;
}

export const playerLists = {
  /**
   * Stores the new players and the first email addresses on a list, in one commit. Returns how many people of the club
   * have the address from the list. A retry with the same `enteredAt` changes nothing.
   */
  importPlayers(call: Call<PlayerList>) {
    const { data, world } = call;
    const seasonId = requireId(data, 'seasonId');
    const players = readPlayers(data, mostDivisions, mostImportedPlayers);
    const seenIds = new Set(requireList(data, 'seenIds').map(String));
    const enteredAt = Date.parse(textOf(data, 'enteredAt'));
    if (Number.isNaN(enteredAt)) throw invalid('requestField', 'enteredAt');

    return world.serve((draft) => {
      const storedSeason = draft.get(seasonPath(seasonId));
      const season = storedSeason && mapSeason(seasonId, storedSeason.fields);
      const storedLeague = season && draft.get(leaguePath(season.leagueId));
      if (!storedLeague) throw refuse('not-found', 'seasonGone');
      const league = mapLeague(storedLeague.id, storedLeague.fields);
      const clubId = leagueClubId(draft, league.id);
      const { uid } = requirePermission(call, draft, clubId, 'importPlayers');

      const club = { id: clubId, name: league.clubName, leagueId: league.id };
      const newcomers = players.flatMap((player, index) => {
        const { displayName, nickname = '', email = '', status, divisionNumber, personId } = player;
        const divisionId = divisionNumber ? buildDivisionId(seasonId, divisionNumber) : buildPlayerPoolId(seasonId);
        const wanted = { displayName, nickname, email, divisionId, leagueStatus: leagueStatusOf[status] };
        return personId ? [] : placeNewPlayer(wanted, club, 'admin_player_bulk_import', new Date(enteredAt + index));
      });
      const isStored = newcomers.some(({ card }) => draft.get(clubPlayerPath(card)));
      if (newcomers.length > 0 && !isStored) admit(draft, { season, league }, newcomers, seenIds, uid);

      const maySetAddress = maySetAddresses(draft, clubId, uid);
      const addressed = players.filter(({ personId, email = '' }) => {
        const stored = personId && draft.get(clubPlayerPath({ id: personId }));
        const card = stored && mapClubPlayer(stored.id, stored.fields);
        const isValid = card && card.clubId === clubId && card.accountStatus !== 'disabled' && isEmailAddress(email);
        if (!isValid) return false;
        const added = maySetAddress && firstAddress(card, emailKey(email));
        if (added) draft.update(clubPlayerPath(card), { ...added, ...stampOf(draft) });
        return added || card.email === emailKey(email);
      }).length;
      return { addressed };
    });
  },
} satisfies Readonly<Record<string, Callable>>;

/** Adds new players to the season. Throws if one of them can't join, in the language of the admin. */
function admit(
  draft: Draft,
  { season, league }: { readonly season: Season; readonly league: League },
  newcomers: readonly Newcomer[],
  seenIds: ReadonlySet<string>,
  uid: string,
): void {
  const user = draft.get(`users/${uid}`)?.fields ?? {};
  const by = { userId: uid, name: text(user['name']).trim() || 'Administrador', at: draft.now.toISOString() };
  const texts = rosterRefusals[normalizeAppLanguage(text(user['language']) || league.defaultLanguage)];
  const fail = (sentence: string): never => {
    throw new BackendError('failed-precondition', sentence);
  };
  const divisionId = new Beginning(`${season.id}-`);
  const there = draft.find('divisionMembers', { divisionId }).map(({ id, fields }) => mapDivisionMember(id, fields));
  const matches = draft.find('matches', { divisionId }).map(({ id, fields }) => mapMatch(id, fields));
  const places = newcomers.map(({ place }) => place);
  judgeNewcomers({ by, texts, fail }, { season, league, there, matches }, places, seenIds);
  for (const { card, place } of newcomers) {
    applyWrite(draft, merge(clubPlayerPath(card), clubPlayerFields(card)));
    applyWrite(draft, merge(divisionMemberPath(place.id), divisionMemberFields({ ...place, placedBy: by })));
  }
  applyWrite(draft, rosterMark(season.id));
}
