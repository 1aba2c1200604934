import { text, type FieldValue } from '../documents/values';
import { acceptedInvite, isPending } from './invites';
import { clubRole } from './roles';
import { always, changesOnly, type Asker, type Rule, type Rules, type Write } from './rule';

/** The owner decides who runs the club and what its admins may do. */
const ownersAffair: Rule = {
  place: ({ isInClub }, [clubId = '']) => isInClub(clubId),
  write: ({ asker, ids: [clubId = ''] }) =>
    clubRole(asker.reader, clubId, asker.uid) === 'club_owner' || asker.hasSupportSession(clubId),
};

/** A player card and its places wait for whoever owns the address that the invite went to. */
export const isInvitedTo = ({ reader, email }: Asker, cardId: FieldValue | undefined): boolean =>
  email !== '' &&
  text(cardId) !== '' &&
  reader.list('clubInvites').some(({ fields }) => fields['playerId'] === cardId && isPending(fields, email));

/** An invited person takes over the card, if nobody else has it. */
function isCardLink(write: Write): boolean {
  const { asker, before, after, ids } = write;
  const invite = acceptedInvite(write, 'clubInvites', after?.['acceptedClubInviteId']);
  return (
    invite?.['playerId'] === ids[0] &&
    ['', asker.uid].includes(text(before?.['userId'])) &&
    after?.['userId'] === asker.uid &&
    text(after['email']) === asker.email &&
    after['accountStatus'] === 'active' &&
    changesOnly(write, 'userId', 'email', 'normalizedEmail', 'accountStatus', 'acceptedClubInviteId')
  );
}

export const clubRules: Rules = {
  clubAccounts: {
    place: ({ isInClub }, [clubId = '']) => isInClub(clubId),
    write: (write) =>
      write.before !== undefined &&
      write.after !== undefined &&
      write.asker.runsClub(write.ids[0]!) &&
      changesOnly(write, 'name', 'logoUrl', 'logoStoragePath'),
  },
  'clubAccounts/members': ownersAffair,
  'clubAccounts/settings': ownersAffair,
  clubPlayers: {
    read: (asker, { clubId, userId }, [cardId]) =>
      asker.isInClub(text(clubId)) || userId === asker.uid || isInvitedTo(asker, cardId),
    write: (write) =>
      always(write, ({ clubId }) => write.asker.helpsRunClub(text(clubId))) ||
      (write.before !== undefined && isCardLink(write)),
  },
  clubPlayerLeagueMemberships: {
    read: (asker, { clubId, userId, clubPlayerId }) =>
      asker.isInClub(text(clubId)) || userId === asker.uid || isInvitedTo(asker, clubPlayerId),
    write: (write) => always(write, ({ leagueId }) => write.asker.runsLeague(text(leagueId))),
  },
};
