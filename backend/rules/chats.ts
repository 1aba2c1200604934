/*
 * Decides who may read and write channels, messages, reports about messages and moderation logs.
 * Rights come from membership rows looked up per channel and user, with league and support checks
 * beside them. A channel and its messages are checked against each other: the channel rule looks
 * up the message in the draft, and the message rule looks up the channel there. A new message and
 * its count therefore pass only when both are in the same draft, with draft.stored giving the
 * state before it.
 */
import { isFields, text, texts, type Fields, type FieldValue } from '../documents/values';
import { clubOfChannel, leaguesOfChannel } from '../records/channel-people';
import { isInMatch } from './matches';
import { leagueClubId } from './roles';
import { always, changedFields, type Asker, type Rules, type Write } from './rule';

/**
 * These are field names of a membership row. The check demands exactly true, so a missing row or
 * field means no.
 */
type Right = 'canRead' | 'canWrite' | 'canManage';

/** The rows that the server keeps say who may do what in a channel. */
const has = ({ reader, uid }: Asker, right: Right, channelId: FieldValue | undefined): boolean =>
  reader.get(`chatChannelMemberships/${text(channelId)}__${uid}`)?.fields[right] === true;

/** Support reads along, but never writes. */
const supports = ({ reader, hasSupportSession }: Asker, leagueIds: readonly string[]): boolean =>
  leagueIds.some((leagueId) => hasSupportSession(leagueClubId(reader, leagueId)));

/** A channel must not reach into leagues of another club. */
function staysInClub({ reader }: Asker, channel: Fields): boolean {
  // Leagues without a stored document are ignored. If none remain the channel is refused, because
  // every() alone would accept an empty list.
  const leagueIds = leaguesOfChannel(channel).filter((leagueId) => reader.get(`leagues/${leagueId}`));
  const clubId = clubOfChannel(reader, channel);
  return leagueIds.length > 0 && leagueIds.every((leagueId) => leagueClubId(reader, leagueId) === clubId);
}

/** Only a channel that can count its messages may come into being. */
function isNewChannel({ asker, before, after, ids }: Write): boolean {
  if (before || !after || after['chatSchemaVersion'] !== 2 || text(after['counterEpoch']) === '') return false;
  if (typeof after['messageCount'] !== 'number' || !staysInClub(asker, after)) return false;
  const leagueId = text(after['leagueId']);
  // Whoever has a support session for the club does not count as running the league here, so
  // support cannot open channels this way.
  const runsLeague = asker.runsLeague(leagueId) && !supports(asker, [leagueId]);
  return runsLeague || isOwnMatchChannel(asker, ids[0]!, after);
}

/**
 * Players may open the channel of their own match, under one fixed id: league L1 and match M7 give
 * "L1__match__M7". It must cover exactly one league and be limited to players.
 */
function isOwnMatchChannel(asker: Asker, channelId: string, channel: Fields): boolean {
  const [leagueId, matchId] = [text(channel['leagueId']), text(channel['matchId'])];
  const match = asker.reader.get(`matches/${matchId}`)?.fields;
  return (
    match !== undefined &&
    channelId === `${leagueId}__match__${matchId}` &&
    channel['type'] === 'match' &&
    channel['accessMode'] === 'players' &&
    channel['clubWideAccess'] !== true &&
    leaguesOfChannel(channel).length === 1 &&
    isInMatch(asker, matchId, match)
  );
}

const counter = ['messageCount', 'messageCountUpdatedAt'];
/**
 * These fields mirror the last message. They change with the counter when a message arrives, or
 * without it when that message is removed.
 */
const summary = [
  'lastMessageId',
  'lastMessageText',
  'lastMessageAt',
  'lastMessageLeagueId',
  'lastMessageSenderId',
  'lastMessageSenderName',
  'lastMessageKind',
  'lastMessageSystemKind',
  'lastMessageHasAttachment',
];
/** The last message of a match closes its channel in the same moment. */
const closing = ['status', 'archivedAt', 'archivedByUserId', 'updatedAt'];
/** What players may change of the channel of their match. */
const matchDetails = [
  'title',
  'subtitle',
  'participantUserIds',
  'participantNames',
  'allowedUserIds',
  'allowedPlayerNames',
  ...closing,
];

/**
 * The set of changed fields picks the case, and the order matters: counter first, then summary,
 * then everything else. A new message touches both counter and summary, so testing the summary
 * first would treat it as a removal.
 */
function isChannelChange(write: Write): boolean {
  const { asker, before, after, ids } = write;
  const [channelId] = ids;
  if (!before) return false;
  if (!after) return has(asker, 'canManage', channelId);

  // This timestamp is left out, or it would fail the lists of allowed fields below.
  const changed = changedFields(write).filter((name) => name !== 'firestoreUpdatedAt');
  if (changed.includes('counterEpoch') || changed.includes('chatSchemaVersion')) return false;
  if (changed.some((name) => counter.includes(name))) {
    // Archiving may join the count only in a match channel that ends up archived, and only for
    // someone who can write there.
    const isClosing = before['type'] === 'match' && after['status'] === 'archived' && has(asker, 'canWrite', channelId);
    const allowed = [...counter, ...summary, ...(isClosing ? closing : [])];
    return isCount(write) && changed.every((name) => allowed.includes(name));
  }
  if (changed.some((name) => summary.includes(name))) {
    return isRemovalOfLast(write) && changed.every((name) => summary.includes(name));
  }
  if (!staysInClub(asker, after)) return false;
  const isMatchDetail = before['type'] === 'match' && changed.every((name) => matchDetails.includes(name));
  // The second check lets a manager without the right to write change match details too.
  return has(asker, isMatchDetail ? 'canWrite' : 'canManage', channelId) || has(asker, 'canManage', channelId);
}

