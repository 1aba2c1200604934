import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { isFields, text, type Fields } from '../documents/values';
import { isOfClub, leagueClubId, leaguesOfChannel } from '../rules/roles';
import { kindOf, touches } from './changes';

/** Frees the places of people who have lost access to the club, and cancels matches whose channels are deleted. */
export function keepFriendlyMatches(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const change of changes) {
    const { path, before, after } = change;
    if (kindOf(path) === 'userClubAccess/clubs' && touches(change, 'status')) {
      const [, userId = '', , clubId = ''] = path.split('/');
      if (!isOfClub(draft, clubId, userId)) removePlayer(draft, clubId, userId);
    } else if (kindOf(path) === 'chats' && before && !after) {
      removeAnnouncements(draft, before);
    }
  }
}

/** The fields of a match that depend on its participants. */
export function withParticipants(match: Fields, participants: readonly Fields[], now: string): Fields {
  const { closedAt: _, ...fields } = match;
  return {
    ...fields,
    participants,
    participantUserIds: participants.map(({ userId }) => text(userId)),
    ...(participants.length < Number(match['capacity']) ? { status: 'open' } : { status: 'closed', closedAt: now }),
    updatedAt: now,
  };
}

export const listIn = (fields: Fields, name: string): Fields[] => {
  const value = fields[name];
  return Array.isArray(value) ? value.filter(isFields) : [];
};

export const cancelledAt = (now: string): Fields => ({ status: 'cancelled', cancelledAt: now, updatedAt: now });

const isComing =
  (draft: Draft) =>
  ({ fields }: StoredDocument): boolean =>
    fields['status'] !== 'cancelled' && text(fields['startsAt']) > draft.now.toISOString();

function removePlayer(draft: Draft, clubId: string, userId: string): void {
  const now = draft.now.toISOString();
  const own = joined(
    draft.find('friendlyMatches', { participantUserIds: new Having([userId]) }),
    draft.find('friendlyMatches', { creatorUserId: userId }),
  );
  for (const { path, fields } of own.filter(isComing(draft))) {
    if (leagueClubId(draft, text(fields['leagueId'])) !== clubId) continue;
    const others = listIn(fields, 'participants').filter((player) => player['userId'] !== userId);
    const match = withParticipants(fields, others, now);
    if (fields['creatorUserId'] !== userId) {
      draft.set(path, match);
      continue;
    }
    // Only the creator can cancel a match. The club's owner takes over events, and the next player other matches.
    const ownerUserId = text(draft.get(`clubAccounts/${clubId}`)?.fields['ownerUserId']);
    const owner = { userId: ownerUserId, displayName: draft.get(`users/${ownerUserId}`)?.fields['name'] };
    const next = fields['type'] === 'event' ? owner : others[0];
    const creator = { creatorUserId: text(next?.['userId']), creatorName: text(next?.['displayName']) };
    draft.set(path, { ...match, ...(next ? creator : cancelledAt(now)) });
  }
}

function removeAnnouncements(draft: Draft, channel: StoredDocument): void {
  // The creator doesn't know either, so all players are notified.
  const cancelled = { ...cancelledAt(draft.now.toISOString()), cancelledByServer: true };
  const found = draft.find('friendlyMatches', { leagueId: new Set(leaguesOfChannel(channel.fields)) });
  for (const { path, fields } of found.filter(isComing(draft))) {
    const all = listIn(fields, 'publications');
    const others = all.filter(({ channelId }) => channelId !== channel.id);
    if (others.length === all.length) continue;
    draft.update(path, others.length > 0 ? { publications: others } : cancelled);
  }
}
