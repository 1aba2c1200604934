import { computed, DestroyRef, inject, Injector, linkedSignal, signal } from '@angular/core';

import { judgeFailure } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { isConnectionLost, nextConnection } from '../../core/connection/retries';
import type { ShownInviteStatus } from '../../core/data/clubs/club-invite.record';
import { emailKey } from '../../core/names/text-keys';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { NewReleaseService } from '../../shared/new-release/new-release.service';
import { endedInviteText } from '../ended-invite.rules';
import type { CodedInvite, InvitePreview } from '../player-invite-acceptance.service';
import type { LoginFormTopic } from './login-form.topic';
import type { LoginQuery } from './login.rules';

export type InvitationTopic = ReturnType<typeof invitationTopic>;

const minimumCodeLength = 6;

/** The invitation of a link or a typed code: checked before the sign-in, accepted after it. */
export function invitationTopic(
  { inviteToken, clubInviteId, code }: LoginQuery,
  { text, email, error }: LoginFormTopic,
  navigateAfterLogin: (leagueId?: string) => Promise<void>,
  openVerification: () => Promise<unknown>,
) {
  const injector = inject(Injector);
  const page = inject(DestroyRef);
  const release = inject(NewReleaseService);
  const auth = inject(FirebaseAuthService);
  const service = async () =>
    injector.get((await import('../player-invite-acceptance.service')).PlayerInviteAcceptanceService);

  const inviteAccepting = signal(false);
  const inviteMessage = signal<string | null>(null);
  const inviteError = signal<string | null>(null);
  /** True if `inviteError` says that the invitation is unknown. */
  const isInviteUnknown = linkedSignal({ source: inviteError, computation: () => false });
  const invitePreview = signal<InvitePreview | null>(null);
  const invitePreviewLoading = signal(false);
  const inviteCode = signal(code);
  const lookingUp = oneAtATime(inviteError);
  /** The invitation of the typed code. */
  const codedInvite = signal<CodedInvite | null>(null);

  /** Whether the user is signed in, but the typed code is for another address. */
  const codeIsForAnother = signal(false);

  const isInvited = computed(() => inviteToken !== '' || codedInvite() !== null || codeIsForAnother() || code !== '');

  const inviteStatus = computed<ShownInviteStatus>(() => invitePreview()?.status ?? 'expired');
  const inviteAlreadyHandled = computed(
    () => inviteToken !== '' && invitePreview() !== null && inviteStatus() !== 'pending',
  );
  const inviteAlreadyAccepted = computed(() => inviteStatus() === 'accepted');
  const inviteEmailLocked = computed(() => Boolean(invitePreview()?.email));
  const canUseInviteCode = computed(
    () => !inviteToken && !lookingUp.busy() && inviteCode().replace(/[^a-z0-9]/gi, '').length >= minimumCodeLength,
  );

  const getInviteAlreadyAcceptedMessage = () => text().inviteAcceptedBody(invitePreview()?.email.trim() ?? '');
  const getInviteUnavailableMessage = (status: ShownInviteStatus) =>
    endedInviteText(text(), { ...invitePreview(), status }) ?? text().inviteNotPendingBody;
  const getInviteStatusTitle = computed(() => {
    const titles: Record<ShownInviteStatus, string> = {
      accepted: text().inviteAcceptedTitle,
      revoked: text().inviteRevokedTitle,
      expired: text().inviteExpiredTitle,
      suspended: text().inviteSuspendedTitle,
      pending: text().inviteUnavailableTitle,
    };
    return titles[inviteStatus()];
  });
  const getInviteStatusBody = computed(() =>
    inviteAlreadyAccepted() ? getInviteAlreadyAcceptedMessage() : getInviteUnavailableMessage(inviteStatus()),
  );

  function clearMessages(): void {
    inviteError.set(null);
    inviteMessage.set(null);
  }

  function showError(message: string): void {
    inviteError.set(message);
    error.set(message);
  }

  function onInviteCodeInput(typed: string): void {
    inviteCode.set(typed.toUpperCase());
    inviteError.set(null);
    error.set(null);
  }

  let lookUp: Promise<void> | undefined;

  async function lookUpTypedCode(): Promise<void> {
    const typed = inviteCode().trim();
    if (!typed) return;
    await lookingUp.run(async () => {
      error.set(null);
      const found = await (await service()).lookUpInviteCode(typed);
      if (!found) inviteError.set(text().invalidInviteCode);
      else if (found.status === 'pending') {
        codedInvite.set(found);
        // A signed-in user can accept at once.
        if (codeIsForAnother() && !(await acceptCodedInvite())) inviteError.set(text().invalidInviteCode);
      } else inviteError.set(endedInviteText(text(), found) ?? text().inviteNotPendingBody);
    }, explained);
  }

  async function explained(failure: unknown): Promise<string | null> {
    if (judgeFailure(failure).kind === 'download' && (await release.comeBackAt())) return null;
    return failureText(failure, text().invalidInviteCodeError);
  }

  const useInviteCode = (): Promise<void> => (lookUp = lookUpTypedCode());

  async function loadInvitePreviewIfNeeded(): Promise<void> {
    if (!inviteToken || invitePreview()) return;
    invitePreviewLoading.set(true);
    try {
      const preview = await (await service()).getInvitePreview(inviteToken, clubInviteId);
      if (!preview) {
        inviteError.set(text().inviteNotFound);
        isInviteUnknown.set(true);
        return;
      }
      invitePreview.set(preview);
      email.set(preview.email);
      if (preview.status === 'pending') return inviteError.set(null);
      inviteMessage.set(preview.status === 'accepted' ? getInviteAlreadyAcceptedMessage() : null);
      inviteError.set(preview.status === 'accepted' ? null : getInviteUnavailableMessage(preview.status));
    } catch (failure) {
      inviteError.set(failureText(failure, text().inviteLoadError));
      if (isConnectionLost(failure)) retryWhenOnline();
    } finally {
      invitePreviewLoading.set(false);
    }
  }

  let isWaitingForConnection = false;

  /** Loads the invitation again when online, because the page is useless without it. */
  function retryWhenOnline(): void {
    if (isWaitingForConnection) return;
    isWaitingForConnection = true;
    void nextConnection().then(() => {
      isWaitingForConnection = false;
      return page.destroyed ? undefined : loadInvitePreviewIfNeeded();
    });
  }

  /** Checks the invitation of the link. Returns whether the sign-in or sign-up may continue. */
  async function ensureInviteEmailMatchesBeforeAuth(): Promise<boolean> {
    if (!inviteToken) return true;
    await loadInvitePreviewIfNeeded();
    if (inviteAlreadyHandled()) {
      if (inviteAlreadyAccepted()) {
        inviteMessage.set(getInviteAlreadyAcceptedMessage());
        error.set(null);
      } else {
        showError(getInviteUnavailableMessage(inviteStatus()));
      }
      return false;
    }
    const invited = emailKey(invitePreview()?.email);
    if (!invited) {
      showError(text().inviteEmailValidationError);
      return false;
    }
    if (invited !== emailKey(email())) {
      showError(text().inviteWrongEmail(invited));
      return false;
    }
    return true;
  }

  /** Returns the pending invitation of the typed code, and whether it is for this address. */
  async function findPendingFor(address: string): Promise<CodedInvite | undefined> {
    const found = await (await service()).lookUpInviteCode(inviteCode(), address).catch(() => null);
    return found?.status === 'pending' ? found : undefined;
  }

  /** Whether the code is for the typed address. Checked before the sign-up, so that no wrong address is verified. */
  async function isCodeForTypedEmail(): Promise<boolean> {
    await lookUp;
    if (inviteToken || !isInvited()) return true;
    // If the lookup fails, the address is checked after its verification.
    const found = await findPendingFor(email());
    if (!found || found.isForAddress) return true;
    error.set(text().codeForOtherEmail(found.clubName));
    return false;
  }

  /**
   * Opens the verification if the user is invited but has never verified the address, as with older accounts. Only a
   * verified address can accept an invitation.
   */
  async function verifiesFirst(isInvited: (address: string) => boolean | Promise<boolean>): Promise<boolean> {
    const user = auth.getCurrentFirebaseUser();
    if (!user || user.emailVerified || !(await isInvited(emailKey(user.email)))) return false;
    await openVerification();
    return true;
  }

  /** Accepts the invitation, if any. Returns true if it opened a page or showed an error: the caller must stop. */
  async function acceptInviteAfterLoginIfNeeded(): Promise<boolean> {
    // The lookup of a typed code may still be running.
    await lookUp;
    if (!isInvited()) return false;
    if (!inviteToken) return acceptCodedInvite();
    await loadInvitePreviewIfNeeded();
    if (inviteAlreadyHandled()) {
      if (inviteAlreadyAccepted()) {
        inviteMessage.set(getInviteAlreadyAcceptedMessage());
        inviteError.set(null);
        await navigateAfterLogin();
      } else {
        showError(getInviteUnavailableMessage(inviteStatus()));
      }
      return true;
    }
    if (await verifiesFirst((address) => address === emailKey(invitePreview()?.email))) return true;
    await accept(inviteToken, clubInviteId);
    return true;
  }

  /** Accepts the invitation of the typed code. Returns false if the code has no pending invitation. */
  async function acceptCodedInvite(): Promise<boolean> {
    if (await verifiesFirst(async (address) => (await findPendingFor(address))?.isForAddress === true)) return true;
    try {
      const preview = await (await service()).getInvitePreviewByShortCode(inviteCode());
      if (preview?.status !== 'pending') return false;
      await accept(preview.token, preview.id);
      return true;
    } catch (failure) {
      if (judgeFailure(failure).kind !== 'rights') throw failure;
      // Access rules refuse unknown codes, too: ask the server function whether this one exists.
      const known = codedInvite() ?? (await (await service()).lookUpInviteCode(inviteCode()).catch(() => null));
      if (!known) return false;
      codedInvite.set(null);
      codeIsForAnother.set(true);
      error.set(text().codeForAnother);
      return true;
    }
  }

  async function accept(token: string, inviteId: string): Promise<void> {
    inviteAccepting.set(true);
    clearMessages();
    try {
      const accepted = await (await service()).acceptInviteToken(token, inviteId);
      inviteMessage.set(accepted.kind === 'club' ? text().clubInviteAccepted : text().leagueInviteAccepted);
      await navigateAfterLogin(accepted.leagueId);
    } catch (failure) {
      // A lost connection doesn't mean that the invitation was refused: the caller retries or reports it.
      if (isConnectionLost(failure)) throw failure;
      showError(failureText(failure, text().unknownInviteError));
    } finally {
      inviteAccepting.set(false);
    }
  }

  /** Drops the invitation, to sign in without it. */
  function leaveInvitation(): void {
    if (inviteToken || code || codeIsForAnother()) return window.location.assign('/auth/login');
    codedInvite.set(null);
    inviteCode.set('');
    clearMessages();
    error.set(null);
  }

  return {
    inviteAccepting: inviteAccepting.asReadonly(),
    inviteMessage: inviteMessage.asReadonly(),
    inviteError: inviteError.asReadonly(),
    isInviteUnknown: isInviteUnknown.asReadonly(),
    invitePreview: invitePreview.asReadonly(),
    invitePreviewLoading: invitePreviewLoading.asReadonly(),
    inviteCode: inviteCode.asReadonly(),
    inviteCodeLoading: lookingUp.busy,
    codedInvite: codedInvite.asReadonly(),
    isInvited,
    inviteAlreadyHandled,
    inviteAlreadyAccepted,
    inviteEmailLocked,
    canUseInviteCode,
    getInviteStatusTitle,
    getInviteStatusBody,
    clearMessages,
    onInviteCodeInput,
    useInviteCode,
    loadInvitePreviewIfNeeded,
    ensureInviteEmailMatchesBeforeAuth,
    isCodeForTypedEmail,
    acceptInviteAfterLoginIfNeeded,
    leaveInvitation,
    openInviteApp: () => window.location.assign('/app/home'),
  };
}
