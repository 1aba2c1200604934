import { mapClubPlayer, newClubPlayer } from '../../../src/app/core/data/people/club-player.record';
import { knownPeople } from '../../../src/app/core/data/people/known-people.rules';
import { userGenders } from '../../../src/app/core/data/people/user-profile.record';
import { oneOf } from '../../../src/app/core/data/stored-values';
import { personThere, type DescribedPerson } from '../../../src/app/core/names/people-meant.rules';
import { foldName, withoutSpaces } from '../../../src/app/core/names/text-keys';
import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { storedRecord, text, withoutFields } from '../../documents/values';
import { refusalWords, type RefusalReason } from '../../../src/app/core/connection/refusals.texts';
import { refuse } from '../../errors';
import { sendMail } from '../../mails/waiting-mails';
import { holderOf, isDisabledCard } from '../../rules/roles';
import type { Call, Callable } from '../call';
import type { FunctionWorld } from '../function-world';
import { cardsOfClub, emailOfCard, isFree, joinRequests, linkCard, unlinkCard } from './club-cards';
import { byTime, stampOf } from '../document-tools';
import { personOf } from '../people';
import { requireFlag, requireId, requireOneOf } from '../payload';
import { requireClub } from '../platform/platform-clubs';
import { requireCaller, requirePermission } from '../permissions';

interface JoinDecision {
  readonly requestId: string;
  readonly decision: 'accepted' | 'rejected';
  /** What an accepted player gets: a card of the club, with its id in `playerId`, or a new one. */
  readonly resolutionMode?: 'associate' | 'create';
  readonly playerId?: string;
}

