import type { DocumentChange, Draft } from '../documents/documents';
import { deleteFormerPictures, noteDroppedFiles, refuseDeletedPictures } from '../files/unused-files';
import type { RecordWorld } from './record-world';
import { collectionNameOf } from './changes';
import { keepChannelAccess, keepChannelRowsOfMatch, keepNotificationLevels } from './channel-access';
import { changedPeople, removeDeletedLeagues, writeClubPeople } from './club-people';
import { makeRoomForPeople } from './club-people-room';
import { keepCardAddresses } from './card-addresses';
import { keepClubAccess } from './club-access';
import { keepDevices } from './devices';
import { keepDisabledCards } from './disabled-cards';
import { archiveFormerChannels, keepChannelSettings } from './former-channels';
import { keepFriendlyMatches, keepPlayerProfiles } from './friendly-matches';
import { keepInvitedCards } from './invited-cards';
import { keepLeaguePlaces } from './league-places';
import { keepMatchPlayers } from './match-players';
import { endMatchRequests, keepListedSubstitutes, limitMatchSize } from './match-requests';
import { keepMatchTitles } from './match-titles';
import { limitDocumentSize } from './document-size';
import { limitReports, keepMessages, keepQuotes } from './messages';
import { keepNotifications } from './notifications';
import { completeRecords } from './older/older-records';
import { hidePrivateFields } from './open-places';
import { acceptOlderInvites, keepPlacePlayers } from './place-players';
import { keepRights } from './rights';

/** The collections to which the server reacts after a write of the app. In the hosted project, each has a trigger. */
export const sources: readonly string[] = [
  'adminAuditLogs',
  'chatMessageReports',
  'chats',
  'clubAccounts',
  'clubAccounts/members',
  'clubAccounts/settings',
  'clubInvites',
  'clubPlayers',
  'divisionMembers',
  'divisions',
  'leagueMembers',
  'leagues',
  'matches',
  'messages',
  'penalties',
  'playerAvailabilities',
  'rounds',
  'seasonTransitions',
  'seasons',
  'users',
  'users/chatChannelPreferences',
  'users/pushTokens',
];

export const isSource = ({ path }: DocumentChange): boolean => sources.includes(collectionNameOf(path));

/** The original changes, merged with those that the draft has made since. */
function withDerived(draft: Draft, changes: readonly DocumentChange[]): DocumentChange[] {
  const all = new Map(changes.map((change) => [change.path, change]));
  for (const change of draft.changes()) {
    const { before } = all.get(change.path) ?? change;
    all.set(change.path, before === change.before ? change : { ...change, before });
  }
  return [...all.values()];
}

/** Adds all derived rows to the draft, including `clubPeople`. */
export function keepRecords(
  draft: Draft,
  world: RecordWorld,
  changes: readonly DocumentChange[] = draft.changes(),
): void {
  keepRows(draft, world, changes);
  if (!draft.isSettled) return;
  const all = withDerived(draft, changes);
  removeDeletedLeagues(draft, all);
  for (const [path, people] of changedPeople(draft, all)) writeClubPeople(draft, path, people);
  deleteFormerPictures(draft, all);
}

export type Step = (draft: Draft, changes: readonly DocumentChange[], world: RecordWorld) => void;

/** Each step gets the changes of the earlier ones, too. */
const steps: readonly Step[] = [
  // Correct the documents first, because rows are derived from them.
  limitMatchSize,
  refuseDeletedPictures,
  completeRecords,
  // Derived rows have no size limit.
  (draft, changes) => limitDocumentSize(draft, changes.filter(isSource)),
  keepCardAddresses,
  // Sets `disabledUserId`, which the steps that grant access read.
  keepDisabledCards,
  // Reads the invite of a place, which `hidePrivateFields` removes.
  acceptOlderInvites,
  // Places show the pictures only of people who are in the club.
  keepClubAccess,
  keepPlacePlayers,
  hidePrivateFields,
  keepLeaguePlaces,
  keepInvitedCards,
  keepMatchPlayers,
  endMatchRequests,
  // Depends on the rows that club access and league memberships have just written.
  keepRights,
  // Channel rows depend on the channel's status and on the people in a match, both up to date at this point.
  keepChannelSettings,
  keepMatchTitles,
  archiveFormerChannels,
  keepChannelAccess,
  // This step comes before the next one, which removes channel rows: people whom the channel still lists would keep
  // theirs.
  keepListedSubstitutes,
  // Pushes go to people with a row.
  keepChannelRowsOfMatch,
  keepNotificationLevels,
  keepDevices,
  keepMessages,
  keepQuotes,
  limitReports,
  keepFriendlyMatches,
  keepPlayerProfiles,
  keepNotifications,
  noteDroppedFiles,
  makeRoomForPeople,
];

/** Adds all derived rows except `clubPeople`. Also reverts invalid and oversized fields, and collects pushes. */
export function keepRows(draft: Draft, world: RecordWorld, changes: readonly DocumentChange[]): void {
  // Stop while reads are pending: on incomplete data, a step would request documents that it doesn't need.
  for (const step of steps) if (draft.isSettled) step(draft, withDerived(draft, changes), world);
}
