import { FieldValue as HostedValue } from 'firebase-admin/firestore';

import { inParts } from '../../src/app/core/tools/lists';
import { removedBySenderText } from '../../src/app/domain/chat/messages/removed-message.rules';
import type { Draft } from '../documents/documents';
import { Beginning, Having, joined } from '../documents/search';
import { isFields, maps, storedRecord, text, texts, Timestamp, withoutFields, type Fields } from '../documents/values';
import { unlinkCard } from '../functions/clubs/club-cards';
import { release } from '../functions/training/training-enrollments';
import { thumbnailSuffix } from '../files/unused-files';
import { removeFromQuotes } from '../records/messages';
import { exitReasons } from '../records/open-places';
import { removeLater } from '../removals/removals';
import {
  cardsOf,
  deletedPeople,
  forgetModeration,
  formerPlayer,
  removeNotices,
  removeReactions,
  removeRequests,
  renamed,
  tracesOf,
} from './person-traces';
import type { Project } from './project';

interface Person {
  readonly uid: string;
  /** Empty if the account is already deleted. */
  readonly email: string;
}

/** Deletes people again after a backup was restored. */
export async function deleteAgain(project: Project): Promise<number> {
  const { docs } = await project.database.collection(deletedPeople).select().get();
  for (const { id } of docs) await deletePerson(project, { uid: id, email: '' });
  return docs.length;
}

/**
 * Deletes what is stored about a person. Results stay, under another name, and so do the texts in which others name the
 * person.
 */
export async function deletePerson(project: Project, person: Person): Promise<void> {
  const { change, serve, database } = project;
  const { uid } = person;
  const traces = await serve((_, draft) => tracesOf(draft, uid));
  await change((_, draft) => renameCards(draft, person));
  await change((_, draft) => removeAccount(draft, person));
  await removeRequests(project, uid);
  await removeNotices(project, uid, traces);
  // Apart, because the server writes this row again when it hears that the profile is gone.
  await serve((_, draft) => draft.remove(`rights/${uid}`));

  const { docs } = await database.collection('messages').where('senderUserId', '==', uid).select().get();
  for (const some of inParts(docs, 200)) {
    await serve((_, draft) => {
      const files = some.flatMap(({ ref }) => {
        const message = draft.get(ref.path)?.fields;
        return message ? emptyMessage(draft, ref.path, message, uid) : [];
      });
      forgetModeration(draft, new Set(some.map(({ id }) => id)));
      // In the same commit, because the message no longer names its file.
      if (files.length > 0) {
        removeLater(draft, draft.newId(), { documents: [], folders: files.map((folder) => ({ folder })) });
      }
    });
  }
  await removeReactions(project, uid);
  await database.doc(`${deletedPeople}/${uid}`).update({ traces: HostedValue.delete() });
}

/** Removes the person's roles in clubs and leagues, unlinks the cards, and removes all but the results from them. */
function renameCards(draft: Draft, { uid, email }: Person): void {
  for (const { id } of draft.list(`userClubAccess/${uid}/clubs`)) draft.remove(`clubAccounts/${id}/members/${uid}`);
  for (const { path, fields } of draft.find('leagueMembers', { userId: uid })) {
    draft.remove(path);
    draft.remove(`leagueMemberAccess/${text(fields['leagueId'])}/members/${uid}`);
  }
  const cards = cardsOf(draft, uid);
  const cardIds = [...texts(draft.get(`${deletedPeople}/${uid}`)?.fields['cards']), ...cards.map(({ id }) => id)];
  draft.merge(`${deletedPeople}/${uid}`, { cards: [...new Set(cardIds)], deletedAt: draft.now.toISOString() });
  for (const card of cards) {
    const isForgotten = Boolean(card.fields['forgottenAt']);
    const name = isForgotten ? text(card.fields['displayName']) : `${formerPlayer} ${draft.newId().slice(0, 4)}`;
    for (const { path, fields } of draft.find('matches', { playerIds: new Having([card.id]) })) {
      draft.set(path, renamed(fields, [card.id, uid], name) as Fields);
    }
    for (const leagueId of texts(card.fields['activeLeagueIds'])) {
      const transition = draft.get(`seasonTransitions/${leagueId}`);
      if (transition) draft.set(transition.path, renamed(transition.fields, [card.id, uid], name) as Fields);
    }
    unlinkCard(draft, card, { uid, email });
    const { id, clubId, clubName, activeLeagueIds, createdAt } = card.fields;
    const forgottenAt = draft.now.toISOString();
    const kept = { id, clubId, clubName, activeLeagueIds, createdAt, forgottenAt, updatedAt: forgottenAt };
    draft.set(card.path, storedRecord({ ...kept, displayName: name, legacyUserIds: [], accountStatus: 'local' }));
    for (const { id: placeId, path, fields } of draft.find('divisionMembers', { clubPlayerId: card.id })) {
      draft.remove(`${exitReasons}/${placeId}`);
      draft.set(path, withoutFields(fields, 'formerNames', 'nickname', 'avatarUrl', 'email', 'normalizedEmail'));
    }
    for (const { path } of draft.find('clubInvites', { playerId: card.id })) draft.remove(path);
  }
}