export const joinRequestReview = {
  listClubJoinRequests(call: Call<{ clubId: string }>) {
    const { documents } = call.world;
    const clubId = requireId(call.data, 'clubId');
    requirePermission(call, documents, clubId, 'players');
    const requests = documents.find(joinRequests, { clubId });
    return {
      joinRequestsEnabled: requireClub(documents, clubId).fields['joinRequestsEnabled'] !== false,
      requests: [...requests].sort(byTime('lastRequestedAt')).map(({ id, fields }) => ({
        id,
        userId: text(fields['userId']),
        displayName: text(fields['displayName']),
        email: text(fields['email']) || undefined,
        status: text(fields['status']),
        lastRequestedAt: text(fields['lastRequestedAt']),
        requestCount: Number(fields['requestCount']),
      })),
    };
  },

  updateClubJoinSettings(call: Call<{ clubId: string; enabled: boolean }>) {
    const clubId = requireId(call.data, 'clubId');
    const joinRequestsEnabled = requireFlag(call.data, 'enabled');
    call.world.serve((draft) => {
      requirePermission(call, draft, clubId, 'players');
      draft.update(requireClub(draft, clubId).path, { joinRequestsEnabled });
    });
  },

  previewClubJoinRequest(call: Call<{ requestId: string }>) {
    const request = requireRequest(call, call.world.documents);
    return previewOf(call.world, call.world.documents, request);
  },

  resolveClubJoinRequest(call: Call<JoinDecision>) {
    const decision = requireOneOf(['accepted', 'rejected'], call.data['decision'], 'decision');
    call.world.serve((draft) => {
      const request = requireRequest(call, draft);
      if (isSameDecision(call, request)) return;
      if (request.fields['status'] !== 'pending') {
        throw refuse('failed-precondition', 'requestAnswered');
      }
      const playerId = decision === 'accepted' ? acceptRequest(call, draft, request) : undefined;
      draft.merge(request.path, {
        status: decision,
        resolvedAt: draft.now.toISOString(),
        resolvedByUserId: call.caller?.uid ?? '',
        ...(playerId && { playerId }),
      });
      const clubId = text(request.fields['clubId']);
      const home = `/app/home?${new URLSearchParams({ clubId })}`;
      const page = decision === 'accepted' ? home : '/select-league?discover=1';
      const kind = decision === 'accepted' ? 'clubJoinAccepted' : 'clubJoinRejected';
      const to = call.world.accounts.get(text(request.fields['userId']))?.email;
      if (to) sendMail(draft, { to, kind, link: call.origin + page, clubId });
    });
  },

  /**
   * Unlinks an account from the wrong card, and makes its join request pending again. An account that a relative of the
   * player uses as well needs no request.
   */
  separateClubPlayerAccount(call: Call<{ playerId: string; userId: string }>) {
    const playerId = requireId(call.data, 'playerId');
    const uid = requireId(call.data, 'userId');
    call.world.serve((draft) => {
      const card = draft.get(`clubPlayers/${playerId}`);
      if (!card) throw refuse('not-found', 'cardGone');
      const clubId = text(card.fields['clubId']);
      requirePermission(call, draft, clubId, 'players');
      // The account was already unlinked, or the card was linked to another account since then.
      if (card.fields['userId'] !== uid) return;
      if (isDisabledCard(card)) throw refuse('failed-precondition', 'cardDisabled');
      const account = call.world.accounts.get(uid);
      unlinkCard(draft, card, { uid, email: account?.email ?? '' });
      const isStillInClub = draft.find('clubPlayers', { clubId, userId: uid, accountStatus: 'active' }).length > 0;
      if (!account || isStillInClub) return;
      const id = `${clubId}__${uid}`;
      const now = draft.now.toISOString();
      const request = draft.get(`${joinRequests}/${id}`)?.fields ?? { requestedAt: now, requestCount: 1 };
      draft.set(`${joinRequests}/${id}`, {
        ...withoutFields(request, 'playerId', 'resolvedAt', 'resolvedByUserId'),
        id,
        clubId,
        userId: uid,
        displayName: personOf(draft, account).displayName,
        email: account.email,
        status: 'pending',
        lastRequestedAt: now,
      });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

/**
 * Whether the request already has this decision, because an earlier response was lost. Another admin may have accepted it
 * with a different card.
 */
function isSameDecision({ caller, data }: Call<JoinDecision>, { fields }: StoredDocument): boolean {
  if (fields['status'] !== data.decision) return false;
  if (data.decision === 'rejected') return true;
  return data.resolutionMode === 'create'
    ? fields['resolvedByUserId'] === caller?.uid
    : fields['playerId'] === data.playerId;
}

function requireRequest(call: Call, reader: DocumentReader): StoredDocument {
  requireCaller(call);
  const request = reader.get(`${joinRequests}/${requireId(call.data, 'requestId')}`);
  if (!request) throw refuse('not-found', 'requestGone');
  requirePermission(call, reader, text(request.fields['clubId']), 'players');
  return request;
}

interface Preview {
  readonly requiredPlayerId?: string;
  readonly blockedReason?: string;
  /** The same reason as `blockedReason`, as a key. The app uses it to show the text in the user's language. */
  readonly blockedBy?: RefusalReason;
  readonly candidates: readonly Candidate[];
  readonly canCreate: boolean;
}

interface Candidate {
  readonly id: string;
  readonly displayName: string;
  readonly nickname: string | undefined;
  readonly email: string | undefined;
  readonly matchLabel: (typeof matchLabels)[number];
}

/** Returns the cards that an accepted player can get: the matching one, otherwise any free card or a new one. */
function previewOf({ accounts }: FunctionWorld, reader: DocumentReader, { fields }: StoredDocument): Preview {
  const account = accounts.get(text(fields['userId']));
  const cards = cardsOfClub(reader, text(fields['clubId']));
  const candidate = (card: StoredDocument, matchLabel: Candidate['matchLabel']): Candidate => ({
    id: card.id,
    displayName: text(card.fields['displayName']),
    nickname: text(card.fields['nickname']) || undefined,
    email: emailOfCard(card) || undefined,
    matchLabel,
  });
  const blocked = (blockedBy: RefusalReason): Preview => ({
    blockedReason: refusalWords(blockedBy, '', 'pt-PT'),
    blockedBy,
    candidates: [],
    canCreate: false,
  });
  if (text(fields['status']) !== 'pending') return blocked('requestAnswered');
  if (!account) return blocked('requesterGone');
  if (!account.emailVerified) return blocked('requesterNotConfirmed');

  const held = cards.filter((card) => holderOf(card.fields) === account.uid);
  if (held.some(isDisabledCard)) return blocked('requesterDisabled');
  // Families may share an address, so the name must match too. Otherwise the admin decides.
  const addressed = cards.filter((card) => emailOfCard(card) === account.email);
  const matching = addressed.filter((card) =>
    isSamePerson({ displayName: text(fields['displayName']), email: account.email }, card),
  );
  const isClear = held.length > 0 || (addressed.length === 1 && matching.length === 1);
  const [card] = held.length > 0 ? held : matching;
  if (!card || (!isClear && matching.some(isFree))) {
    const nameOf = (named: StoredDocument['fields']) => withoutSpaces(foldName(text(named['displayName'])));
    const labelOf = (one: StoredDocument): Candidate['matchLabel'] => {
      if (addressed.includes(one)) return 'Mesmo email';
      return nameOf(one.fields) === nameOf(fields) ? 'Mesmo nome' : 'Ficha sem conta associada';
    };
    const candidates = cards.filter(isFree).map((one) => candidate(one, labelOf(one)));
    const rankOf = ({ matchLabel }: Candidate) => matchLabels.indexOf(matchLabel);
    candidates.sort((a, b) => rankOf(a) - rankOf(b) || a.displayName.localeCompare(b.displayName, 'pt'));
    return { candidates, canCreate: true };
  }
  if (!isFree(card) && card.fields['userId'] !== account.uid) {
    return blocked('cardOfAnother');
  }
  return { requiredPlayerId: card.id, candidates: [candidate(card, 'Mesmo email')], canCreate: false };
}

const matchLabels = ['Mesmo email', 'Mesmo nome', 'Ficha sem conta associada'] as const;

const isSamePerson = (described: DescribedPerson, { id, fields }: StoredDocument): boolean =>
  personThere(described, knownPeople({ cards: [mapClubPlayer(id, fields)], accounts: [] })) !== undefined;

function acceptRequest({ world, data }: Call, draft: Draft, request: StoredDocument): string {
  const preview = previewOf(world, draft, request);
  const account = world.accounts.get(text(request.fields['userId']));
  if (preview.blockedReason || !account) throw refuse('failed-precondition', preview.blockedBy ?? 'requesterGone');
  const mode = requireOneOf(['associate', 'create'], data['resolutionMode'], 'resolution');
  if (mode === 'create') {
    if (!preview.canCreate) {
      throw refuse('failed-precondition', 'hasCardAlready');
    }
    return addCard(draft, request, account);
  }
  const playerId = requireId(data, 'playerId');
  if (!preview.candidates.some(({ id }) => id === playerId)) {
    throw refuse('failed-precondition', 'cardNotOffered');
  }
  linkCard(draft, draft.get(`clubPlayers/${playerId}`)!, account);
  return playerId;
}

function addCard(draft: Draft, { fields }: StoredDocument, { uid, email }: { uid: string; email: string }): string {
  const clubId = text(fields['clubId']);
  const profile = draft.get(`users/${uid}`)?.fields ?? {};
  const id = `${clubId}__player__${draft.newId()}`;
  const card = newClubPlayer({
    id,
    clubId,
    clubName: text(requireClub(draft, clubId).fields['name']),
    displayName: text(fields['displayName']),
    nickname: text(profile['nickname']),
    email,
    userId: uid,
    gender: oneOf(userGenders, profile['gender'], 'unspecified'),
    accountStatus: 'active',
    source: 'club_join_request',
    createdAt: draft.now.toISOString(),
  });
  draft.set(`clubPlayers/${id}`, { ...storedRecord(card), ...stampOf(draft) });
  return id;
}
