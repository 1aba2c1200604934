import { normalizeAppLanguage } from '../../src/app/core/language/app-language';
import { notificationTexts } from '../../src/app/domain/notifications/notification.texts';
import type { Caller } from '../accounts/account-world';
import type { DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { maps, text, texts, type Fields, type FieldValue } from '../documents/values';
import { refuse } from '../errors';
import { cancelledAt, readsAnnouncement, withParticipants } from '../records/friendly-matches';
import { leagueClubId } from '../rules/roles';
import type { Call, Callable } from './call';
import { postSystemMessage } from './channel-messages';
import { createdId } from './created-ids';
import {
  invalid,
  isWithinFiveYears,
  isStoredIn,
  requireId,
  requireIds,
  requireOneOf,
  requireText,
  textOf,
  type Payload,
} from './payload';
import { personOf } from './people';
import { refused, requireCaller, requireLeagueAdmin, requireOpenClub } from './permissions';

const levels = ['m1', 'm2', 'm3', 'm4', 'm5', 'm6'];

interface MatchInput {
  readonly leagueId: string;
  readonly channelIds: readonly string[];
  readonly type?: 'friendly' | 'event';
  readonly startsAt: string;
  /** The local start time that players see, such as "2026-08-03T19:00". */
  readonly localStart?: string;
  readonly capacity: 4 | 8 | 12;
  readonly level: 'm1' | 'm2' | 'm3' | 'm4' | 'm5' | 'm6';
  /** Only events have a description and a picture. */
  readonly description?: string;
  readonly imageUrl?: string;
  readonly imageStoragePath?: string;
  readonly requestId?: string;
}

export const friendlyMatches = {
  createFriendlyMatch(call: Call<MatchInput>) {
    const caller = requireCaller(call);
    const { data } = call;
    const leagueId = requireId(data, 'leagueId');
    const channelIds = requireIds(data, 'channelIds', 5);
    const type = requireOneOf(['friendly', 'event'], data['type'] ?? 'friendly', 'gameFormat');
    const startsAt = futureTime(data);
    const plan = {
      startsAt,
      ...writtenTime(data, startsAt),
      capacity: requireOneOf([4, 8, 12], data['capacity'], 'gamePlayers'),
      level: requireOneOf(levels, data['level'], 'gameLevel'),
      type,
      ...(type === 'event' && detailsOf(data, leagueId, caller)),
    };

    return call.world.serve((draft) => {
      requireOpenClub(draft, leagueClubId(draft, leagueId), caller);
      if (type === 'event') requireLeagueAdmin(call, draft, leagueId);
      const id = createdId(call, draft);
      const published = draft.get(`friendlyMatches/${id}`)?.fields['publications'];
      if (published) return announcementOf(published);
      const creator = personOf(draft, caller);
      // The message is in the creator's language.
      const language = text(draft.get(`users/${caller.uid}`)?.fields['language']);
      const words = notificationTexts[normalizeAppLanguage(language)];
      const publications = channelIds.map((channelId) => {
        const channel = requireChannel(draft, channelId, leagueId, caller.uid);
        const messageId = postSystemMessage(draft, channel, {
          leagueId,
          senderUserId: caller.uid,
          systemKind: 'open_match_created',
          text: `${words.created(creator.displayName, type === 'event' ? words.event : words.friendlyMatch)}.`,
          friendlyMatchId: id,
        });
        return { channelId, channelTitle: text(channel.fields['title']), messageId };
      });
      const now = draft.now.toISOString();
      draft.set(`friendlyMatches/${id}`, {
        id,
        leagueId,
        creatorUserId: caller.uid,
        creatorName: creator.displayName,
        ...plan,
        status: 'open',
        participants: [{ ...creator, joinedAt: now }],
        participantUserIds: [caller.uid],
        publications,
        createdAt: now,
        updatedAt: now,
      });
      return announcementOf(publications);
    });
  },

  toggleFriendlyMatchParticipation(call: Call<{ friendlyMatchId: string; joins?: boolean }>) {
    const caller = requireCaller(call);
    call.world.serve((draft) => {
      const { path, fields } = requireMatch(call, draft);
      requireOpenClub(draft, leagueClubId(draft, text(fields['leagueId'])), caller);
      const players = maps(fields['participants']);
      const others = players.filter(({ userId }) => userId !== caller.uid);
      const joins = others.length === players.length;
      // The call is a retry, or another device has already made the same change.
      const isDone = typeof call.data['joins'] === 'boolean' && call.data['joins'] !== joins;
      // Players can leave even if they can't read the announcement any more.
      if (joins && !isDone && !readsAnnouncement(draft, fields, caller.uid)) throw refused();
      if (fields['status'] === 'cancelled') throw refuse('failed-precondition', 'gameCancelled');
      if (isDone) return;
      requireComing(draft, fields);
      const now = draft.now.toISOString();
      if (joins && players.length >= Number(fields['capacity'])) throw refuse('failed-precondition', 'gameFull');
      const participants = joins ? [...others, { ...personOf(draft, caller), joinedAt: now }] : others;
      draft.set(path, withParticipants(fields, participants, now));
    });
  },

  cancelFriendlyMatch(call: Call<{ friendlyMatchId: string }>) {
    const caller = requireCaller(call);
    call.world.serve((draft) => {
      const { path, fields } = requireMatch(call, draft);
      requireOpenClub(draft, leagueClubId(draft, text(fields['leagueId'])), caller);
      if (fields['creatorUserId'] !== caller.uid) throw refused('gameOfAnother');
      if (fields['status'] === 'cancelled') return;
      requireComing(draft, fields);
      draft.update(path, cancelledAt(draft.now.toISOString()));
    });
  },
} satisfies Readonly<Record<string, Callable>>;

function announcementOf(publications: FieldValue) {
  const [first] = maps(publications);
  return { channelId: text(first?.['channelId']), messageId: text(first?.['messageId']) };
}

function futureTime(data: Payload): string {
  const time = Date.parse(textOf(data, 'startsAt'));
  if (!(time > Date.now() && isWithinFiveYears(time))) throw invalid('gameTime');
  return new Date(time).toISOString();
}

/**
 * Returns the local start time that players see, if the app has sent one. It must be at most 14 hours away from the
 * time in UTC, as all time zones are.
 */
function writtenTime(data: Payload, startsAt: string): Fields {
  const localStart = textOf(data, 'localStart');
  if (!localStart) return {};
  const difference = Math.abs(Date.parse(`${localStart}:00.000Z`) - Date.parse(startsAt));
  const isReal = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}$/.test(localStart) && difference <= 14 * 3_600_000;
  if (!isReal) throw invalid('gameTime');
  return { localStart };
}

