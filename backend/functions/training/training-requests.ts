import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { text, type Fields } from '../../documents/values';
import { refuse } from '../../errors';
import { isClubMember, isDisabled } from '../../rules/roles';
import type { Call, Callable } from '../call';
import { optionalId, requireId, requireOneOf } from '../payload';
import { playerDisabled, refused, requireCaller, requirePermission, requireOpenClub } from '../permissions';
import { requireGroup } from './training-classes';
import { enrol, pathFor, playersIn, release, traineeOf, type Trainee } from './training-enrollments';

interface ClassPlace {
  readonly clubId: string;
  readonly groupId: string;
  readonly userId: string;
  /** The card, for an account that several players share. "" for a player whose enrollment was stored without it. */
  readonly playerId?: string;
}

export const trainingRequests = {
  /** `playerId` is the card, for an account that several players share. */
  requestTrainingGroupJoin(call: Call<{ clubId: string; groupId: string; playerId?: string; requestId?: string }>) {
    const caller = requireCaller(call);
    const clubId = requireId(call.data, 'clubId');
    call.world.serve((draft) => {
      requireOpenClub(draft, clubId, caller);
      if (!isClubMember(draft, clubId, caller.uid)) throw refused('classForMembers');
      const group = requireGroup(draft, clubId, requireId(call.data, 'groupId'));
      const trainee = traineeOf(draft, clubId, caller.uid, optionalId(call.data, 'playerId'));
      // An admin has already added the player, so no request is needed.
      if (playersIn(group.fields).some(trainee.is)) return;
      if (group.fields['status'] !== 'open') {
        throw refuse('failed-precondition', 'classTakesNoRequests');
      }
      const path = pathFor(draft, requestsOf(clubId), group.id, trainee);
      const requestId = optionalId(call.data, 'requestId');
      const earlier = draft.get(path)?.fields;
      if (requestId && earlier?.['requestId'] === requestId) return;
      const now = draft.now.toISOString();
      draft.set(path, {
        id: path.slice(requestsOf(clubId).length + 1),
        clubId,
        groupId: group.id,
        coachId: text(group.fields['coachId']),
        userId: caller.uid,
        ...(trainee.playerId && { playerId: trainee.playerId }),
        displayName: trainee.displayName,
        email: caller.email,
        status: 'pending',
        requestedAt: now,
        requestCount: Number(earlier?.['requestCount'] ?? 0) + 1,
        ...(requestId && { requestId }),
        updatedAt: now,
      });
    });
  },

  withdrawTrainingJoinRequest(call: Call<{ clubId: string; requestId: string }>) {
    const { uid } = requireCaller(call);
    const clubId = requireId(call.data, 'clubId');
    call.world.serve((draft) => {
      const request = requireRequest(draft, clubId, requireId(call.data, 'requestId'));
      if (request.fields['userId'] !== uid) throw refused();
      if (request.fields['status'] === 'withdrawn') return;
      requirePending(request);
      draft.update(request.path, { status: 'withdrawn', updatedAt: draft.now.toISOString() });
    });
  },

  resolveTrainingJoinRequest(call: Call<{ clubId: string; requestId: string; decision: 'accepted' | 'rejected' }>) {
    const clubId = requireId(call.data, 'clubId');
    const decision = requireOneOf(['accepted', 'rejected'], call.data['decision'], 'decision');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const request = requireRequest(draft, clubId, requireId(call.data, 'requestId'));
      if (request.fields['status'] === decision) return;
      requirePending(request);
      const { groupId, userId, playerId } = request.fields;
      const who = decision === 'accepted' && traineeOf(draft, clubId, text(userId), text(playerId));
      if (who) {
        requireMember(draft, clubId, who.userId);
        enrol(draft, requireGroup(draft, clubId, text(groupId)), who);
      }
      resolve(draft, request, decision, uid, who || undefined);
    });
  },

  /** Adds a player to a class, and accepts the player's pending request. */
  addTrainingGroupParticipant(call: Call<ClassPlace>) {
    const clubId = requireId(call.data, 'clubId');
    const userId = requireId(call.data, 'userId');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const group = requireGroup(draft, clubId, requireId(call.data, 'groupId'));
      requireMember(draft, clubId, userId);
      const trainee = traineeOf(draft, clubId, userId, optionalId(call.data, 'playerId'));
      enrol(draft, group, trainee);
      const request = draft.get(pathFor(draft, requestsOf(clubId), group.id, trainee));
      if (request?.fields['status'] === 'pending') resolve(draft, request, 'accepted', uid, trainee);
    });
  },

  /** Removes a player from a class, and rejects the accepted request, so that the player can ask again. */
  removeTrainingGroupParticipant(call: Call<ClassPlace>) {
    const clubId = requireId(call.data, 'clubId');
    const userId = requireId(call.data, 'userId');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const group = requireGroup(draft, clubId, requireId(call.data, 'groupId'));
      // Earlier releases show an account only once in a class, so they remove all players who use it.
      const playerId = call.data.playerId === undefined ? undefined : optionalId(call.data, 'playerId');
      const leaves = (row: Fields) => playerId === undefined || text(row['playerId']) === playerId;
      release(draft, group, userId, leaves);
      for (const request of draft.find(requestsOf(clubId), { groupId: group.id, userId })) {
        if (request.fields['status'] === 'accepted' && leaves(request.fields)) resolve(draft, request, 'rejected', uid);
      }
    });
  },
} satisfies Readonly<Record<string, Callable>>;

/** Names the card of an accepted player, which requests of earlier releases lack. */
function resolve(draft: Draft, { path }: StoredDocument, status: string, uid: string, accepted?: Trainee): void {
  const now = draft.now.toISOString();
  const who = accepted?.playerId && { playerId: accepted.playerId };
  draft.update(path, { status, ...who, resolvedAt: now, resolvedByUserId: uid, updatedAt: now });
}

function requireMember(reader: DocumentReader, clubId: string, userId: string): void {
  if (isDisabled(reader, clubId, userId)) throw playerDisabled();
  if (!isClubMember(reader, clubId, userId)) {
    throw refuse('failed-precondition', 'playerOfAnotherClub');
  }
}

const requestsOf = (clubId: string): string => `clubAccounts/${clubId}/trainingJoinRequests`;

function requireRequest(reader: DocumentReader, clubId: string, requestId: string): StoredDocument {
  const request = reader.get(`${requestsOf(clubId)}/${requestId}`);
  if (!request) throw refuse('not-found', 'requestGone');
  return request;
}

function requirePending({ fields }: StoredDocument): void {
  if (fields['status'] !== 'pending') throw refuse('failed-precondition', 'requestAnswered');
}