function removeAccount(draft: Draft, { uid, email }: Person): void {
  for (const group of draft.find('trainingGroups', { participantUserIds: new Having([uid]) }))
    release(draft, group, uid);
  const friendly = joined(
    draft.find('friendlyMatches', { participantUserIds: new Having([uid]) }),
    draft.find('friendlyMatches', { creatorUserId: uid }),
  );
  for (const { path, fields } of friendly) {
    const participants = maps(fields['participants']).map((player) =>
      player['userId'] === uid ? { ...withoutFields(player, 'avatarUrl'), displayName: formerPlayer } : player,
    );
    draft.set(path, { ...(renamed(fields, [uid], formerPlayer) as Fields), participants });
  }
  const named = joined(
    draft.find('chats', { lastMessageSenderId: uid }),
    draft.find('chats', { participantUserIds: new Having([uid]) }),
  );
  const names = texts(draft.get(`rights/${uid}`)?.fields['names']);
  for (const { path, fields } of named) {
    const participantNames = texts(fields['participantNames']).map((name) =>
      names.includes(name) ? formerPlayer : name,
    );
    const isLast = fields['lastMessageSenderId'] === uid;
    draft.update(path, {
      ...(participantNames.length > 0 && { participantNames }),
      ...(isLast && { lastMessageSenderName: formerPlayer }),
      ...(isLast && !fields['lastMessageSystemKind'] && { lastMessageText: removedBySenderText }),
    });
  }
  const inner = ['pushTokens', 'chatChannelPreferences'].map((name) => `users/${uid}/${name}`);
  for (const collection of [...inner, `userClubAccess/${uid}/clubs`, `userNotifications/${uid}/items`]) {
    for (const { path } of draft.list(collection)) draft.remove(path);
  }
  draft.remove(`users/${uid}`);
  const devices = draft.find('pushDevices', { registeredAs: new Beginning(`users/${uid}/`) });
  for (const { path } of devices) draft.remove(path);
  const of = (collection: string, field: string, value: string) => ({ collection, field, values: [value] });
  removeLater(draft, `person ${uid}`, {
    documents: [
      ...byUser.map((collection) => of(collection, 'userId', uid)),
      of('chatMessageReports', 'reportedByUserId', uid),
      ...['clubInvites', 'clubInviteCodes', 'playerInvites'].map((name) => of(name, 'normalizedEmail', email)),
      of('mails', 'to', email),
    ].filter(({ values }) => values[0] !== ''),
    folders: [{ folder: `profile-avatars/${uid}` }],
  });
}

const byUser = [
  'appNotificationStates',
  'chatChannelMemberships',
  'chatReadStates',
  'clubJoinRequests',
  'playerAvailabilities',
  'trainingEnrollments',
] as const;

/** Removes what the person has written, as if they had deleted the message. Returns its files. */
function emptyMessage(draft: Draft, path: string, message: Fields, uid: string): string[] {
  const { attachment } = message;
  const fields = {
    ...(renamed(message, [uid], formerPlayer) as Fields),
    ...(text(message['toldByName']) && { toldByName: formerPlayer }),
    updatedAt: Timestamp.at(draft.now),
  };
  // The messages of the system tell the club's story. Their sender is the person whose app wrote them.
  if (message['kind'] === 'system') {
    draft.set(path, fields);
    return [];
  }
  draft.set(path, {
    ...withoutFields(fields, 'attachment', 'replyTo', 'mentions', 'mentionAll', 'mentionRecipientKeys'),
    senderName: formerPlayer,
    text: removedBySenderText,
    deletedAt: draft.now.toISOString(),
    deletedByUserId: uid,
    deletedByName: formerPlayer,
  });
  removeFromQuotes(draft, draft.get(path)!);
  const storagePath = isFields(attachment) ? text(attachment['storagePath']) : '';
  // The sender's app has written this path, which could name any folder.
  const [top, , channelId, file, ...inner] = storagePath.split('/');
  const isOwn = top === 'chat-attachments' && channelId === message['channelId'] && file && inner.length === 0;
  return isOwn ? [storagePath, storagePath + thumbnailSuffix] : [];
}
