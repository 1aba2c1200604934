import { idOf, type DocumentChange, type Draft } from '../documents/documents';
import { isFields, text, texts } from '../documents/values';
import { keep, kindOf, touches, versionsOf } from './changes';
import { nameAsRead } from './name-as-read';

/**
 * Keeps in `borneNames` who is called how in which clubs, so that nobody takes the name of somebody else there: messages
 * and results are signed with it. Who has no account yet bears the name by the card: older matches know players by name
 * alone. The club itself may have namesakes, whose cards say so.
 */
export function keepBorneNames(draft: Draft, changes: readonly DocumentChange[]): void {
  const borne = new Map<string, Set<string>>();
  const touch = (userId: string, name: string) => {
    const read = nameAsRead(name);
    if (userId && read) borne.set(userId, (borne.get(userId) ?? new Set()).add(read));
  };
  for (const change of changes) {
    const id = idOf(change.path);
    const kind = kindOf(change.path);
    if (kind === 'users' && touches(change, 'name')) {
      for (const { name } of versionsOf(change)) touch(id, text(name));
    } else if (kind === 'clubPlayers' && touches(change, 'displayName', 'userId', 'clubId')) {
      for (const card of versionsOf(change)) touch(text(card['userId']) || id, text(card['displayName']));
    } else if (kind === 'rights' && touches(change, 'nearClubIds')) {
      touch(id, nameOf(draft, id));
      nameAnew(draft, id, change);
      touch(id, nameOf(draft, id));
    }
  }
  for (const [userId, names] of borne) for (const name of names) keepBearer(draft, name, userId);
}

const nameOf = (draft: Draft, userId: string): string => text(draft.get(`users/${userId}`)?.fields['name']);

function keepBearer(draft: Draft, name: string, userId: string): void {
  const { [userId]: _, ...others } = bearersOf(draft, name);
  const clubIds = clubsWhere(draft, userId, name);
  const of = clubIds.length > 0 ? { ...others, [userId]: clubIds } : others;
  const path = `borneNames/${name}`;
  const all = [...new Set(Object.values(of).flatMap(texts))].sort();
  if (all.length > 0) keep(draft, path, { of, clubIds: all });
  else if (draft.get(path)) draft.remove(path);
}

/** By account, or by a card without one, the clubs in which it bears the name. */
function bearersOf(draft: Draft, name: string) {
  const of = draft.get(`borneNames/${name}`)?.fields['of'];
  return isFields(of) ? of : {};
}

function clubsWhere(draft: Draft, userId: string, name: string): string[] {
  const free = draft.get(`clubPlayers/${userId}`)?.fields;
  const cards =
    free && !text(free['userId']) ? [free] : draft.find('clubPlayers', { userId }).map(({ fields }) => fields);
  const isCalledSo = nameAsRead(nameOf(draft, userId)) === name;
  const clubIds = [
    ...(isCalledSo ? texts(draft.get(`rights/${userId}`)?.fields['nearClubIds']) : []),
    ...cards.filter((card) => nameAsRead(text(card['displayName'])) === name).map((card) => text(card['clubId'])),
  ];
  return [...new Set(clubIds)].sort();
}

/** Whoever comes into a club under the name of somebody there is called as on the own card. */
function nameAnew(draft: Draft, userId: string, { before, after }: DocumentChange): void {
  const known = texts(before?.fields['nearClubIds']);
  const entered = texts(after?.fields['nearClubIds']).filter((clubId) => !known.includes(clubId));
  if (entered.length === 0) return;
  const name = nameAsRead(nameOf(draft, userId));
  const { [userId]: _, ...others } = name ? bearersOf(draft, name) : {};
  const taken = new Set(Object.values(others).flatMap(texts));
  for (const clubId of entered.filter((clubId) => taken.has(clubId))) {
    const names = draft.find('clubPlayers', { userId, clubId }).map(({ fields }) => text(fields['displayName']).trim());
    if (!names[0] || names.some((own) => nameAsRead(own) === name)) continue;
    draft.update(`users/${userId}`, { name: names[0] });
    return;
  }
}
