import type { Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { text, texts, Timestamp, type Fields } from '../documents/values';
import { BackendError } from '../errors';
import type { Callable } from './call';
import type { FunctionWorld } from './function-world';
import { removeFound, withoutFields } from './documents';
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
      const seasons = idsOf(draft.find('seasons', { leagueId }));
      const competition = removeCompetition(draft, seasons);
      const divisions = idsOf(draft.find('divisions', { seasonId: seasons }));
      const withPools = new Set([...divisions, ...[...seasons].map((seasonId) => `${seasonId}-player-pool`)]);

      const chat = removeChannels(draft, files, leagueId, ownChannels(draft, leagueId));
      const counts = {
        seasonsDeleted: seasons.size,
        divisionMembersDeleted: removeFound(draft, 'divisionMembers', { divisionId: withPools }),
        divisionsDeleted: removeFound(draft, 'divisions', { seasonId: seasons }),
        ...competition,
        ...chat,
      };
      removeFound(draft, 'seasons', { leagueId });
      for (const { fields } of draft.find('leagueMembers', { leagueId })) {
        removeFound(draft, `userNotifications/${text(fields['userId'])}/items`, { leagueId });
      }
      for (const collection of leagueCollections) removeFound(draft, collection, { leagueId });
      removeFound(draft, `leagueMemberAccess/${leagueId}/members`, {});
      draft.remove(`seasonTransitions/${leagueId}`);
      draft.remove(`leagues/${leagueId}`);
      const shared = forgetLeague(draft, leagueId);

      // A channel that goes on in other leagues keeps its picture.
      const pictures = shared.map((id) => `league-branding/${leagueId}/chat-channel-avatars/${id}`);
      files.removeFolder(`league-branding/${leagueId}`, pictures);
      files.removeFolder(`friendly-match-events/${leagueId}`);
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

      const divisions = idsOf(draft.find('divisions', { seasonId }));
      const matches = idsOf(draft.find('matches', { divisionId: divisions }));
      const channels = idsOf([
        ...draft.find('chats', { type: 'match', matchId: matches }),
        ...draft.find('chats', { type: 'division', divisionId: divisions }),
      ]);
      const counts = {
        ...removeCompetition(draft, new Set([seasonId])),
        ...removeChannels(draft, call.world.files, leagueId, channels),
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

const idsOf = (found: readonly StoredDocument[]): ReadonlySet<string> => new Set(found.map(({ id }) => id));

/** The calendar of these seasons with its results, adjustments and availabilities. */
function removeCompetition(draft: Draft, seasons: ReadonlySet<string>) {
  const inDivision = { divisionId: idsOf(draft.find('divisions', { seasonId: seasons })) };
  return {
    roundsDeleted: removeFound(draft, 'rounds', inDivision),
    matchesDeleted: removeFound(draft, 'matches', inDivision),
    penaltiesDeleted: removeFound(draft, 'penalties', inDivision),
    playerAvailabilitiesDeleted: removeFound(draft, 'playerAvailabilities', { seasonId: seasons }),
  };
}

function removeChannels(draft: Draft, files: FunctionWorld['files'], leagueId: string, channels: ReadonlySet<string>) {
  const ofChannel = { channelId: channels };
  removeFound(draft, 'chatReadStates', ofChannel);
  removeFound(draft, 'chatMessageReports', ofChannel);
  for (const id of channels) {
    files.removeFolder(`chat-attachments/${leagueId}/${id}`);
    draft.remove(`chats/${id}`);
  }
  return { chatChannelsDeleted: channels.size, chatMessagesDeleted: removeFound(draft, 'messages', ofChannel) };
}

const leaguesOfChannel = ({ leagueId, sharedLeagueIds }: Fields): string[] => [
  ...new Set([text(leagueId), ...texts(sharedLeagueIds)].filter(Boolean)),
];

const ownChannels = (draft: Draft, leagueId: string): ReadonlySet<string> =>
  idsOf(draft.find('chats', { leagueId }).filter(({ fields }) => leaguesOfChannel(fields).length === 1));

/** Takes the league out of the records that outlive it, and names the channels among them. */
function forgetLeague(draft: Draft, leagueId: string): string[] {
  const chats = joined(
    draft.find('chats', { leagueId }),
    draft.find('chats', { sharedLeagueIds: new Having([leagueId]) }),
  );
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

/** "Sub" places go, and the players whom they stood for are back. */
function restoreRoster(draft: Draft, seasonId: string, divisions: ReadonlySet<string>): void {
  const places = draft.find('divisionMembers', { divisionId: new Set([...divisions, `${seasonId}-player-pool`]) });
  for (const { path, fields } of places) {
    const returns = divisions.has(text(fields['divisionId'])) && { leagueStatus: 'active' };
    if (fields['seasonPlaceholder'] !== undefined) draft.remove(path);
    else if (fields['seasonRosterExit'] !== undefined) {
      draft.set(path, { ...withoutFields(fields, 'seasonRosterExit'), ...returns, updatedAt: Timestamp.at(draft.now) });
    }
  }
}
