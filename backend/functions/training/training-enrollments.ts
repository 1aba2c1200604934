import { cardOfClassPlayer } from '../../../src/app/core/data/training/class-player.rules';
import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { text, texts, type Fields } from '../../documents/values';
import { refuse } from '../../errors';
import { isMerged } from '../../records/account-holders';
import { personOf } from '../people';
import { storedSlots } from './training-times';

/** A person who takes part in classes. Relatives can share an account, but have their own cards. */
export interface Trainee {
  readonly userId: string;
  /** The id of the card, or "" without one. */
  readonly playerId: string;
  readonly displayName: string;
  /** Whether a player of a class, a join request or an enrollment is this person. */
  readonly is: (row: Fields) => boolean;
}

/** Without `playerId`, as earlier releases call, this is the holder of the account or the only player who uses it. */
export function traineeOf(reader: DocumentReader, clubId: string, userId: string, playerId = ''): Trainee {
  const found = reader.find('clubPlayers', { userId, clubId }).filter((card) => !isMerged(card));
  const cards = found.map(({ id, fields }) => ({ id, displayName: text(fields['displayName']).trim() }));
  if (playerId && !cards.some(({ id }) => id === playerId)) throw refuse('failed-precondition', 'playerOfAnotherClub');
  const { displayName: accountName } = personOf(reader, { uid: userId });
  const cardOf = (row: Fields) =>
    cardOfClassPlayer({ playerId: text(row['playerId']), displayName: text(row['displayName']) || accountName }, cards);
  const card = cardOf({ playerId });
  return {
    userId,
    playerId: card?.id ?? '',
    displayName: card?.displayName || accountName,
    is: (row) => row['userId'] === userId && cardOf(row)?.id === card?.id,
  };
}

/** The path of this person's document in a collection that has one for each player and class. */
export function pathFor(reader: DocumentReader, collection: string, groupId: string, trainee: Trainee): string {
  const { userId, playerId } = trainee;
  const paths = [userId, playerId].filter(Boolean).map((id) => `${collection}/${groupId}__${id}`);
  const stored = paths.map((path) => reader.get(path)?.fields);
  const own = stored.findIndex((fields) => fields && trainee.is(fields));
  return paths[own] ?? paths[stored.indexOf(undefined)] ?? paths.at(-1)!;
}

/** The players of a class. Earlier releases may have stored only their accounts. */
export function playersIn({ participants, participantUserIds }: Fields): Fields[] {
  const named: readonly Fields[] = storedSlots(participants);
  const nameless = texts(participantUserIds).filter((id) => !named.some(({ userId }) => userId === id));
  return [...named, ...nameless.map((userId) => ({ userId }))];
}

/** Adds a player to a class. If this player gets the last free spot, the class is marked as full. */
export function enrol(draft: Draft, { path, id, fields }: StoredDocument, trainee: Trainee): void {
  const players = playersIn(fields);
  if (players.some(trainee.is)) return;
  const capacity = Number(fields['capacity']);
  if (players.length >= capacity) throw refuse('failed-precondition', 'classFull');

  const now = draft.now.toISOString();
  const { userId, playerId, displayName } = trainee;
  const who = { userId, ...(playerId && { playerId }) };
  const isFull = players.length + 1 === capacity;
  const clubId = text(fields['clubId']);
  // An account without a name would no longer count beside a relative who uses it.
  const named = players.map((player) =>
    text(player['displayName'])
      ? player
      : { ...player, displayName: traineeOf(draft, clubId, text(player['userId'])).displayName },
  );
  draft.update(path, {
    participantUserIds: [...new Set([...texts(fields['participantUserIds']), userId])],
    participants: [...named, { ...who, displayName }],
    acceptedCount: players.length + 1,
    ...(isFull && fields['status'] === 'open' && { status: 'full' }),
    updatedAt: now,
  });
  const place = pathFor(draft, 'trainingEnrollments', id, trainee);
  draft.set(place, {
    id: place.slice(place.indexOf('/') + 1),
    clubId,
    coachId: text(fields['coachId']),
    groupId: id,
    ...who,
    displayName,
    status: 'active',
    joinedAt: now,
    updatedAt: now,
  });
}

/** Removes players from a class. Their cancelled enrollments notify them. */
export function release(
  draft: Draft,
  { path, id, fields }: StoredDocument,
  userId: string,
  leaves: (row: Fields) => boolean = () => true,
): void {
  const players = playersIn(fields);
  const isLeaving = (row: Fields) => row['userId'] === userId && leaves(row);
  const left = players.filter((player) => !isLeaving(player));
  if (left.length === players.length) return;
  const updatedAt = draft.now.toISOString();
  draft.update(path, {
    participantUserIds: texts(fields['participantUserIds']).filter((one) =>
      left.some((player) => player['userId'] === one),
    ),
    participants: storedSlots(fields['participants']).filter((player) => !isLeaving(player)),
    acceptedCount: left.length,
    ...(fields['status'] === 'full' && { status: 'open' }),
    updatedAt,
  });
  for (const place of draft.find('trainingEnrollments', { groupId: id, userId })) {
    if (place.fields['status'] !== 'cancelled' && leaves(place.fields)) {
      draft.update(place.path, { status: 'cancelled', updatedAt });
    }
  }
}
