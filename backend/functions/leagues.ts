import type { Draft } from '../documents/documents';
import { text, texts, Timestamp, type Fields } from '../documents/values';
import { BackendError } from '../errors';
import type { Files } from '../files/files';
import type { Callable } from './call';
import { removeWhere, withoutFields } from './documents';
import { requireId, requireOneOf, textOf } from './payload';
import { requireLeagueAdmin } from './rights';

const setupStatuses = [
  'setup_required',
  'season_draft',
  'players_imported',
  'divisions_ready',
  'calendar_ready',
  'active',
  'archived',
];

export const leagues = {
  /** The league with everything under it. Channels that other leagues share only lose this one. */
  deleteLeagueCascade(call) {
    const leagueId = requireId(call.data, 'leagueId');
    const { files } = call.world;
    return call.world.serve((draft) => {
      requireLeague(draft, leagueId);
      requireLeagueAdmin(call, draft, leagueId, 'setup');
      const ofLeague = (fields: Fields) => fields['leagueId'] === leagueId;
      const seasons = idsWhere(draft, 'seasons', ofLeague);
      const competition = removeCompetition(draft, seasons);
      const divisions = idsWhere(draft, 'divisions', ({ seasonId }) => seasons.has(text(seasonId)));
      const inDivision = ({ divisionId }: Fields) =>
        divisions.has(text(divisionId)) || seasons.has(text(divisionId).replace(/-player-pool$/, ''));

      const chat = removeChannels(draft, files, ownChannels(draft, leagueId));
      const counts = {
        seasonsDeleted: seasons.size,
        divisionMembersDeleted: removeWhere(draft, 'divisionMembers', inDivision),
        divisionsDeleted: removeWhere(draft, 'divisions', (_, id) => divisions.has(id)),
        ...competition,
        ...chat,
      };
      removeWhere(draft, 'seasons', ofLeague);
      for (const collection of leagueCollections) removeWhere(draft, collection, ofLeague);
      removeWhere(draft, `leagueMemberAccess/${leagueId}/members`, () => true);
      for (const { id } of draft.list('users')) removeWhere(draft, `userNotifications/${id}/items`, ofLeague);
      draft.remove(`seasonTransitions/${leagueId}`);
      draft.remove(`leagues/${leagueId}`);
      forgetLeague(draft, leagueId);

      files.removeWhere((path) => {
        const [folder = '', owner, kind, channelId] = path.split('/');
        // A channel that goes on in other leagues keeps its picture.
        const isShared = kind === 'chat-channel-avatars' && draft.get(`chats/${channelId}`) !== undefined;
        return ['league-branding', 'friendly-match-events'].includes(folder) && owner === leagueId && !isShared;
      });
      return counts;
    });
  },

  /** Back to the day before the first match: places and accounts stay, all that was played goes. */
  resetLeagueSeason(call) {
    const leagueId = requireId(call.data, 'leagueId');
    const seasonId = requireId(call.data, 'seasonId');
    const setupStatus = textOf(call.data, 'setupStatus');
    if (setupStatus) requireOneOf(setupStatuses, setupStatus, 'Estado da liga inválido.');
    return call.world.serve((draft) => {
      requireLeague(draft, leagueId);
      requireLeagueAdmin(call, draft, leagueId, 'setup');
      const season = draft.get(`seasons/${seasonId}`);
      if (season?.fields['leagueId'] !== leagueId) throw new BackendError('not-found', 'Esta época já não existe.');
      const updatedAt = Timestamp.at(draft.now);

      const divisions = idsWhere(draft, 'divisions', (division) => division['seasonId'] === seasonId);
      const matches = idsWhere(draft, 'matches', ({ divisionId }) => divisions.has(text(divisionId)));
      const channels = idsWhere(draft, 'chats', ({ type, divisionId, matchId }) =>
        type === 'match' ? matches.has(text(matchId)) : type === 'division' && divisions.has(text(divisionId)),
      );
      const counts = {
        ...removeCompetition(draft, new Set([seasonId])),
        ...removeChannels(draft, call.world.files, channels),
      };

      restoreRoster(draft, seasonId, divisions);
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

/** What else belongs to one league only. */
const leagueCollections = [
  'leagueMembers',
  'clubPlayerLeagueMemberships',
  'playerInvites',
  'friendlyMatches',
  'chatMessageReports',
  'chatModerationLogs',
  'appNotificationStates',
  'adminAuditLogs',
] as const;

function requireLeague(draft: Draft, leagueId: string): void {
  if (!draft.get(`leagues/${leagueId}`)) throw new BackendError('not-found', 'Esta liga já não existe.');
}

const idsWhere = (draft: Draft, collection: string, matches: (fields: Fields) => boolean): ReadonlySet<string> =>
  new Set(draft.list(collection).flatMap(({ id, fields }) => (matches(fields) ? id : [])));

/** The calendar of these seasons with its results, adjustments and availabilities. */
function removeCompetition(draft: Draft, seasons: ReadonlySet<string>) {
  const divisions = idsWhere(draft, 'divisions', ({ seasonId }) => seasons.has(text(seasonId)));
  const inDivision = ({ divisionId }: Fields) => divisions.has(text(divisionId));
  return {
    roundsDeleted: removeWhere(draft, 'rounds', inDivision),
    matchesDeleted: removeWhere(draft, 'matches', inDivision),
    penaltiesDeleted: removeWhere(draft, 'penalties', inDivision),
    playerAvailabilitiesDeleted: removeWhere(draft, 'playerAvailabilities', ({ seasonId }) =>
      seasons.has(text(seasonId)),
    ),
  };
}

function removeChannels(draft: Draft, files: Files, channels: ReadonlySet<string>) {
  const ofChannel = ({ channelId }: Fields) => channels.has(text(channelId));
  removeWhere(draft, 'chatReadStates', ofChannel);
  removeWhere(draft, 'chatMessageReports', ofChannel);
  files.removeWhere((path) => path.startsWith('chat-attachments/') && channels.has(path.split('/')[2] ?? ''));
  return {
    chatChannelsDeleted: removeWhere(draft, 'chats', (_, id) => channels.has(id)),
    chatMessagesDeleted: removeWhere(draft, 'messages', ofChannel),
  };
}

const leaguesOfChannel = ({ leagueId, sharedLeagueIds }: Fields): string[] => [
  ...new Set([text(leagueId), ...texts(sharedLeagueIds)].filter(Boolean)),
];

const ownChannels = (draft: Draft, leagueId: string): ReadonlySet<string> =>
  idsWhere(draft, 'chats', (channel) => leaguesOfChannel(channel).join() === leagueId);

/** Takes the league out of the records that outlive it. */
function forgetLeague(draft: Draft, leagueId: string): void {
  for (const { path, fields } of draft.list('chats')) {
    const leagues = leaguesOfChannel(fields);
    if (!leagues.includes(leagueId)) continue;
    const left = leagues.filter((id) => id !== leagueId);
    draft.update(path, { leagueId: left[0] ?? '', sharedLeagueIds: left.sort() });
  }
  for (const { path, fields } of draft.list('clubPlayers')) {
    const active = texts(fields['activeLeagueIds']);
    if (active.includes(leagueId)) draft.update(path, { activeLeagueIds: active.filter((id) => id !== leagueId) });
  }
  for (const { path, fields } of draft.list('clubYouTubeVideos')) {
    const unlinked = { leagueId: '', seasonId: '', divisionId: '', roundId: '', matchId: '' };
    if (fields['leagueId'] === leagueId) draft.update(path, unlinked);
  }
}

/** "Sub" places go, and the players whom they stood for are back. */
function restoreRoster(draft: Draft, seasonId: string, divisions: ReadonlySet<string>): void {
  const inSeason = ({ divisionId }: Fields) =>
    divisions.has(text(divisionId)) || divisionId === `${seasonId}-player-pool`;
  removeWhere(draft, 'divisionMembers', (member) => inSeason(member) && member['seasonPlaceholder'] !== undefined);
  for (const { path, fields } of draft.list('divisionMembers')) {
    if (!inSeason(fields) || fields['seasonRosterExit'] === undefined) continue;
    const returns = divisions.has(text(fields['divisionId'])) && { leagueStatus: 'active' };
    draft.set(path, { ...withoutFields(fields, 'seasonRosterExit'), ...returns, updatedAt: Timestamp.at(draft.now) });
  }
}
