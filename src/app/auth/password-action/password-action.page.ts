import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { codeOf, mayHaveHappened } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import { AppLanguageService } from '../../core/language/app-language.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { getPasswordStrength } from '../../core/session/password-strength.rules';
import { takeAddressAfterSignUp } from '../../core/session/unfinished-sign-up';
import { UserProfileBootstrapService } from '../../core/session/user-profile-bootstrap.service';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { FieldComponent } from '../../shared/field.component';
import { mailLinkTexts, type MailLinkTexts } from '../mail-link.texts';
import { EntryHeadComponent } from '../entry-head.component';
import { PasswordStrengthComponent, strengthLabel } from '../../shared/password-strength.component';
import { ValueDirective } from '../../shared/value.directive';

const modes = ['resetPassword', 'verifyEmail', 'recoverEmail', 'verifyAndChangeEmail'] as const;
type ActionMode = (typeof modes)[number];

const errors: readonly (readonly [code: string, text: keyof MailLinkTexts])[] = [
  ['expired-action-code', 'expiredActionCode'],
  ['invalid-action-code', 'invalidActionCode'],
  ['weak-password', 'weakPasswordRule'],
  ['user-disabled', 'disabledAccount'],
  ['user-not-found', 'unavailableAccount'],
];

/** Completes the links of account mails: sets a new password, or confirms or restores an email address. */
@Component({
  selector: 'app-password-action',
  imports: [
    EntryHeadComponent,
    FeedbackLinesComponent,
    FieldComponent,
    IonContent,
    PasswordStrengthComponent,
    ValueDirective,
  ],
  templateUrl: './password-action.page.html',
  styleUrls: ['../auth-page.css', './password-action.page.css'],
})
export class PasswordActionPage {
  private readonly auth = inject(FirebaseAuthService);
  private readonly profiles = inject(UserProfileBootstrapService);
  private readonly router = inject(Router);
  private readonly languages = inject(AppLanguageService);
  protected readonly text = computed(() => this.languages.resolve(mailLinkTexts));

  readonly state = signal<'checking' | 'ready' | 'saving' | 'success' | 'error'>('checking');
  protected readonly email = signal('');
  protected readonly password = signal('');
  protected readonly confirmPassword = signal('');
  protected readonly error = signal<string | null>(null);
  protected readonly errorTitle = signal(this.text().actionFailed);
  protected readonly checking = signal({ title: this.text().checkingLink, message: this.text().checkingLinkBody });
  protected readonly success = signal({ title: '', message: '' });
  private code = '';
  private mode: ActionMode | undefined;
  private answerWasLost = false;

  protected readonly passwordStrength = computed(() => getPasswordStrength(this.password()));
  protected readonly strengthLabel = computed(() => strengthLabel(this.text(), this.passwordStrength().tone));
  protected readonly criteria = computed(() => {
    const strength = this.passwordStrength();
    const text = this.text();
    return [
      { label: text.minimumEight, met: strength.hasMinimumLength },
      { label: text.oneLowercase, met: strength.hasLowercase },
      { label: text.oneUppercase, met: strength.hasUppercase },
      { label: text.oneNumber, met: strength.hasNumber },
      { label: text.symbolRecommended, met: strength.hasSymbol },
    ];
  });
  protected readonly passwordsDiffer = computed(
    () => this.confirmPassword() !== '' && this.confirmPassword() !== this.password(),
  );
  protected readonly canSubmit = computed(
    () => this.state() === 'ready' && this.passwordStrength().acceptable && this.password() === this.confirmPassword(),
  );

  constructor() {
    const query = inject(ActivatedRoute).snapshot.queryParamMap;
    void this.open(query.get('mode')?.trim() ?? '', query.get('oobCode')?.trim() ?? '');
  }

  async savePassword(): Promise<void> {
    if (!this.canSubmit()) return;
    this.state.set('saving');
    this.error.set(null);
    try {
      await this.auth.confirmPasswordReset(this.code, this.password());
      this.code = '';
      this.password.set('');
      this.confirmPassword.set('');
      this.succeed(this.text().passwordChanged, this.text().passwordChangedBody);
    } catch (failure) {
      if (this.answerWasLost && isUsedUp(failure) && (await this.opensAccount())) {
        this.succeed(this.text().passwordChanged, this.text().passwordChangedBody);
        return;
      }
      this.answerWasLost = mayHaveHappened(failure);
      this.error.set(this.getErrorMessage(failure));
      // While the link is valid, the form stays for another try.
      this.state.set(isUsedUp(failure) ? 'error' : 'ready');
    }
  }

