import type { DocumentReader } from '../documents/documents';
import { text, texts, type Fields, type FieldValue } from '../documents/values';
import { leagueOfDivision, leagueOfRecord, leagueOfSeason } from '../records/competition-ids';
import { isInvitedTo } from './clubs';
import { acceptedInvite } from './invites';
import { leagueClubId } from './roles';
import { always, changesOnly, type Asker, type Rule, type Rules, type Write } from './rule';

type LeagueOf = (fields: Fields) => string;

/** Everybody in the league reads it, its admins write it. Its id must not stand in the way of another league. */
const ofLeague = (leagueOf: LeagueOf): Rule => ({
  read: ({ isInLeague }, fields) => isInLeague(leagueOf(fields)),
  write: (write) =>
    always(write, (fields) => {
      const leagueId = leagueOf(fields);
      return leagueOfRecord(write.ids[0]!) === leagueId && write.asker.runsLeague(leagueId);
    }),
});

const bySeason: LeagueOf = ({ seasonId }) => leagueOfSeason(text(seasonId));
const byDivision: LeagueOf = ({ divisionId }) => leagueOfDivision(text(divisionId));

const clubOf = ({ clubAccountId, clubId, accountId }: Fields): string =>
  text(clubAccountId) || text(clubId) || text(accountId);

/** A row of the league's members, or its mirror, that somebody writes for themselves. */
function isOwnMembership(write: Write, leagueId: string, userId: string): boolean {
  const { asker, after } = write;
  if (!after || userId !== asker.uid || after['userId'] !== userId || after['leagueId'] !== leagueId) return false;
  if (after['status'] !== 'active') return false;

  // Some people are admins of every league that they open in their clubs. Only the server says who.
  if (after['role'] === 'league_admin') {
    const access = asker.reader.get(`userClubAccess/${userId}/clubs/${leagueClubId(asker.reader, leagueId)}`);
    const isAdmin = asker.reader.get(`users/${userId}`)?.fields['adminRole'] === 'league_admin';
    return isAdmin && access?.fields['status'] === 'active';
  }
  if (after['role'] !== 'player') return false;
  const clubInvite = acceptedInvite(write, 'clubInvites', after['acceptedClubInviteId']);
  if (clubInvite) return opens(asker.reader, text(clubInvite['playerId']), leagueId);
  return acceptedInvite(write, 'playerInvites', after['acceptedInviteId'])?.['leagueId'] === leagueId;
}

/** The leagues in which the club has placed the card. */
const opens = (reader: DocumentReader, cardId: string, leagueId: string): boolean =>
  texts(reader.get(`clubPlayers/${cardId}`)?.fields['activeLeagueIds']).includes(leagueId);

/** Whoever disables an account looks for all its memberships first, also those in other clubs. */
const managesAccount = ({ reader, helpsRunClub }: Asker, userId: FieldValue | undefined): boolean =>
  reader.list('clubPlayers').some(({ fields }) => fields['userId'] === userId && helpsRunClub(text(fields['clubId'])));

const isOwnRow = ({ uid, email }: Asker, row: Fields): boolean =>
  row['userId'] === uid || (email !== '' && text(row['email']).toLowerCase() === email);

/** Players keep their name and picture up to date. An old name stays theirs, but nobody else's becomes so. */
function isOwnProfile(write: Write): boolean {
  const { asker, before, after } = write;
  if (!before || !after || !isOwnRow(asker, before)) return false;
  const formerNames = [...texts(before['formerNames']), text(before['displayName'])];
  return (
    texts(after['formerNames']).every((name) => formerNames.includes(name)) &&
    (before['email'] === after['email'] || ['', asker.email].includes(text(after['email']))) &&
    changesOnly(write, 'displayName', 'nickname', 'email', 'avatarUrl', 'formerNames')
  );
}

/** An invited person takes over the places that wait in the divisions. */
function isPlaceLink(write: Write): boolean {
  const { asker, before, after, ids } = write;
  if (!before || after?.['userId'] !== asker.uid || after['accountStatus'] !== 'active') return false;
  const clubInvite = acceptedInvite(write, 'clubInvites', after['acceptedClubInviteId']);
  if (clubInvite) {
    const cardId = clubInvite['playerId'];
    const isOfCard = before['clubPlayerId'] === cardId || before['playerId'] === cardId;
    const link = ['userId', 'email', 'normalizedEmail', 'accountStatus', 'acceptedClubInviteId'];
    return isOfCard && after['clubPlayerId'] === cardId && changesOnly(write, ...link, 'clubPlayerId', 'playerId');
  }
  const invite = acceptedInvite(write, 'playerInvites', after['acceptedInviteId']);
  const link = ['userId', 'email', 'accountStatus', 'leagueStatus', 'acceptedInviteId'];
  return invite?.['divisionMemberId'] === ids[0] && after['leagueStatus'] === 'active' && changesOnly(write, ...link);
}

export const leagueRules: Rules = {
  leagues: {
    read: ({ isInClub, isInLeague }, fields, [leagueId = '']) => isInClub(clubOf(fields)) || isInLeague(leagueId),
    write: ({ asker, before, after, ids: [leagueId = ''] }) => {
      if (!after) return false;
      return before ? clubOf(before) === clubOf(after) && asker.runsLeague(leagueId) : asker.runsClub(clubOf(after));
    },
  },
  seasons: ofLeague(({ leagueId }) => text(leagueId)),
  divisions: ofLeague(bySeason),
  rounds: ofLeague(byDivision),
  penalties: ofLeague(byDivision),
  seasonTransitions: {
    place: () => true,
    read: ({ isInLeague }, _, [leagueId = '']) => isInLeague(leagueId),
    write: ({ asker, ids: [leagueId = ''] }) => asker.runsLeague(leagueId),
  },
  leagueMembers: {
    read: (asker, { userId, leagueId }) =>
      userId === asker.uid || asker.isInLeague(text(leagueId)) || managesAccount(asker, userId),
    write: (write) => {
      const [leagueId = '', userId = ''] = write.ids[0]!.split('__');
      return (
        always(write, (row) => row['leagueId'] === leagueId && write.asker.runsLeague(leagueId)) ||
        isOwnMembership(write, leagueId, userId)
      );
    },
  },
  'leagueMemberAccess/members': {
    place: ({ uid, isInLeague }, [leagueId = '', userId]) => userId === uid || isInLeague(leagueId),
    write: (write) => {
      const [leagueId = '', userId = ''] = write.ids;
      return write.asker.runsLeague(leagueId) || isOwnMembership(write, leagueId, userId);
    },
  },
  divisionMembers: {
    read: (asker, row) =>
      asker.isInLeague(byDivision(row)) ||
      isOwnRow(asker, row) ||
      isInvitedTo(asker, row['clubPlayerId']) ||
      isInvitedTo(asker, row['playerId']),
    write: (write) =>
      always(write, (row) => write.asker.runsLeague(byDivision(row))) || isOwnProfile(write) || isPlaceLink(write),
  },
  playerAvailabilities: {
    read: ({ isInLeague }, { leagueId }) => isInLeague(text(leagueId)),
    write: (write) =>
      write.ids[0]!.endsWith(`__${write.asker.uid}`) && always(write, ({ userId }) => userId === write.asker.uid),
  },
  adminAuditLogs: {
    read: ({ runsLeague }, { leagueId }) => runsLeague(text(leagueId)),
    write: ({ asker, before, after }) =>
      !before && after?.['actorUserId'] === asker.uid && asker.runsLeague(text(after['leagueId'])),
  },
};
