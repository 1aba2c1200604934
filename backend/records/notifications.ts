import type { FriendlyMatchNotificationKind } from '../../src/app/core/data/matches/friendly-match.record';
import { mapMatch } from '../../src/app/core/data/matches/match.record';
import {
  substituteReleaseKind,
  type SubstituteRelease,
} from '../../src/app/core/data/matches/substitute-release.record';
import { itemsOf } from '../../src/app/core/data/people/notification-items';
import type { TrainingNotificationKind } from '../../src/app/core/data/training/training-notification.record';
import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { playersOf } from '../../src/app/core/names/match-seats.rules';
import { withNamesOfNow } from '../../src/app/domain/matches/match-players.rules';
import { matchHasStarted } from '../../src/app/domain/matches/match-changes.rules';
import { matchEnd } from '../../src/app/domain/matches/match-time.rules';
import { appNotificationKinds } from '../../src/app/domain/notifications/app-notification';
import { notificationTexts } from '../../src/app/domain/notifications/notification.texts';
import { playersLabel } from '../../src/app/domain/match-workflow/messages/message-parts.rules';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { maps, storedRecord, text, texts, Timestamp, type Fields } from '../documents/values';
import { clubAdmins, isDisabled, leagueClubId, permissionsOf } from '../rules/roles';
import { isMerged } from './account-holders';
import type { RecordWorld } from './record-world';
import { changesOf } from './changes';
import { accountOf, membersIn } from './match-players';
import { substitutesOnlyIn } from './match-requests';
import { getsFriendlyMatch } from './push-audience';
import { wordsOfFriendlyMatch, wordsOfRelease, wordsOfTraining, type InboxItem } from './push-words';
import { levelIn, push } from './pushes';

/**
 * Writes inbox items about friendly matches, training and substitutes who no longer play. Users get none about their own
 * actions.
 */
export function keepNotifications(draft: Draft, changes: readonly DocumentChange[], world: RecordWorld): void {
  // Enrollments first: they remove items about the same class, and must not remove those that requests add.
  for (const change of changesOf(changes, 'trainingEnrollments')) notifyOfTrainingPlace(world, draft, change);
  const requests = changesOf(changes, 'clubAccounts/trainingJoinRequests');
  for (const change of requests) notifyOfTrainingRequest(world, draft, change);
  for (const change of changesOf(changes, 'matches')) notifyFormerSubstitutes(world, draft, change);
  for (const change of changesOf(changes, 'friendlyMatches')) notifyOfFriendlyMatch(world, draft, change, changes);
}

function notifyOfFriendlyMatch(
  world: RecordWorld,
  draft: Draft,
  { before, after }: DocumentChange,
  changes: readonly DocumentChange[],
): void {
  if (!after) return;
  const match = after.fields;
  const creatorId = text(match['creatorUserId']);
  const creator = { userId: creatorId, displayName: text(match['creatorName']) };
  const players = texts(match['participantUserIds']);
  const publications = maps(match['publications']);

  // The deletion of a league cancels matches, and later deletes all inbox items of the league.
  const leaguePath = `leagues/${text(match['leagueId'])}`;
  const league = draft.get(leaguePath);
  const leagueId = league?.id ?? '';
  const clubId = text((league ?? changes.find(({ path }) => path === leaguePath)?.before)?.fields['clubAccountId']);
  const notify = (
    kind: FriendlyMatchNotificationKind,
    userId: string,
    sender: Fields,
    publication = publications[0],
  ) => {
    const channelId = text(publication?.['channelId']);
    const messageId = text(publication?.['messageId']);
    const item = addItem(draft, userId, kind, after.id, {
      leagueId,
      channelId,
      channelTitle: text(publication?.['channelTitle']),
      messageId,
      matchId: after.id,
      matchType: match['type'] === 'event' ? 'event' : 'friendly',
      senderUserId: text(sender['userId']),
      senderName: text(sender['displayName']),
      preview: `${players.length}/${Number(match['capacity'])}`,
      ...forgottenAtStart(match),
    });
    // Admins have no row in some archived channels.
    const row =
      draft.get(`chatChannelMemberships/${channelId}__${userId}`) ??
      draft.get(`users/${userId}/chatChannelPreferences/${channelId}`);
    const level = levelIn(row?.fields);
    if (!getsFriendlyMatch(kind, level)) return;
    const target = { clubId, leagueId, channelId, messageId, notificationId: item.id, kind } as const;
    push(world, draft, userId, { ...target, category: 'chat', targetType: 'chat' }, wordsOfFriendlyMatch(item, after));
  };

  const notifyMember = (kind: FriendlyMatchNotificationKind, userId: string, sender: Fields) => {
    if (!isDisabled(draft, clubId, userId)) notify(kind, userId, sender);
  };

  if (!before) {
    // Disabled people needn't be left out here: they have no channel row.
    for (const [userId, publication] of readersOf(draft, publications)) {
      if (userId !== creatorId) notify('open_match_created', userId, creator, publication);
    }
    return;
  }
  const earlier = texts(before.fields['participantUserIds']);
  const itemsAbout = () =>
    [...new Set([...readersOf(draft, publications).keys(), ...earlier, creatorId])].flatMap((userId) =>
      draft.find(itemsOf(userId), { matchId: after.id }),
    );
  // The match has moved to another league, because its own was deleted. Items of that league are deleted later.
  if (leagueId !== before.fields['leagueId'] && leagueId && text(match['startsAt']) > draft.now.toISOString()) {
    for (const { path } of itemsAbout()) draft.update(path, { leagueId });
  }
  if (match['status'] === 'cancelled' && before.fields['status'] !== 'cancelled') {
    for (const { path } of itemsAbout()) draft.remove(path);
    for (const userId of earlier) {
      if (userId !== creatorId || match['cancelledByServer']) notifyMember('open_match_cancelled', userId, creator);
    }
  } else {
    for (const player of maps(match['participants'])) {
      const userId = text(player['userId']);
      if (!earlier.includes(userId) && userId !== creatorId) notifyMember('open_match_joined', creatorId, player);
    }
    for (const player of maps(before.fields['participants'])) {
      const userId = text(player['userId']);
      if (players.includes(userId)) continue;
      if (userId !== creatorId) notifyMember('open_match_left', creatorId, player);
      if (texts(match['removedUserIds']).includes(userId)) notifyMember('open_match_left', userId, player);
    }
  }
}

