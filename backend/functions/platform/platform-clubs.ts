import type { ClubAccountStatus } from '../../../src/app/core/data/clubs/club-account.record';
import { clubPlayerAccountStatuses } from '../../../src/app/core/data/people/club-player.record';
import { isNameOfApp } from '../../../src/app/core/names/names-of-app';
import { isEmail } from '../../accounts/accounts';
import type { Caller } from '../../accounts/account-world';
import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { text, Timestamp, withoutFields } from '../../documents/values';
import { refuse } from '../../errors';
import { leaguesOfClubs } from '../../rules/roles';
import type { Call, Callable } from '../call';
import { sendMail } from '../../mails/waiting-mails';
import { cardsOfClub } from '../clubs/club-cards';
import { invalid, optionalId, requireId, requireOneOf, requireText } from '../payload';
import { requirePlatformAdmin } from '../permissions';

interface NewClub {
  readonly name: string;
  readonly slug: string;
  readonly ownerDisplayName: string;
  readonly ownerEmail: string;
  /** A retry uses the same id, and finds the club of the first attempt. */
  readonly requestId?: string;
}

export const platformClubs = {
  platformListClubs(call) {
    requirePlatformAdmin(call);
    const clubs = call.world.documents.list('clubAccounts').map((club) => summaryOf(call, club));
    return { clubs: clubs.sort((a, b) => a.name.localeCompare(b.name, 'pt')) };
  },

  platformCreateClub(call: Call<NewClub>) {
    const { uid } = requirePlatformAdmin(call);
    const { world, data } = call;
    const name = requireText(data, 'name', 'clubName', { shortest: 2, longest: 120 });
    const slug = requireText(data, 'slug', 'clubSlug', { shortest: 2, longest: 64 });
    const owner = requireText(data, 'ownerDisplayName', 'ownerName', { shortest: 2 });
    const email = requireText(data, 'ownerEmail', 'ownerEmail').toLowerCase();
    if (isNameOfApp(owner)) throw invalid('ownerName');
    if (!/^[a-z0-9]+(-[a-z0-9]+)*$/.test(slug)) throw invalid('clubSlugLetters');
    if (!isEmail(email)) throw invalid('ownerEmailWrong');

    const requestId = optionalId(data, 'requestId');

    return world.serve((draft) => {
      const taken = draft.get(`clubAccounts/${slug}`)?.fields;
      // Whether this call is a retry of the one that created the club.
      const isOwn = requestId !== '' && taken?.['requestId'] === requestId && taken['createdByPlatformUserId'] === uid;
      if (!isOwn && (taken || draft.find('clubAccounts', { slug }).length > 0)) {
        throw refuse('already-exists', 'clubSlugTaken');
      }
      const account = world.accounts.findByEmail(email) ?? world.accounts.create({ email, displayName: owner });
      // An account with a password but an unverified address may belong to another person. That account gets the club
      // later, when its address is verified (`claimAwaitedClubs`).
      const isProven = account.emailVerified || account.secret === '';
      const answer = { ownerNeedsPasswordSetup: !isProven || account.secret === '', ownerEmail: email };
      if (isOwn) return answer;
      const now = draft.now.toISOString();
      draft.set(`clubAccounts/${slug}`, {
        id: slug,
        name,
        slug,
        ownerUserId: isProven ? account.uid : '',
        ...(!isProven && { awaitedOwnerEmail: email }),
        ownerDisplayName: owner,
        status: 'active',
        active: true,
        joinRequestsEnabled: true,
        createdAt: now,
        createdByPlatformUserId: uid,
        ...(requestId && { requestId }),
        updatedAt: Timestamp.at(draft.now),
      });
      if (isProven) addOwner(draft, slug, account.uid);
      const link = `${call.origin}/app/home?${new URLSearchParams({ clubId: slug })}`;
      if (!answer.ownerNeedsPasswordSetup) sendMail(draft, { to: email, kind: 'clubOwner', link, clubId: slug });
      return answer;
    });
  },

  platformSetClubStatus(call: Call<{ clubId: string; status: 'active' | 'suspended' }>) {
    const { uid } = requirePlatformAdmin(call);
    const clubId = requireId(call.data, 'clubId');
    const status = requireOneOf(['active', 'suspended'], call.data['status'], 'clubStatus');
    call.world.serve((draft) => {
      const { suspendedAt: _at, suspendedByUserId: _by, ...club } = requireClub(draft, clubId).fields;
      const suspension = { suspendedAt: draft.now.toISOString(), suspendedByUserId: uid };
      draft.set(`clubAccounts/${clubId}`, {
        ...club,
        ...(status === 'suspended' && suspension),
        status,
        active: status === 'active',
        updatedAt: Timestamp.at(draft.now),
      });
    });
  },

  platformDeleteEmptyClub(call: Call<{ clubId: string; confirmation: string }>) {
    requirePlatformAdmin(call);
    const clubId = requireId(call.data, 'clubId');
    call.world.serve((draft) => {
      const club = draft.get(`clubAccounts/${clubId}`);
      if (!club) return;
      const { status, slug } = club.fields;
      const isEmpty = leaguesOfClubs(draft, new Set([clubId])).length === 0 && cardsOfClub(draft, clubId).length === 0;
      if (status !== 'suspended' || !isEmpty) {
        throw refuse('failed-precondition', 'clubInUse');
      }
      if (call.data['confirmation'] !== slug) {
        throw refuse('failed-precondition', 'clubSlugOther');
      }
      for (const collection of ['members', 'settings', 'trainingJoinRequests']) {
        for (const { path } of draft.list(`clubAccounts/${clubId}/${collection}`)) draft.remove(path);
      }
      for (const collection of clubCollections) {
        for (const { path } of draft.find(collection, { clubId })) draft.remove(path);
      }
      draft.remove(`clubPeople/${clubId}`);
      draft.remove(`clubAccounts/${clubId}`);
    });
  },
} satisfies Readonly<Record<string, Callable>>;