  /** Whether the new password already works, because an earlier attempt succeeded although its response got lost. */
  private opensAccount(): Promise<boolean> {
    return this.auth.signInWithEmailPassword(this.email(), this.password()).then(
      () => true,
      () => false,
    );
  }

  async openLogin(): Promise<void> {
    const address = this.mode === 'verifyEmail' && this.state() === 'success' ? takeAddressAfterSignUp() : undefined;
    await this.router.navigateByUrl(address ?? '/auth/login', { replaceUrl: true });
  }

  private async open(wantedMode: string, code: string): Promise<void> {
    const mode = modes.find((known) => known === wantedMode);
    if (!mode || !code) {
      this.showError(this.text().invalidPasswordLink);
      return;
    }
    this.code = code;
    this.mode = mode;
    await this.tryLink(mode, code);
  }

  protected readonly canTryAgain = signal(false);
  protected readonly tryAgain = () => (this.mode ? this.tryLink(this.mode, this.code) : undefined);

  private async tryLink(mode: ActionMode, code: string): Promise<void> {
    this.state.set('checking');
    this.error.set(null);
    try {
      if (mode === 'resetPassword') {
        this.email.set(await this.auth.verifyPasswordResetCode(code));
        this.state.set('ready');
      } else {
        await this.completeEmailAction(mode);
      }
    } catch (failure) {
      if (mode === 'verifyEmail' && codeOf(failure).includes('invalid-action-code')) return this.explainSecondTap();
      this.showError(this.getErrorMessage(failure));
      this.canTryAgain.set(!isUsedUp(failure));
    }
  }

  /**
   * The first tap on the link has probably verified the address. Only known if the user is signed in here, and the link
   * may have been for another account.
   */
  private async explainSecondTap(): Promise<void> {
    await this.auth.waitForInitialAuthUser();
    const user = await this.auth.reloadCurrentUser().catch(() => null);
    const { alreadyVerifiedBody, usedVerification, usedVerificationBody } = this.text();
    if (user?.emailVerified) return this.succeed(usedVerification, alreadyVerifiedBody(user.email ?? ''));
    this.errorTitle.set(usedVerification);
    this.showError(usedVerificationBody);
  }

  private async completeEmailAction(mode: Exclude<ActionMode, 'resetPassword'>): Promise<void> {
    const text = this.text();
    this.checking.set({
      title: mode === 'verifyEmail' ? text.verifyingEmail : text.confirmingChange,
      message: text.validatingProtectedLink,
    });
    const { data } = await this.auth.checkEmailActionCode(this.code);
    await this.auth.applyEmailActionCode(this.code);
    this.code = '';
    await this.refreshSignedInUser(mode);
    const outcomes: Record<typeof mode, readonly [title: string, message: string]> = {
      verifyEmail: [text.emailVerified, text.emailVerifiedBody],
      recoverEmail: [
        text.emailRecovered,
        data.email ? text.emailRecoveredBody(data.email) : text.previousEmailRecoveredBody,
      ],
      verifyAndChangeEmail: [text.newEmailConfirmed, text.newEmailConfirmedBody],
    };
    this.succeed(...outcomes[mode]);
  }

  /** Updates the signed-in user. Failures are only logged, because the action of the link has already succeeded. */
  private async refreshSignedInUser(mode: ActionMode): Promise<void> {
    try {
      const user = await this.auth.reloadCurrentUser();
      if (mode === 'verifyEmail' && user?.emailVerified) await this.profiles.markEmailVerified(user.uid);
    } catch (failure) {
      console.warn('Failed to refresh the signed-in user after an e-mail action:', failure);
    }
  }

  private succeed(title: string, message: string): void {
    this.success.set({ title, message });
    this.state.set('success');
  }

  private showError(message: string): void {
    this.error.set(message);
    this.state.set('error');
  }

  private getErrorMessage(failure: unknown): string {
    // The known text is about passwords.
    const hasExpired = codeOf(failure).includes('expired-action-code');
    if (hasExpired && this.mode !== 'resetPassword') return this.text().expiredEmailLink;
    const known = errors.find(([part]) => codeOf(failure).includes(part));
    return known ? (this.text()[known[1]] as string) : failureText(failure, this.text().actionValidationError);
  }
}

/** Whether the link can't be used again. */
const isUsedUp = (failure: unknown): boolean => /action-code|user-disabled|user-not-found/.test(codeOf(failure));
