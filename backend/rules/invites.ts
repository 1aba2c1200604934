import { text, Timestamp, type Fields, type FieldValue } from '../documents/values';
import { always, changesOnly, type Rules, type Write } from './rule';

/** Addressed to the verified e-mail, not yet answered, still valid, and changed in nothing but the answer. */
function isAcceptance(write: Write): boolean {
  const { asker, draft, before, after } = write;
  return (
    before !== undefined &&
    isPending(before, asker.email) &&
    !isPast(before['expiresAt'], draft.now) &&
    after?.['status'] === 'accepted' &&
    after['acceptedByUserId'] === asker.uid &&
    changesOnly(write, 'status', 'acceptedByUserId', 'acceptedAt')
  );
}

export const isPending = (invite: Fields, email: string): boolean =>
  email !== '' &&
  (invite['status'] ?? 'pending') === 'pending' &&
  (text(invite['normalizedEmail']) || text(invite['email'])).trim().toLowerCase() === email;

const isPast = (time: FieldValue | undefined, now: Date): boolean =>
  (time instanceof Timestamp ? time.toDate().getTime() : Date.parse(text(time))) < now.getTime();

/**
 * The invite that the asker accepts in the same batch. What it opens is judged with it: the card, the places in
 * divisions and the memberships that go to its new owner.
 */
export function acceptedInvite(
  { asker, draft }: Write,
  kind: 'clubInvites' | 'playerInvites',
  id: FieldValue | undefined,
): Fields | undefined {
  const path = `${kind}/${text(id)}`;
  const invite = draft.get(path)?.fields;
  const isNew = draft.stored.get(path)?.fields['status'] !== 'accepted' && invite?.['status'] === 'accepted';
  return isNew && invite['acceptedByUserId'] === asker.uid ? invite : undefined;
}

export const inviteRules: Rules = {
  clubInvites: {
    isOpen: true,
    read: ({ helpsRunClub }, { clubId }) => helpsRunClub(text(clubId)),
    write: (write) => always(write, ({ clubId }) => write.asker.helpsRunClub(text(clubId))) || isAcceptance(write),
  },
  clubInviteCodes: {
    isOpen: true,
    read: ({ helpsRunClub }, { clubId }) => helpsRunClub(text(clubId)),
    write: (write) => always(write, ({ clubId }) => write.asker.helpsRunClub(text(clubId))),
  },
  playerInvites: {
    isOpen: true,
    read: ({ runsLeague }, { leagueId }) => runsLeague(text(leagueId)),
    write: (write) => always(write, ({ leagueId }) => write.asker.runsLeague(text(leagueId))) || isAcceptance(write),
  },
};