/** Makes an account the owner of clubs that were created for its address, once the address is verified. */
export function claimAwaitedClubs(draft: Draft, { uid, email, emailVerified }: Caller): void {
  if (!emailVerified) return;
  for (const { id, path, fields } of draft.find('clubAccounts', { awaitedOwnerEmail: email })) {
    draft.set(path, { ...withoutFields(fields, 'awaitedOwnerEmail'), ownerUserId: uid });
    addOwner(draft, id, uid);
  }
}

export function addOwner(draft: Draft, clubId: string, userId: string): void {
  draft.set(`clubAccounts/${clubId}/members/${userId}`, {
    clubId,
    userId,
    role: 'club_owner',
    status: 'active',
    joinedAt: draft.now.toISOString(),
    updatedAt: Timestamp.at(draft.now),
  });
}

const clubCollections = [
  'clubInvites',
  'clubInviteCodes',
  'clubJoinRequests',
  // Only merged cards are left.
  'clubPlayers',
  'clubYouTubeChannels',
  'clubYouTubeVideos',
  'trainingCoaches',
  'trainingEnrollments',
  'trainingGroups',
] as const;

export function requireClub(reader: DocumentReader, clubId: string): StoredDocument {
  const club = reader.get(`clubAccounts/${clubId}`);
  if (!club) throw refuse('not-found', 'clubGone');
  return club;
}

/** A merged card is no longer a player: another card has taken its place. */
const statusesOfPlayers = new Set<string>(clubPlayerAccountStatuses.filter((status) => status !== 'merged'));

function summaryOf({ world }: Call, { id, fields }: StoredDocument) {
  const owner = world.accounts.get(text(fields['ownerUserId']));
  const profile = world.documents.get(`users/${owner?.uid}`)?.fields;
  return {
    id,
    name: text(fields['name']),
    slug: text(fields['slug']),
    logoUrl: text(fields['logoUrl']) || undefined,
    status: text(fields['status']) as ClubAccountStatus,
    ownerDisplayName: text(profile?.['name']) || owner?.displayName || text(fields['ownerDisplayName']),
    ownerEmail: owner?.email ?? text(fields['awaitedOwnerEmail']),
    // The profile is stored at the first sign-in.
    ownerHasSignedIn: profile !== undefined,
    leagueCount: world.documents.count('leagues', { clubAccountId: id }),
    playerCount: world.documents.count('clubPlayers', { clubId: id, accountStatus: statusesOfPlayers }),
    createdAt: text(fields['createdAt']),
  };
}