/** Returns an event's description and picture. The picture must have been uploaded for this league. */
function detailsOf(data: Payload, leagueId: string, caller: Caller) {
  const description = textOf(data, 'description');
  if (description.length > 500) throw invalid('gameDescription');
  const imageStoragePath = textOf(data, 'imageStoragePath');
  if (!imageStoragePath) return { ...(description && { description }) };
  const imageUrl = requireText(data, 'imageUrl', 'picture', { longest: 2000 });
  if (!isStoredIn(`friendly-match-events/${leagueId}`, imageStoragePath, imageUrl, caller)) throw invalid('picture');
  return { ...(description && { description }), imageUrl, imageStoragePath };
}

function requireChannel(reader: DocumentReader, channelId: string, leagueId: string, uid: string): StoredDocument {
  const channel = reader.get(`chats/${channelId}`);
  const row = reader.get(`chatChannelMemberships/${channelId}__${uid}`)?.fields;
  if (!channel || row?.['canWrite'] !== true) throw refused('mayNotPublish');
  const { leagueId: owner, sharedLeagueIds, friendlyMatchesEnabled } = channel.fields;
  if (friendlyMatchesEnabled !== true || ![owner, ...texts(sharedLeagueIds)].includes(leagueId)) {
    throw refuse('failed-precondition', 'channelTakesNoGames');
  }
  return channel;
}

function requireMatch({ data }: Call, reader: DocumentReader): StoredDocument {
  const match = reader.get(`friendlyMatches/${requireId(data, 'friendlyMatchId')}`);
  if (!match) throw refuse('not-found', 'gameGone');
  return match;
}

function requireComing({ now }: Draft, match: Fields): void {
  if (text(match['startsAt']) <= now.toISOString()) throw refuse('failed-precondition', 'gameStarted');
}
