import { Buffer } from 'node:buffer';
import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';

import type { DocumentReader, StoredDocument } from '../../documents/documents';
import { text } from '../../documents/values';
import { refuse } from '../../errors';
import { supportSessions } from '../../rules/roles';
import type { Call, Callable } from '../call';
import { createdId } from '../created-ids';
import { requireId, requireText, textOf, type Payload } from '../payload';
import { requireClub } from './platform-clubs';
import { refused, requirePlatformAdmin } from '../permissions';

const minute = 60_000;

export const platformSupport = {
  platformStartSupportSession(call: Call<{ clubId: string; reason: string; requestId?: string }>) {
    const { uid } = requirePlatformAdmin(call);
    const clubId = requireId(call.data, 'clubId');
    const reason = requireText(call.data, 'reason', 'supportReason', { shortest: 5, longest: 300 });
    const handoffCode: string = randomBytes(32).toString('base64url');
    const session = call.world.serve((draft) => {
      const path = `${supportSessions}/${createdId(call, draft)}`;
      draft.set(path, {
        clubId,
        clubName: text(requireClub(draft, clubId).fields['name']),
        actorUserId: uid,
        reason,
        status: 'active',
        startedAt: draft.now.toISOString(),
        expiresAt: new Date(draft.now.getTime() + 60 * minute).toISOString(),
        handoffDigest: digestOf(handoffCode),
        handoffExpiresAt: new Date(draft.now.getTime() + 5 * minute).toISOString(),
      });
      return sessionOf(draft.get(path)!);
    });
    return { session, handoffCode };
  },

  /**
   * Signs support staff in to a club. The caller needn't be signed in, but needs a code that works once. Only a retry
   * with the same `requestId` can use the code again.
   */
  platformRedeemSupportSession({ world, data }: Call<{ sessionId: string; handoffCode: string; requestId?: string }>) {
    const sessionId = requireId(data, 'sessionId');
    return world.serve((draft) => {
      const stored = draft.get(`${supportSessions}/${sessionId}`);
      const actor = world.accounts.get(text(stored?.fields['actorUserId']));
      const mayEnter = actor?.claims['platformRole'] === 'platform_super_admin' && !actor.disabled;
      if (!stored || !mayEnter || !opens(data, stored)) {
        throw refused('supportLinkOver');
      }
      const redeemedBy = digestOf(textOf(data, 'requestId') || randomBytes(32).toString('base64url'));
      draft.update(stored.path, { redeemedBy, redeemedAt: draft.now.toISOString() });
      return { customToken: world.customToken(actor.uid), session: sessionOf(stored) };
    });
  },

  platformGetSupportSession(call: Call<{ sessionId: string }>) {
    const { uid } = requirePlatformAdmin(call);
    return { session: sessionOf(requireSession(call.world.documents, requireId(call.data, 'sessionId'), uid)) };
  },

  platformEndSupportSession(call: Call<{ sessionId: string }>) {
    const { uid } = requirePlatformAdmin(call);
    const sessionId = requireId(call.data, 'sessionId');
    call.world.serve((draft) => {
      const known = draft.get(`${supportSessions}/${sessionId}`)?.fields;
      if (known?.['actorUserId'] === uid && known['status'] === 'ended') return;
      const { path } = requireSession(draft, sessionId, uid);
      draft.update(path, { status: 'ended', endedAt: draft.now.toISOString(), handoffDigest: '' });
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const digestOf = (code: string): string => createHash('sha256').update(code).digest('hex');

const isOver = (time: unknown): boolean => typeof time !== 'string' || time <= new Date().toISOString();

function opens({ handoffCode, requestId }: Payload, { fields }: StoredDocument): boolean {
  const [digest, redeemedBy] = [text(fields['handoffDigest']), text(fields['redeemedBy'])];
  if (digest === '' || fields['status'] !== 'active' || isOver(fields['handoffExpiresAt'])) return false;
  return isDigestOf(handoffCode, digest) && (redeemedBy === '' || isDigestOf(requestId, redeemedBy));
}

const isDigestOf = (secret: unknown, digest: string): boolean =>
  timingSafeEqual(Buffer.from(digest), Buffer.from(digestOf(String(secret))));

function requireSession(reader: DocumentReader, sessionId: string, uid: string): StoredDocument {
  const session = reader.get(`${supportSessions}/${sessionId}`);
  if (!session) throw refuse('not-found', 'supportGone');
  const { actorUserId, status, expiresAt } = session.fields;
  if (actorUserId !== uid) throw refused('supportOfAnother');
  if (status !== 'active') throw refuse('failed-precondition', 'supportEnded');
  if (isOver(expiresAt)) throw refuse('deadline-exceeded', 'supportExpired');
  return session;
}

const sessionOf = ({ id, fields }: StoredDocument) => ({
  id,
  clubId: text(fields['clubId']),
  clubName: text(fields['clubName']),
  actorUserId: text(fields['actorUserId']),
  reason: text(fields['reason']),
  status: text(fields['status']),
  startedAt: text(fields['startedAt']),
  expiresAt: text(fields['expiresAt']),
});
