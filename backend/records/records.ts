import type { DocumentChange, Draft } from '../documents/documents';
import type { RecordWorld } from './record-world';
import { kindOf } from './changes';
import { keepChannelAccess, keepMatchReaders, keepWishes } from './channel-access';
import { changedPeople, forgetLeagues, writeClubPeople } from './club-people';
import { keepClubAccess } from './club-access';
import { keepDisabledCards } from './disabled-cards';
import { archiveFormerChannels } from './former-channels';
import { keepInvitedCards } from './invited-cards';
import { keepLeaguePlaces } from './league-places';
import { keepMatchPlayers } from './match-players';
import { endMatchRequests, forgetSubstitutes, keepRoomInMatches } from './match-requests';
import { keepMeasure, keepSmall } from './measured-settings';
import { dropFloodOfReports, keepMessages } from './messages';
import { keepNotifications } from './notifications';
import { keepPlacesOpen } from './open-places';
import { keepPlacePlayers } from './place-players';
import { keepRights } from './rights';

/** What the app writes itself and records follow from. The hosted project watches these collections and no others. */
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
];

export const isSource = ({ path }: DocumentChange): boolean => sources.includes(kindOf(path));

/** With what has been kept up to now. Behind a write of the app, the draft itself holds nothing else. */
function withKept(draft: Draft, changes: readonly DocumentChange[]): DocumentChange[] {
  const all = new Map(changes.map((change) => [change.path, change]));
  for (const change of draft.changes()) {
    const { before } = all.get(change.path) ?? change;
    all.set(change.path, before === change.before ? change : { ...change, before });
  }
  return [...all.values()];
}

/** Adds to the draft what the server keeps itself. */
export function keepRecords(
  draft: Draft,
  world: RecordWorld,
  changes: readonly DocumentChange[] = draft.changes(),
): void {
  keepRows(draft, world, changes);
  if (!draft.isSettled) return;
  const all = withKept(draft, changes);
  forgetLeagues(draft, all);
  for (const [path, people] of changedPeople(draft, all)) writeClubPeople(draft, path, people);
}

/**
 * The rows that open clubs, leagues and channels to people and tell the access rules what they are there, the accounts in
 * a match, the keys of mentions, and inbox items with their pushes.
 */
export function keepRows(draft: Draft, world: RecordWorld, changes: readonly DocumentChange[]): void {
  const hasAccount = (userId: string) => world.accounts.get(userId) !== undefined;
  keepMeasure(draft, changes);
  keepRoomInMatches(draft, changes);
  // What the server keeps for itself may be as large as it likes.
  keepSmall(draft, changes.filter(isSource));
  if (!draft.isSettled) return;
  // Nothing follows from what was put back.
  const sound = withKept(draft, changes);
  const steps = [
    () => keepPlacesOpen(draft, sound),
    // Whom a card keeps out is asked by all that lets people in.
    () => keepDisabledCards(draft, sound, world.accounts),
    () => keepPlacePlayers(draft, sound),
    () => keepClubAccess(draft, withKept(draft, sound)),
    () => keepLeaguePlaces(draft, withKept(draft, sound)),
    () => keepInvitedCards(draft, sound),
    () => keepMatchPlayers(draft, withKept(draft, sound)),
    () => endMatchRequests(draft, sound),
    // Club access and places bring rows that say more about people, and open channels in turn.
    () => keepRights(draft, withKept(draft, sound)),
    // Rows say whether their channel is in use, and who of a match may read it: both are settled by now.
    () => archiveFormerChannels(draft, sound),
    () => keepChannelAccess(draft, withKept(draft, sound), hasAccount),
    // Messages ring for whoever has a row: who comes has theirs before, who goes keeps it until they have heard.
    () => keepMatchReaders(draft, withKept(draft, sound), hasAccount, 'come'),
    () => keepWishes(draft, sound),
    () => keepMessages(world, draft, sound),
    () => dropFloodOfReports(draft, sound),
    // Whom the channel still names would stay.
    () => forgetSubstitutes(draft, sound),
    () => keepMatchReaders(draft, withKept(draft, sound), hasAccount, 'gone'),
    () => keepNotifications(world, draft, sound),
  ];
  // On half of the knowledge a step would ask for much that nobody needs.
  for (const step of steps) if (draft.isSettled) step();
}