/** When the match starts, its notifications are of no more use. The database then deletes them (TTL). */
const forgottenAtStart = ({ startsAt }: Fields): Fields => {
  const start = new Date(text(startsAt));
  return Number.isNaN(start.getTime()) ? {} : { forgetAt: Timestamp.at(start) };
};

/** Removes outdated items about friendly matches from an inbox of an earlier release, and lets the others expire. */
export function forgetFriendlyMatches(draft: Draft, { id: userId }: StoredDocument): void {
  for (const { path, fields } of draft.list(itemsOf(userId))) {
    if (!text(fields['kind']).startsWith('open_match_') || fields['forgetAt']) continue;
    const match = draft.get(`friendlyMatches/${text(fields['matchId'])}`)?.fields;
    const isCancelled = match?.['status'] === 'cancelled' && fields['kind'] !== 'open_match_cancelled';
    if (!match || isCancelled || text(match['startsAt']) < draft.now.toISOString()) draft.remove(path);
    else draft.update(path, forgottenAtStart(match));
  }
}

/** Returns all users who can read the announcements of a match, each with the first announcement that they can read. */
function readersOf(draft: Draft, publications: readonly Fields[]): ReadonlyMap<string, Fields> {
  const readers = new Map<string, Fields>();
  for (const publication of publications) {
    const wanted = { channelId: text(publication['channelId']), canRead: true };
    for (const { fields } of draft.find('chatChannelMemberships', wanted)) {
      const userId = text(fields['userId']);
      if (!readers.has(userId)) readers.set(userId, publication);
    }
  }
  return readers;
}

/** Notifies substitutes who no longer play. They can't read the match's channel any more. */
function notifyFormerSubstitutes(world: RecordWorld, draft: Draft, { before, after }: DocumentChange): void {
  if (!before || !after) return;
  const [chosen, released] = [substitutesOnlyIn(after, before), substitutesOnlyIn(before, after)];
  // Most changes of matches are about something else.
  if (chosen.length + released.length === 0) return;
  const [kind, matchId, match] = [substituteReleaseKind, after.id, mapMatch(after.id, after.fields)];
  const { divisionId, scheduledDate, scheduledStartTime, scheduledEndTime } = match;
  const leagueId = getLeagueIdFromDivisionId(divisionId);
  const clubId = leagueClubId(draft, leagueId);
  const accountOfSubstitute = ({ substitutePlayerId }: Fields) =>
    accountOf(draft, text(substitutePlayerId), () => clubId);
  const isAhead = !matchHasStarted(match) && !((matchEnd(match) ?? draft.now) < draft.now);

  const toldOf = (userId: string) => draft.find(itemsOf(userId), { kind, matchId });

  for (const userId of chosen.map(accountOfSubstitute).filter(Boolean)) {
    for (const { path } of toldOf(userId)) draft.remove(path);
  }
  const named = isAhead && released.length > 0 ? withNamesOfNow(match, membersIn(draft, divisionId)) : match;
  const nameOf = ({ replacedPlayerId, replacedPlayerName }: Fields): string =>
    playersOf(named).find(({ id }) => id === replacedPlayerId)?.name ?? text(replacedPlayerName);
  for (const substitution of isAhead ? released : []) {
    const userId = accountOfSubstitute(substitution);
    // A club can name any account as a substitute, and the notification quotes names that its admins can change.
    if (draft.find('clubPlayers', { clubId, userId }).length === 0) continue;
    const release: Omit<SubstituteRelease, 'id' | 'createdAt'> = {
      ...{ leagueId, divisionId, matchId, scheduledDate, scheduledStartTime, scheduledEndTime },
      players: playersLabel(named),
      replacedPlayerName: nameOf(substitution),
    };
    // An event that arrives late tells of the same release again.
    if (toldOf(userId).length > 0) continue;
    const item = addItem(draft, userId, kind, matchId, storedRecord(release));
    const target = { kind, leagueId, divisionId, matchId, notificationId: item.id } as const;
    push(world, draft, userId, { ...target, category: 'match', targetType: 'match' }, wordsOfRelease(item));
  }
}

