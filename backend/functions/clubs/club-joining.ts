import type { DocumentReader, StoredDocument } from '../../documents/documents';
import { joined } from '../../documents/search';
import { text, texts, Timestamp, type Fields } from '../../documents/values';
import { refuse } from '../../errors';
import { mailsOfDay, mostADay, sendMail } from '../../mails/waiting-mails';
import { placesOf } from '../../records/place-players';
import { emailOn, isDisabledCard, leagueClubId, opensClub } from '../../rules/roles';
import type { Caller } from '../../accounts/account-world';
import type { Call, Callable } from '../call';
import { clubsThatDisabled, isPending, joinRequests, linkCard } from './club-cards';
import { optionalId, requireId } from '../payload';
import { personOf } from '../people';
import { requireClub } from '../platform/platform-clubs';
import { callerDisabled, refused, requireCaller, requireOpenClub } from '../permissions';

export const clubJoining = {
  listJoinableClubs(call) {
    const caller = requireCaller(call);
    const { documents } = call.world;
    const closed = clubsThatDisabled(documents, caller);
    const own = new Set(
      documents.list(`userClubAccess/${caller.uid}/clubs`).flatMap(({ id, fields }) => (opensClub(fields) ? id : [])),
    );
    const requests = new Map(
      documents.find(joinRequests, { userId: caller.uid }).map(({ fields }) => [text(fields['clubId']), fields]),
    );
    const invites = new Map(
      invitesFor(documents, caller)
        .filter(({ fields }) => isPending(fields, new Date()))
        .map((invite) => [text(invite.fields['clubId']), invite]),
    );
    const invitedTo = [...invites.keys()].flatMap((clubId) => documents.get(`clubAccounts/${clubId}`) ?? []);
    const clubs = joined(documents.find('clubAccounts', { status: 'active', joinRequestsEnabled: true }), invitedTo)
      .filter((club) => isRunning(club) && !closed.has(club.id) && !own.has(club.id))
      .map((club) => joinableClub(club, invites.get(club.id), requests.get(club.id)));
    return { clubs: clubs.sort((a, b) => a.name.localeCompare(b.name, 'pt')) };
  },

  requestClubJoin(call: Call<{ clubId: string; requestId?: string }>) {
    const caller = requireCaller(call);
    const clubId = requireId(call.data, 'clubId');
    const id = `${clubId}__${caller.uid}`;
    const requestId = optionalId(call.data, 'requestId');
    call.world.serve((draft) => {
      const club = requireClub(draft, clubId);
      const isClosed = clubsThatDisabled(draft, caller).has(clubId);
      if (belongsTo(draft, clubId, caller)) throw refuse('failed-precondition', 'inClubAlready');
      if (isClosed) throw callerDisabled();
      // Without this check, one person could send requests from many addresses.
      if (!caller.emailVerified) {
        throw refuse('failed-precondition', 'emailNotConfirmed');
      }
      if (!isRunning(club) || !takesRequests(club)) {
        throw refuse('failed-precondition', 'clubTakesNoRequests');
      }
      const path = `${joinRequests}/${id}`;
      const earlier = draft.get(path)?.fields;
      if (requestId && earlier?.['requestId'] === requestId) return;
      const now = draft.now.toISOString();
      draft.set(path, {
        id,
        clubId,
        userId: caller.uid,
        displayName: personOf(draft, caller).displayName,
        email: caller.email,
        status: 'pending',
        requestedAt: earlier?.['requestedAt'] ?? now,
        lastRequestedAt: now,
        requestCount: Number(earlier?.['requestCount'] ?? 0) + 1,
        ...(requestId && { requestId }),
      });
      // Don't mail the owner again about a request that is still pending, or when there are many requests.
      const owner = call.world.accounts.get(text(club.fields['ownerUserId']));
      const waiting = draft.count(joinRequests, { clubId, status: 'pending' });
      const isFew = waiting <= mostMailed && mailsOfDay(draft, 'clubJoinRequest') < mostADay(draft);
      if (owner && earlier?.['status'] !== 'pending' && isFew) {
        const query = new URLSearchParams({ section: 'players', clubId, requestId: id });
        const link = `${call.origin}/app/admin?${query}`;
        sendMail(draft, { to: owner.email, kind: 'clubJoinRequest', link, clubId, fromUserId: caller.uid });
      }
    });
  },

  acceptDirectClubInvite(call: Call<{ inviteId: string }>) {
    const caller = requireCaller(call);
    const inviteId = requireId(call.data, 'inviteId');
    call.world.serve((draft) => {
      const invite = draft.get(`clubInvites/${inviteId}`);
      if (!invite || !isFor(invite, caller)) {
        throw refused('inviteForAnother');
      }
      const card = draft.get(`clubPlayers/${text(invite.fields['playerId'])}`);
      const holder = text(card?.fields['userId']);
      const isOffered = holder === '' || holder === caller.uid;
      const { status, acceptedByUserId } = invite.fields;
      const hasAccepted = status === 'accepted' && acceptedByUserId === caller.uid && holder === caller.uid;
      const isOpen = hasAccepted || isPending(invite.fields, draft.now);
      const clubId = text(invite.fields['clubId']);
      if (clubsThatDisabled(draft, caller).has(clubId)) throw callerDisabled();
      if (!card || !isOpen || !isOffered || isDisabledCard(card)) {
        throw refuse('failed-precondition', 'inviteUnavailable');
      }
      // This call is a retry: the invite was already accepted.
      if (hasAccepted) return;
      requireOpenClub(draft, clubId, caller);
      const leagues = leaguesOfCard(draft, card, clubId);
      linkCard(draft, card, caller, inviteId);
      for (const leagueId of leagues) {
        const member = {
          leagueId,
          clubId,
          clubPlayerId: card.id,
          playerId: card.id,
          userId: caller.uid,
          role: 'player',
          status: 'active',
          acceptedClubInviteId: inviteId,
          updatedAt: Timestamp.at(draft.now),
        };
        const id = `${leagueId}__${caller.uid}`;
        draft.merge(`leagueMembers/${id}`, { id, ...member, joinedAt: draft.now.toISOString() });
        draft.merge(`leagueMemberAccess/${leagueId}/members/${caller.uid}`, member);
      }
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const mostMailed = 30;

const isRunning = ({ fields }: StoredDocument): boolean => (fields['status'] ?? 'active') === 'active';
const takesRequests = ({ fields }: StoredDocument): boolean => fields['joinRequestsEnabled'] !== false;

const belongsTo = (reader: DocumentReader, clubId: string, { uid }: Caller): boolean =>
  opensClub(reader.get(`userClubAccess/${uid}/clubs/${clubId}`)?.fields);

const invitesFor = (reader: DocumentReader, { email, emailVerified }: Caller): readonly StoredDocument[] =>
  emailVerified ? reader.find('clubInvites', { normalizedEmail: email }) : [];

const isFor = ({ fields }: StoredDocument, { email, emailVerified }: Caller): boolean =>
  emailVerified && emailOn(fields) === email;

type RequestStatus = 'pending' | 'accepted' | 'rejected';

function joinableClub(club: StoredDocument, invite: StoredDocument | undefined, request: Fields | undefined) {
  const status = text(request?.['status']) as RequestStatus | '';
  const possible = status === 'pending' ? 'request_pending' : 'request_join';
  const action: 'accept_invite' | typeof possible = invite ? 'accept_invite' : possible;
  return {
    id: club.id,
    name: text(club.fields['name']),
    logoUrl: text(club.fields['logoUrl']) || undefined,
    action,
    invitation: invite ? { id: invite.id } : null,
    // Leaves out an accepted request: a player who has left the club since then can send a new one.
    request: status && status !== 'accepted' ? { status } : undefined,
    canRequest: takesRequests(club),
  };
}

/** The card's leagues, except those of other clubs. */
const leaguesOfCard = (reader: DocumentReader, card: StoredDocument, clubId: string): ReadonlySet<string> =>
  new Set(
    [card.fields, ...placesOf(reader, new Set([card.id])).map(({ fields }) => fields)]
      .flatMap(({ activeLeagueIds, leagueId }: Fields) => [...texts(activeLeagueIds), text(leagueId)])
      .filter((leagueId) => leagueId !== '' && leagueClubId(reader, leagueId) === clubId),
  );
