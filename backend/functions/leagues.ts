import type { Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { inDays, text, texts, Timestamp, withoutFields, type Fields } from '../documents/values';
import { refuse } from '../errors';
import { mapLeague } from '../../src/app/core/data/leagues/league.record';
import { plain } from '../../src/app/core/data/stored-values';
import { buildPlayerPoolId } from '../../src/app/core/names/competition-id.rules';
import { foldText } from '../../src/app/core/names/text-keys';
import { moveFriendlyMatches } from '../records/friendly-matches';
import { removeLater } from '../removals/removals';
import { leagueClubId, leaguesOfChannel, leaguesOfClubs } from '../rules/roles';
import type { Call, Callable, MayBeClearing } from './call';
import { removeFound } from './document-tools';
import { addLeague, freeLeagueId, readNewLeague, type NewLeague } from './new-league';
import { requireId, requireOneOf, textOf } from './payload';
import { requireLeagueAdmin, requirePermission } from './permissions';

const setupStatuses = [
  'setup_required',
  'season_draft',
  'players_imported',
  'divisions_ready',
  'calendar_ready',
  'active',
  'archived',
];

interface SeasonReset {
  readonly leagueId: string;
  readonly seasonId: string;
  /** The league's status after the reset. */
  readonly setupStatus?: string;
  readonly setupUpdatedAt?: string;
}

export const leagues = {
  /**
   * Stores a league with all that the wizard has asked for, in one commit. Returns the league. A retry with the same
   * `requestId` returns the league that the first call has created, or fails if it was deleted since.
   */
  createLeague(call: Call<NewLeague>) {
    const wanted = readNewLeague(call.data);
    const { clubId, name, requestId } = wanted;
    return call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'setup');
      const known = leaguesOfClubs(draft, new Set([clubId]));
      let id = known.find(({ fields }) => fields['setupRunId'] === requestId)?.id;
      if (!id) {
        if (draft.get(`deletedLeagues/${requestId}`)) throw refuse('failed-precondition', 'leagueDeletedSince');
        const namesake = known.find(
          // Earlier releases have left half-stored leagues, which can only be deleted.
          ({ fields }) => foldText(text(fields['name'])) === foldText(name) && fields['setupStatus'] !== 'season_draft',
        );
        if (namesake) throw refuse('already-exists', 'leagueNameTaken', text(namesake.fields['name']));
        id = freeLeagueId(draft, clubId, name);
        addLeague(draft, id, wanted, uid);
      }
      return mapLeague(id, plain(requireLeague(draft, id)) as Fields);
    });
  },

  /**
   * Deletes the league with all of its data, except channels that it shares with other leagues, and friendly matches
   * that these announce. The first commit deletes the league with its active channels. Later commits delete archived
   * channels and all details.
   */
  deleteLeagueCascade(call: Call<{ leagueId: string }>) {
    const leagueId = requireId(call.data, 'leagueId');
    return call.world.serve((draft) => {
      const requestId = text(requireLeague(draft, leagueId)['setupRunId']);
      requireLeagueAdmin(call, draft, leagueId, 'setup');
      const seasons = idsOf(draft.find('seasons', { leagueId }));
      const divisions = idsOf(draft.find('divisions', { seasonId: new Set(seasons) }));
      const withPools = [...divisions, ...seasons.map(buildPlayerPoolId)];
      const channels = draft.find('chats', { leagueId }).filter(({ fields }) => leaguesOfChannel(fields).length === 1);
      const people = draft.find('leagueMembers', { leagueId }).map(({ fields }) => text(fields['userId']));
      const counts = {
        seasonsDeleted: seasons.length,
        divisionsDeleted: divisions.length,
        divisionMembersDeleted: draft.count('divisionMembers', { divisionId: new Set(withPools) }),
        matchesDeleted: draft.count('matches', { divisionId: new Set(divisions) }),
        chatChannelsDeleted: channels.length,
        chatMessagesDeleted: draft.count('messages', { channelId: new Set(idsOf(channels)) }),
      };

      const sharedPictures = picturesOfClub(draft, leagueId);
      const ownIds = idsOf(channels);
      for (const { path, fields } of channels) if (fields['status'] !== 'archived') draft.remove(path);
      draft.remove(`seasonTransitions/${leagueId}`);
      draft.remove(`leagues/${leagueId}`);
      // The app that has created the league sends it again if it has not got the answer.
      if (requestId) draft.set(`deletedLeagues/${requestId}`, { forgetAt: inDays(draft, 90) });
      const shared = forgetLeague(draft, leagueId, new Set(ownIds));
      const pictures = moveFriendlyMatches(draft, leagueId).map(({ fields }) => text(fields['imageStoragePath']));
      removeLater(draft, leagueId, {
        documents: [
          ...ofChannels(ownIds),
          of('chats', 'leagueId', [leagueId]),
          ...competitionCollections.map((name) => of(name, 'divisionId', withPools)),
          ...['playerAvailabilities', 'divisions'].map((name) => of(name, 'seasonId', seasons)),
          ...people.map((userId) => of(`userNotifications/${userId}/items`, 'leagueId', [leagueId])),
          ...[`leagueMemberAccess/${leagueId}/members`, ...leagueCollections].map((name) =>
            of(name, 'leagueId', [leagueId]),
          ),
        ],
        folders: [
          { folder: `chat-attachments/${leagueId}`, except: shared.map((id) => `chat-attachments/${leagueId}/${id}`) },
          {
            folder: `league-branding/${leagueId}`,
            // Shared channels keep their picture.
            except: [
              ...sharedPictures,
              ...shared.map((id) => `league-branding/${leagueId}/chat-channel-avatars/${id}`),
            ],
          },
          { folder: `friendly-match-events/${leagueId}`, except: pictures.filter(Boolean) },
        ],
      });
      const answer: typeof counts & MayBeClearing = counts;
      return answer;
    });
  },

  /** Resets the season to before its first match. Deletes matches and channels, but keeps places and accounts. */
  resetLeagueSeason(call: Call<SeasonReset>) {
    const leagueId = requireId(call.data, 'leagueId');
    const seasonId = requireId(call.data, 'seasonId');
    const setupStatus = textOf(call.data, 'setupStatus');
    if (setupStatus) requireOneOf(setupStatuses, setupStatus, 'leagueStatus');
    return call.world.serve((draft) => {
      requireLeague(draft, leagueId);
      requireLeagueAdmin(call, draft, leagueId, 'setup');
      const season = draft.get(`seasons/${seasonId}`);
      if (season?.fields['leagueId'] !== leagueId) throw refuse('not-found', 'seasonGone');
      if (season.fields['status'] === 'closed' && draft.find('seasons', { leagueId, status: 'active' }).length > 0) {
        throw refuse('failed-precondition', 'seasonOver');
      }
      const updatedAt = Timestamp.at(draft.now);

      const divisions = idsOf(draft.find('divisions', { seasonId }));
      const inDivisions = { divisionId: new Set(divisions) };
      const matches = idsOf(draft.find('matches', inDivisions));
      const ofDivisions = draft.find('chats', { type: 'division', ...inDivisions });
      const ofMatches = draft.find('chats', { type: 'match', matchId: new Set(matches) });
      const channels = idsOf([...ofDivisions, ...ofMatches]);
      // Rounds and matches are deleted in this commit, because the next calendar creates matches with the same ids.
      const counts = {
        roundsDeleted: removeFound(draft, 'rounds', inDivisions),
        matchesDeleted: removeFound(draft, 'matches', inDivisions),
        penaltiesDeleted: removeFound(draft, 'penalties', inDivisions),
        playerAvailabilitiesDeleted: removeFound(draft, 'playerAvailabilities', { seasonId }),
        chatChannelsDeleted: channels.length,
        chatMessagesDeleted: draft.count('messages', { channelId: new Set(channels) }),
      };
      // Of the match channels, only active ones are deleted here. Archived ones, with all their rows, don't fit into
      // this commit: later commits delete them.
      const inUse = ofMatches.filter(({ fields }) => fields['status'] !== 'archived');
      for (const { path } of [...ofDivisions, ...inUse]) draft.remove(path);
      removeLater(draft, draft.newId(), {
        documents: [of('chats', 'matchId', matches), ...ofChannels(channels)],
        folders: channels.map((id) => ({ folder: `chat-attachments/${leagueId}/${id}` })),
      });

      // The next calendar would give these ids to other rounds and matches.
      for (const { path, fields } of draft.find('clubYouTubeVideos', { seasonId })) {
        if (fields['roundId'] || fields['matchId']) draft.update(path, { roundId: '', matchId: '' });
      }
      restoreRoster(draft, seasonId, new Set(divisions));
      draft.set(season.path, {
        ...withoutFields(season.fields, 'endDate', 'rosterLockedAt', 'rosterLockedByUserId', 'rosterLockedByName'),
        status: 'active',
        updatedAt,
      });
      const setupUpdatedAt = textOf(call.data, 'setupUpdatedAt') || draft.now.toISOString();
      draft.merge(`leagues/${leagueId}`, { ...(setupStatus && { setupStatus }), setupUpdatedAt, updatedAt });
      return counts;
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const channelCollections = ['chatChannelMemberships', 'messages', 'chatReadStates', 'chatMessageReports'] as const;
const competitionCollections = ['matches', 'rounds', 'penalties', 'divisionMembers', 'seasonExitReasons'] as const;
const leagueCollections = [
  'seasons',
  'leagueMembers',
  'clubPlayerLeagueMemberships',
  'playerInvites',
  'friendlyMatches',
  'chatMessageReports',
  'chatModerationLogs',
  'appNotificationStates',
  'adminAuditLogs',
] as const;

function requireLeague(draft: Draft, leagueId: string): Fields {
  const league = draft.get(`leagues/${leagueId}`);
  if (!league) throw refuse('not-found', 'leagueGone');
  return league.fields;
}

const of = (collection: string, field: string, values: readonly string[]) => ({ collection, field, values });

const ofChannels = (channelIds: readonly string[]) =>
  channelCollections.map((name) => of(name, 'channelId', channelIds));

/**
 * The files of this league that its club or another league shows. The logo of a club is stored with the league that was
 * open when it was chosen.
 */
function picturesOfClub(draft: Draft, leagueId: string): string[] {
  const clubId = leagueClubId(draft, leagueId);
  const others = leaguesOfClubs(draft, new Set([clubId])).filter(({ id }) => id !== leagueId);
  const folder = `league-branding/${leagueId}/`;
  return (
    [draft.get(`clubAccounts/${clubId}`), ...others]
      .flatMap((one) => Object.values(one?.fields ?? {}))
      // Some older records only have the address of a file, in which its path is encoded.
      .map((value) => text(value).replaceAll('%2F', '/'))
      .filter((value) => value.includes(folder))
      .map((value) => value.slice(value.indexOf(folder)).split('?')[0]!)
  );
}

const idsOf = (found: readonly StoredDocument[]): string[] => found.map(({ id }) => id);

/** Removes the league from shared channels, cards and videos. Returns the ids of the shared channels. */
function forgetLeague(draft: Draft, leagueId: string, ownChannels: ReadonlySet<string>): string[] {
  const chats = joined(
    draft.find('chats', { leagueId }),
    draft.find('chats', { sharedLeagueIds: new Having([leagueId]) }),
  ).filter(({ id }) => !ownChannels.has(id));
  for (const { path, fields } of chats) {
    const leagues = leaguesOfChannel(fields);
    if (!leagues.includes(leagueId)) continue;
    const left = leagues.filter((id) => id !== leagueId);
    draft.update(path, { leagueId: left[0] ?? '', sharedLeagueIds: left.sort() });
  }
  for (const { path, fields } of draft.find('clubPlayers', { activeLeagueIds: new Having([leagueId]) })) {
    const active = texts(fields['activeLeagueIds']);
    if (active.includes(leagueId)) draft.update(path, { activeLeagueIds: active.filter((id) => id !== leagueId) });
  }
  for (const { path } of draft.find('clubYouTubeVideos', { leagueId })) {
    draft.update(path, { leagueId: '', seasonId: '', divisionId: '', roundId: '', matchId: '' });
  }
  return chats.map(({ id }) => id);
}

/**
 * Removes "Sub" placeholders and restores the players whom they replaced. Players who are disabled by now leave the
 * division.
 */
function restoreRoster(draft: Draft, seasonId: string, divisions: ReadonlySet<string>): void {
  const divisionId = buildPlayerPoolId(seasonId);
  const places = draft.find('divisionMembers', { divisionId: new Set([...divisions, divisionId]) });
  for (const { path, fields } of places) {
    const returns: Fields | false =
      divisions.has(text(fields['divisionId'])) &&
      (fields['accountStatus'] === 'inactive' ? { divisionId } : { leagueStatus: 'active' });
    if (fields['seasonPlaceholder'] !== undefined) draft.remove(path);
    else if (fields['seasonRosterExit'] !== undefined) {
      draft.set(path, { ...withoutFields(fields, 'seasonRosterExit'), ...returns, updatedAt: Timestamp.at(draft.now) });
    }
  }
}
