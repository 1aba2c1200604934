import { inParts } from '../../src/app/core/tools/lists';
import { removedBySenderText } from '../../src/app/domain/chat/messages/removed-message.rules';
import type { Draft, StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import {
  isFields,
  isSame,
  maps,
  text,
  texts,
  Timestamp,
  withField,
  withoutFields,
  type Fields,
  type FieldValue,
} from '../documents/values';
import { peopleNear } from '../records/rights';
import { holderFields } from '../rules/roles';
import { UserError, type Project } from './project';

/** Who was deleted, with the ids of their cards: a restored backup brings their data back. */
export const deletedPeople = 'deletedPeople';

/** The name that replaces the person's own on results, which belong to the club. */
export const formerPlayer = 'Ex-jogador';

/** Changes the names beside these ids, such as `player1Name` beside `player1Id`. */
export function renamed(value: FieldValue, ids: readonly string[], name: string): FieldValue {
  if (Array.isArray(value)) return value.map((one: FieldValue) => renamed(one, ids, name));
  if (!isFields(value) || value instanceof Timestamp) return value;
  const named = Object.entries(value).flatMap(([field, id]) => {
    if (!field.endsWith('Id') || !ids.includes(text(id))) return [];
    return [field.replace(/Id$/, 'Name'), field.replace(/(Player|User)?Id$/, 'Name')];
  });
  return Object.fromEntries(
    Object.entries(value).map(([field, inner]) => [field, named.includes(field) ? name : renamed(inner, ids, name)]),
  );
}

/** Where others have stored the person's name. */
interface Traces {
  readonly names: readonly string[];
  readonly clubIds: readonly string[];
}

/** Stores the names until the end, because an interrupted command begins again after the profile is gone. */
export function tracesOf(draft: Draft, uid: string): Traces {
  const owned = draft.find('clubAccounts', { ownerUserId: uid }).map(({ id }) => id);
  if (owned.length > 0) {
    throw new UserError(`This person owns ${owned.join(', ')}. First give it to another account, or delete it.`);
  }
  const path = `${deletedPeople}/${uid}`;
  const { traces: earlier, ...deleted } = draft.get(path)?.fields ?? {};
  const { names, clubIds } = isFields(earlier) ? earlier : {};
  const rights = draft.get(`rights/${uid}`)?.fields;
  const cards = cardsOf(draft, uid);
  const traces = {
    names: [
      ...texts(names),
      text(draft.get(`users/${uid}`)?.fields['name']),
      ...cards.map(({ fields }) => text(fields['displayName'])),
    ],
    clubIds: [
      ...texts(clubIds),
      ...texts(rights?.['nearClubIds']),
      ...cards.map(({ fields }) => text(fields['clubId'])),
    ],
  };
  const isOld = (name: string) => name !== '' && !name.startsWith(formerPlayer);
  const all = { names: [...new Set(traces.names.filter(isOld))], clubIds: [...new Set(traces.clubIds)] };
  draft.set(path, { cards: [], deletedAt: draft.now.toISOString(), ...deleted, traces: all });
  return all;
}

/** The person's cards, also those that an earlier run has unlinked. */
export const cardsOf = (draft: Draft, uid: string): StoredDocument[] =>
  joined(
    ...holderFields.map((name) => draft.find('clubPlayers', { [name]: uid })),
    texts(draft.get(`${deletedPeople}/${uid}`)?.fields['cards']).flatMap((id) => draft.get(`clubPlayers/${id}`) ?? []),
  );

/** Removes the person's requests for classes, also in clubs that the person has left. */
export async function removeRequests({ database, serve }: Project, uid: string): Promise<void> {
  const { docs } = await database.collection('clubAccounts').select().get();
  for (const { id } of docs) {
    await serve((_, draft) => {
      for (const { path } of draft.find(`clubAccounts/${id}/trainingJoinRequests`, { userId: uid })) draft.remove(path);
    });
  }
}

/** Removes notifications that name the person from the inboxes of others. */
export async function removeNotices({ serve }: Project, uid: string, { names, clubIds }: Traces): Promise<void> {
  const people = await serve((_, draft) => peopleNear(draft, { clubIds, leagueIds: [] }));
  for (const some of inParts(people, 20)) {
    await serve((_, draft) => {
      for (const { path, fields } of some.flatMap((id) => draft.list(`userNotifications/${id}/items`))) {
        const anonymous = renamed(fields, [uid], formerPlayer) as Fields;
        const said = Object.values(anonymous).map((value) => text(value));
        const isNaming = said.some((one) => one.endsWith(`__${uid}`) || names.some((name) => one.includes(name)));
        if (isNaming) draft.remove(path);
        else if (!isSame(anonymous, fields)) draft.set(path, anonymous);
      }
    });
  }
}

/** Removes the person's words from reports and from the log of removed messages. */
export function forgetModeration(draft: Draft, messageId: ReadonlySet<string>): void {
  const found = ['chatMessageReports', 'chatModerationLogs'].flatMap((name) => draft.find(name, { messageId }));
  for (const { path, fields } of found) {
    const gone = { messageTextPreview: removedBySenderText, messageSenderName: formerPlayer };
    draft.set(path, { ...withoutFields(fields, 'attachmentName', 'attachmentStoragePath'), ...gone });
  }
}

/** Removes the person's reactions to messages of others. */
export async function removeReactions({ database, serve }: Project, uid: string): Promise<void> {
  const { docs } = await database
    .collection('messages')
    .where(`reactionsByUser.${uid}.userId`, '==', uid)
    .select()
    .get();
  for (const some of inParts(docs, 200)) {
    await serve((_, draft) => some.forEach(({ ref }) => removeReaction(draft, ref.path, uid)));
  }
}

function removeReaction(draft: Draft, path: string, uid: string): void {
  const message = draft.get(path)?.fields;
  if (!message) return;
  const others = maps(message['reactions']).filter(({ userId }) => userId !== uid);
  draft.set(path, {
    ...withField(message, ['reactionsByUser', uid], undefined),
    ...(message['reactions'] !== undefined && { reactions: others }),
    updatedAt: Timestamp.at(draft.now),
  });
}