/**
 * Missing, negative or non-numeric counts become 0 and fractions are cut off, so 7.9 gives 7 and
 * the first message gets number 1.
 */
const countOf = (channel: Fields | undefined): number =>
  Math.max(0, Math.floor(Number(channel?.['messageCount']) || 0));

/** The counter moves on by one, together with the message that it counts. */
function isCount({ draft, before, after, ids }: Write): boolean {
  // With a stored count of 4, the new count and the sequence of the message must both be 5. The
  // message must not be stored yet, so an old one cannot be counted again.
  const path = `messages/${text(after?.['lastMessageId'])}`;
  const message = draft.get(path)?.fields;
  return (
    !draft.stored.get(path) &&
    message?.['channelId'] === ids[0] &&
    message?.['sequence'] === after?.['messageCount'] &&
    after?.['messageCount'] === countOf(before) + 1
  );
}

/** The channel list stops showing a message together with its removal. */
function isRemovalOfLast({ draft, before, after }: Write): boolean {
  const path = `messages/${text(before?.['lastMessageId'])}`;
  // Comparing with the stored object shows whether this draft touches the message. If it exists in
  // neither place, both are undefined and the check fails.
  const message = draft.get(path);
  return (
    message !== draft.stored.get(path) &&
    message?.fields['deletedAt'] !== undefined &&
    after?.['lastMessageId'] === before?.['lastMessageId'] &&
    after?.['lastMessageText'] === message.fields['text']
  );
}

/**
 * This is the counterpart of isCount. The channel in the draft must name this message as its last,
 * so one draft cannot add two messages to the same channel. Mentioning everybody also needs the
 * right to manage.
 */
function isNewMessage({ asker, draft, before, after, ids }: Write): boolean {
  if (before || !after) return false;
  const { channelId, senderUserId, sequence, mentionAll } = after;
  const channel = draft.get(`chats/${text(channelId)}`)?.fields;
  return (
    has(asker, 'canWrite', channelId) &&
    senderUserId === asker.uid &&
    channel?.['lastMessageId'] === ids[0] &&
    channel?.['messageCount'] === sequence &&
    sequence === countOf(draft.stored.get(`chats/${text(channelId)}`)?.fields) + 1 &&
    (mentionAll !== true || has(asker, 'canManage', channelId))
  );
}

function isOwnReaction(write: Write): boolean {
  const { asker, before, after } = write;
  if (!before || !after || before['deletedAt'] !== undefined || !has(asker, 'canRead', before['channelId']))
    return false;
  if (changedFields(write).some((name) => name !== 'reactionsByUser' && name !== 'updatedAt')) return false;
  // A missing or malformed map counts as empty, so the first reaction to a message can be compared
  // as well.
  const [earlier, later] = [before['reactionsByUser'], after['reactionsByUser']].map((value) =>
    isFields(value) ? value : {},
  );
  // Entries of other users must stay as they were, and the asker's own entry must still exist
  // afterwards and carry their id.
  const own = later![asker.uid];
  return (
    changedFields({ before: earlier, after: later }).every((userId) => userId === asker.uid) &&
    isFields(own) &&
    own['userId'] === asker.uid
  );
}

/**
 * A removal empties or marks the message but keeps its document. Sender, channel and sequence are
 * not listed, so they cannot change along the way.
 */
const removed = [
  'text',
  'attachment',
  'replyTo',
  'reactions',
  'reactionsByUser',
  'mentions',
  'mentionAll',
  'mentionRecipientKeys',
  'deletedAt',
  'deletedByUserId',
  'deletedByName',
  'updatedAt',
];

/** People take back their own messages, admins anybody's. What the system said stays. */
function isRemoval(write: Write): boolean {
  const { asker, before, after } = write;
  return (
    before !== undefined &&
    before['kind'] !== 'system' &&
    after?.['deletedAt'] !== undefined &&
    after['deletedByUserId'] === asker.uid &&
    (before['senderUserId'] === asker.uid || has(asker, 'canManage', before['channelId'])) &&
    changedFields(write).every((name) => removed.includes(name))
  );
}

export const chatRules: Rules = {
  chats: {
    place: () => true,
    read: (asker, channel, [channelId]) =>
      has(asker, 'canRead', channelId) || supports(asker, leaguesOfChannel(channel)),
    write: (write) => isNewChannel(write) || isChannelChange(write),
  },
  messages: {
    read: (asker, { channelId, leagueId, channelLeagueIds }) =>
      has(asker, 'canRead', channelId) || supports(asker, [text(leagueId), ...texts(channelLeagueIds)]),
    write: (write) => isNewMessage(write) || isOwnReaction(write) || isRemoval(write),
  },
  chatMessageReports: {
    read: ({ runsLeague }, { leagueId }) => runsLeague(text(leagueId)),
    write: (write) => {
      const { asker, after, ids } = write;
      // The id joins message and reporter, so a person has one report per message. It must be open
      // after the write, so closing or deleting it takes someone who runs the league.
      const isOwn =
        ids[0] === `${text(after?.['messageId'])}__${asker.uid}` &&
        always(write, ({ reportedByUserId }) => reportedByUserId === asker.uid) &&
        after?.['status'] === 'open' &&
        has(asker, 'canRead', after['channelId']);
      return isOwn || always(write, ({ leagueId }) => asker.runsLeague(text(leagueId)));
    },
  },
  chatModerationLogs: {
    read: ({ runsLeague }, { leagueId }) => runsLeague(text(leagueId)),
    // Entries can only be added, by the person named as deleting and with the right to manage.
    // Later changes and deletions are refused.
    write: ({ asker, before, after }) =>
      !before && after?.['deletedByUserId'] === asker.uid && has(asker, 'canManage', after['channelId']),
  },
};
