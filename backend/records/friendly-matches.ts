import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { isSame, maps, text, withField, type Fields } from '../documents/values';
import { isDisabled, leagueClubId, readsChannel } from '../rules/roles';
import { changesOf } from './changes';

/** Frees the spots of people who have left the league or are disabled, and cancels matches without a channel. */
export function keepFriendlyMatches(draft: Draft, changes: readonly DocumentChange[]): void {
  const removedFrom = (collection: string) =>
    changesOf(changes, collection).flatMap(({ before, after }) => (before && !after ? before : []));
  const channelIds = new Set(removedFrom('chats').map(({ id }) => id));
  const rows = removedFrom('chatChannelMemberships').filter(({ fields: { channelId, userId } }) => {
    // Admins lose their row in an archived channel, but can still read it.
    return !channelIds.has(text(channelId)) && !readsChannel(draft, text(channelId), text(userId));
  });
  // While the rights are pending, admins seem to have none.
  if (!draft.isSettled) return;
  const people = new Set(rows.map(({ fields }) => text(fields['userId'])));
  const found = joined(
    // The messages of a deleted channel stay stored.
    matchesAnnouncedIn(draft, channelIds),
    draft.find('friendlyMatches', { participantUserIds: new Having(people) }),
    draft.find('friendlyMatches', { creatorUserId: people }),
  );
  for (const match of found.filter(isComing(draft))) {
    removeAnnouncements(draft, match, channelIds);
    removePlayers(draft, match.path);
  }
}

/** Copies new names and profile pictures to coming matches. The server deletes replaced pictures. */
export function keepPlayerProfiles(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { id, path } of changesOf(changes, 'users', 'name', 'avatarUrl').flatMap(({ after }) => after ?? [])) {
    const profile = draft.get(path)?.fields;
    const name = text(profile?.['name']).trim();
    const avatarUrl = text(profile?.['avatarUrl']) || undefined;
    const found = joined(
      draft.find('friendlyMatches', { participantUserIds: new Having([id]) }),
      draft.find('friendlyMatches', { creatorUserId: id }),
    );
    for (const { path: matchPath, fields } of found.filter(isComing(draft))) {
      const participants = maps(fields['participants']).map((player) =>
        player['userId'] === id
          ? withField({ ...player, ...(name && { displayName: name }) }, ['avatarUrl'], avatarUrl)
          : player,
      );
      const changed = { participants, ...(name && fields['creatorUserId'] === id && { creatorName: name }) };
      if (!isSame({ ...fields, ...changed }, fields)) draft.update(matchPath, changed);
    }
  }
}

/**
 * A league is being deleted. Its friendly matches that a shared channel announces move to another league of the channel,
 * and the others are cancelled. Returns the moved matches.
 */
export function moveFriendlyMatches(draft: Draft, leagueId: string): StoredDocument[] {
  return draft.find('friendlyMatches', { leagueId }).filter((match) => {
    const channels = maps(match.fields['publications']).map(({ channelId }) => draft.get(`chats/${text(channelId)}`));
    const next = channels.map((channel) => text(channel?.fields['leagueId'])).find((id) => id && id !== leagueId);
    if (next) draft.update(match.path, { leagueId: next });
    else if (isComing(draft)(match)) draft.update(match.path, cancelledByServer(draft));
    return next !== undefined;
  });
}

/**
 * The match with these participants. Only the creator can cancel a match, so the next player takes over a friendly match
 * when its creator leaves. Admins organise events, and needn't take part.
 */
export function withParticipants(match: Fields, participants: readonly Fields[], now: string): Fields {
  const { closedAt: _, removedUserIds: __, ...fields } = match;
  const playerIds = participants.map(({ userId }) => text(userId));
  const isOrganised = match['type'] === 'event' || playerIds.includes(text(match['creatorUserId']));
  return {
    ...fields,
    ...(!isOrganised && createdBy(participants[0])),
    participants,
    participantUserIds: playerIds,
    ...(participants.length < Number(match['capacity']) ? { status: 'open' } : { status: 'closed', closedAt: now }),
    updatedAt: now,
  };
}

const createdBy = (person: Fields | undefined): Fields =>
  person ? { creatorUserId: text(person['userId']), creatorName: text(person['displayName']) } : {};

export const cancelledAt = (now: string): Fields => ({ status: 'cancelled', cancelledAt: now, updatedAt: now });

/** The creator doesn't know about it, so all players are notified. */
const cancelledByServer = ({ now }: Draft): Fields => ({ ...cancelledAt(now.toISOString()), cancelledByServer: true });

const isComing =
  (draft: Draft) =>
  ({ fields }: StoredDocument): boolean =>
    fields['status'] !== 'cancelled' && text(fields['startsAt']) > draft.now.toISOString();

export const readsAnnouncement = (reader: DocumentReader, match: Fields, userId: string): boolean =>
  maps(match['publications']).some(({ channelId }) => readsChannel(reader, text(channelId), userId));

function matchesAnnouncedIn(draft: Draft, channelIds: ReadonlySet<string>): StoredDocument[] {
  const messages = draft.find('messages', { channelId: channelIds, systemKind: 'open_match_created' });
  const ids = messages.map(({ fields }) => text(fields['friendlyMatchId'])).filter(Boolean);
  return ids.flatMap((id) => draft.get(`friendlyMatches/${id}`) ?? []);
}

function removeAnnouncements(draft: Draft, { path, fields }: StoredDocument, channelIds: ReadonlySet<string>): void {
  const all = maps(fields['publications']);
  const others = all.filter(({ channelId }) => !channelIds.has(text(channelId)));
  if (others.length === all.length) return;
  draft.update(path, others.length > 0 ? { publications: others } : cancelledByServer(draft));
}

function removePlayers(draft: Draft, path: string): void {
  const match = draft.get(path)?.fields;
  if (!match || match['status'] === 'cancelled') return;
  if (maps(match['publications']).length === 0) return;
  const leagueId = text(match['leagueId']);
  const clubId = leagueClubId(draft, leagueId);
  // One disabled card locks out its account, which may have others in the league.
  const isInLeague = (userId: string) =>
    draft.find('clubPlayerLeagueMemberships', { userId, leagueId, status: 'active' }).length > 0 &&
    !isDisabled(draft, clubId, userId);
  const stays = (userId: string) => readsAnnouncement(draft, match, userId) || isInLeague(userId);
  const players = maps(match['participants']);
  const others = players.filter(({ userId }) => stays(text(userId)));
  const hasCreator = stays(text(match['creatorUserId']));
  if (hasCreator && others.length === players.length) return;
  const now = draft.now.toISOString();
  const removedUserIds = players.filter((player) => !others.includes(player)).map(({ userId }) => text(userId));
  const changed = { ...withParticipants(match, others, now), removedUserIds };
  if (hasCreator) draft.set(path, changed);
  else if (match['type'] === 'event') draft.set(path, { ...changed, ...createdBy(ownerOf(draft, leagueId)) });
  else draft.set(path, { ...changed, ...(others.length === 0 && cancelledByServer(draft)) });
}

function ownerOf(draft: Draft, leagueId: string): Fields {
  const userId = text(draft.get(`clubAccounts/${leagueClubId(draft, leagueId)}`)?.fields['ownerUserId']);
  return { userId, displayName: text(draft.get(`users/${userId}`)?.fields['name']) };
}