const { lessonRequest, lessonAccepted, lessonRejected } = notificationTexts['pt-PT'];
const requestTexts = {
  pending: ['training_join_request_received', lessonRequest],
  accepted: ['training_join_request_accepted', lessonAccepted],
  rejected: ['training_join_request_rejected', lessonRejected],
} as const;

/** Notifies a player whose enrollment in a class has ended, for any reason. */
function notifyOfTrainingPlace(world: RecordWorld, draft: Draft, { before, after }: DocumentChange): void {
  if (!after || after.fields['status'] === before?.fields['status']) return;
  const { userId, groupId, clubId, playerId } = after.fields;
  for (const [kind] of [requestTexts.accepted, requestTexts.rejected]) {
    for (const { path, fields } of draft.find(itemsOf(text(userId)), { groupId: text(groupId), kind })) {
      const isOfRelative = playerId && fields['playerId'] && fields['playerId'] !== playerId;
      if (!isOfRelative) draft.remove(path);
    }
  }
  if (before?.fields['status'] !== 'active' || isDisabled(draft, text(clubId), text(userId))) return;
  const words = { title: 'Lugar na turma perdido', hadPlace: true };
  notifyOfTraining(world, draft, text(userId), 'training_join_request_rejected', after, words);
}

function notifyOfTrainingRequest(world: RecordWorld, draft: Draft, { before, after }: DocumentChange): void {
  const status = after?.fields['status'];
  if (!after || status === before?.fields['status']) return;
  if (before?.fields['status'] === 'pending') forgetTrainingRequest(draft, after);
  // When a player is removed from a class, the request is rejected too. The end of the enrollment already notifies the
  // player.
  if (status === 'rejected' && before?.fields['status'] === 'accepted') return;
  if (status !== 'pending' && status !== 'accepted' && status !== 'rejected') return;

  const [clubId, asker] = [text(after.fields['clubId']), text(after.fields['userId'])];
  const receivers =
    status === 'pending'
      ? clubAdmins(draft, clubId).filter((userId) => permissionsOf(draft, userId, clubId).includes('training'))
      : [asker].filter((userId) => !isDisabled(draft, clubId, userId));
  const [kind, title] = requestTexts[status];
  const words = { title, body: text(after.fields['displayName']) };
  for (const userId of receivers) notifyOfTraining(world, draft, userId, kind, after, words);
}

/** `about` is the request or the enrollment. */
function notifyOfTraining(
  world: RecordWorld,
  draft: Draft,
  userId: string,
  kind: TrainingNotificationKind,
  about: StoredDocument,
  more: Fields,
): void {
  const [clubId, groupId] = [text(about.fields['clubId']), text(about.fields['groupId'])];
  const target = { clubId, groupId, requestId: about.id };
  const who = userId === about.fields['userId'] && playerAmong(draft, about);
  const item = addItem(draft, userId, kind, about.id, { ...target, ...who, ...more });
  const { targetType } = appNotificationKinds[kind];
  const pushed = { ...target, notificationId: item.id, kind, category: 'admin', targetType } as const;
  push(world, draft, userId, pushed, wordsOfTraining(item, about, draft.get(`trainingGroups/${groupId}`)));
}

/** The player whom a request or enrollment is about, if relatives share the account. */
function playerAmong(draft: Draft, { fields }: StoredDocument): Fields | undefined {
  const [userId, clubId, playerId] = [text(fields['userId']), text(fields['clubId']), text(fields['playerId'])];
  const cards = playerId ? draft.find('clubPlayers', { userId, clubId }).filter((card) => !isMerged(card)) : [];
  return cards.length > 1 ? { playerId, playerName: text(fields['displayName']) } : undefined;
}

/** Removes the admins' inbox items about a request that was withdrawn or answered. */
function forgetTrainingRequest(draft: Draft, { id: requestId, fields }: StoredDocument): void {
  const kind = requestTexts.pending[0];
  for (const userId of clubAdmins(draft, text(fields['clubId']))) {
    for (const { path } of draft.find(itemsOf(userId), { kind, requestId })) draft.remove(path);
  }
}

/**
 * Adds an item to the user's inbox. Its id ends with a random part, because the same event can happen twice: a player
 * can join, leave and join again.
 */
function addItem(draft: Draft, userId: string, kind: string, aboutId: string, fields: Fields): InboxItem {
  const id = `${kind}-${aboutId}-${draft.newId()}`;
  const item = { id, kind, userId, ...fields, createdAt: draft.now.toISOString() };
  draft.set(`${itemsOf(userId)}/${id}`, item);
  return { id, fields: item };
}
