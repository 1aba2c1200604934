import type { DocumentReader, StoredDocument } from '../../documents/documents';
import { text, texts } from '../../documents/values';
import { refuse } from '../../errors';
import { isClubMember, isDisabled } from '../../rules/roles';
import type { Call, Callable } from '../call';
import { optionalId, requireId, requireOneOf } from '../payload';
import { personOf } from '../people';
import { playerDisabled, refused, requireCaller, requirePermission, requireOpenClub } from '../permissions';
import { enrol, release, requireGroup } from './training-classes';

export const trainingRequests = {
  requestTrainingGroupJoin(call: Call<{ clubId: string; groupId: string; requestId?: string }>) {
    const caller = requireCaller(call);
    const clubId = requireId(call.data, 'clubId');
    call.world.serve((draft) => {
      requireOpenClub(draft, clubId, caller);
      if (!isClubMember(draft, clubId, caller.uid)) throw refused('classForMembers');
      const group = requireGroup(draft, clubId, requireId(call.data, 'groupId'));
      // An admin has already added the player, so no request is needed.
      if (texts(group.fields['participantUserIds']).includes(caller.uid)) return;
      if (group.fields['status'] !== 'open') {
        throw refuse('failed-precondition', 'classTakesNoRequests');
      }
      const id = `${group.id}__${caller.uid}`;
      const path = pathOf(clubId, id);
      const requestId = optionalId(call.data, 'requestId');
      const earlier = draft.get(path)?.fields;
      if (requestId && earlier?.['requestId'] === requestId) return;
      const now = draft.now.toISOString();
      draft.set(path, {
        id,
        clubId,
        groupId: group.id,
        coachId: text(group.fields['coachId']),
        userId: caller.uid,
        displayName: personOf(draft, caller).displayName,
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
      const { groupId, userId } = request.fields;
      if (decision === 'accepted') {
        requireMember(draft, clubId, text(userId));
        enrol(draft, requireGroup(draft, clubId, text(groupId)), text(userId));
      }
      const now = draft.now.toISOString();
      draft.update(request.path, { status: decision, resolvedAt: now, resolvedByUserId: uid, updatedAt: now });
    });
  },

  /** Adds a player to a class, and accepts the player's pending request. */
  addTrainingGroupParticipant(call: Call<{ clubId: string; groupId: string; userId: string }>) {
    const clubId = requireId(call.data, 'clubId');
    const userId = requireId(call.data, 'userId');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const group = requireGroup(draft, clubId, requireId(call.data, 'groupId'));
      requireMember(draft, clubId, userId);
      enrol(draft, group, userId);
      const request = draft.get(pathOf(clubId, `${group.id}__${userId}`));
      if (request?.fields['status'] !== 'pending') return;
      const now = draft.now.toISOString();
      draft.update(request.path, { status: 'accepted', resolvedAt: now, resolvedByUserId: uid, updatedAt: now });
    });
  },

  /** Removes a player from a class, and rejects the accepted request, so that the player can ask again. */
  removeTrainingGroupParticipant(call: Call<{ clubId: string; groupId: string; userId: string }>) {
    const clubId = requireId(call.data, 'clubId');
    const userId = requireId(call.data, 'userId');
    call.world.serve((draft) => {
      const { uid } = requirePermission(call, draft, clubId, 'training');
      const group = requireGroup(draft, clubId, requireId(call.data, 'groupId'));
      const request = draft.get(pathOf(clubId, `${group.id}__${userId}`));
      release(draft, group, userId);
      if (request?.fields['status'] !== 'accepted') return;
      const now = draft.now.toISOString();
      draft.update(request.path, { status: 'rejected', resolvedAt: now, resolvedByUserId: uid, updatedAt: now });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

function requireMember(reader: DocumentReader, clubId: string, userId: string): void {
  if (isDisabled(reader, clubId, userId)) throw playerDisabled();
  if (!isClubMember(reader, clubId, userId)) {
    throw refuse('failed-precondition', 'playerOfAnotherClub');
  }
}

const pathOf = (clubId: string, requestId: string): string =>
  `clubAccounts/${clubId}/trainingJoinRequests/${requestId}`;

function requireRequest(reader: DocumentReader, clubId: string, requestId: string): StoredDocument {
  const request = reader.get(pathOf(clubId, requestId));
  if (!request) throw refuse('not-found', 'requestGone');
  return request;
}

function requirePending({ fields }: StoredDocument): void {
  if (fields['status'] !== 'pending') throw refuse('failed-precondition', 'requestAnswered');
}
