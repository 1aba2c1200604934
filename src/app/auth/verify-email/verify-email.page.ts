import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { ActivatedRoute, Router, type Params } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { takeAddressAfterSignUp, unfinishedSignUp } from '../../core/session/unfinished-sign-up';
import { failureText } from '../../core/connection/failure-text';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { codeOf } from '../../core/connection/failure.rules';
import { reasonOf } from '../../core/connection/refusal';
import { AppLanguageService } from '../../core/language/app-language.service';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { clock } from '../../core/tools/clock';
import { getLightingPeriod } from '../../core/tools/lighting-period.rules';
import { UserProfileBootstrapService } from '../../core/session/user-profile-bootstrap.service';
import { mailLinkTexts } from '../mail-link.texts';
import { continueAddress } from '../../core/session/continue-address';
import { EntryHeadComponent } from '../entry-head.component';

const secondsBetweenMails = 60;
const continuationNames = ['invite', 'clubInviteId', 'code', 'returnUrl'];

/** Waits for the e-mail verification, then returns to the sign-in page. */
@Component({
  selector: 'app-verify-email',
  imports: [EntryHeadComponent, FeedbackLinesComponent, IonContent],
  templateUrl: './verify-email.page.html',
  styleUrls: ['../auth-page.css', './verify-email.page.css'],
})
export class VerifyEmailPage {
  private readonly auth = inject(FirebaseAuthService);
  private readonly profiles = inject(UserProfileBootstrapService);
  private readonly router = inject(Router);
  private readonly languages = inject(AppLanguageService);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  protected readonly text = computed(() => this.languages.resolve(mailLinkTexts));

  protected readonly email = this.auth.getCurrentFirebaseUser()?.email ?? '';
  protected readonly cooldown = signal(0);
  protected readonly message = signal<string | null>(null);
  protected readonly error = signal<string | null>(null);
  protected readonly resending = oneAtATime(this.error);
  protected readonly checking = oneAtATime(this.error);
  protected readonly lightingPeriod = computed(() => getLightingPeriod(clock.now()));
  protected readonly initialSendFailed = signal(
    this.query.get('initialSend') === 'failed' || unfinishedSignUp(this.email)?.needsMail === true,
  );
  protected readonly canResend = computed(() => !this.resending.busy() && this.cooldown() === 0);
  private cooldownTimer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    if (!this.auth.getCurrentFirebaseUser()) {
      void this.openLogin();
      return;
    }
    const checkOnFocus = () => {
      if (document.visibilityState !== 'visible') return;
      void this.checkVerification(false);
    };
    document.addEventListener('visibilitychange', checkOnFocus);
    window.addEventListener('focus', checkOnFocus);
    inject(DestroyRef).onDestroy(() => {
      document.removeEventListener('visibilitychange', checkOnFocus);
      window.removeEventListener('focus', checkOnFocus);
      clearInterval(this.cooldownTimer);
    });
    void this.checkVerification(this.query.get('confirmed') === '1').then(() => {
      if (this.initialSendFailed()) this.error.set(this.text().initialEmailFailed);
      if (this.query.get('initialSend') === 'needed') void this.sendFirstMail();
    });
  }

  readonly checkNow = () => this.checkVerification(true);

  async resend(): Promise<void> {
    if (!this.canResend()) return;
    const user = this.auth.getCurrentFirebaseUser();
    if (!user) return this.openLogin();
    await this.resending.run(async () => {
      this.message.set(null);
      await this.auth.sendVerificationEmail(user, continueAddress('/auth/verify-email?confirmed=1'));
      this.initialSendFailed.set(false);
      this.message.set(this.text().verificationResent);
      this.startCooldown();
    }, this.getErrorMessage);
  }

  /** Older accounts have never got a mail. The address of the page changes, so that a reload sends no second one. */
  private async sendFirstMail(): Promise<void> {
    if (this.auth.getCurrentFirebaseUser()?.emailVerified !== false) return;
    await this.router.navigate([], { queryParams: this.getContinuationQueryParams(), replaceUrl: true });
    await this.resend();
  }

  async changeAccount(): Promise<void> {
    try {
      await this.auth.signOutCurrentUser();
      await this.openLogin();
    } catch (failure) {
      this.error.set(this.getErrorMessage(failure));
    }
  }

  /**
   * Opens the sign-in page if the address is verified. If not, and if the user says that they have opened the link
   * (`confirmed`), shows an error.
   */
  private async checkVerification(confirmed: boolean): Promise<void> {
    await this.checking.run(async () => {
      const user = await this.auth.reloadCurrentUser(confirmed ? { attempts: 3, delayMs: 500 } : {});
      if (!user) {
        await this.openLogin();
      } else if (user.emailVerified) {
        await this.profiles
          .markEmailVerified(user.uid)
          .catch((failure: unknown) => console.error('Failed to persist verified email metadata:', failure));
        takeAddressAfterSignUp();
        await this.openLogin();
      } else if (confirmed) {
        this.error.set(this.text().notConfirmedYet);
      }
    }, this.getErrorMessage);
  }

  private startCooldown(): void {
    clearInterval(this.cooldownTimer);
    this.cooldown.set(secondsBetweenMails);
    this.cooldownTimer = setInterval(() => {
      this.cooldown.update((seconds) => Math.max(0, seconds - 1));
      if (this.cooldown() === 0) clearInterval(this.cooldownTimer);
    }, 1000);
  }

  private getContinuationQueryParams(): Params {
    const values = continuationNames.map((name) => [name, this.query.get(name)?.trim()] as const);
    return Object.fromEntries(values.filter(([, value]) => value));
  }

  /** Keeps the query parameters, so that an invitation isn't lost. */
  private async openLogin(): Promise<void> {
    await this.router.navigate(['/auth/login'], { queryParams: this.getContinuationQueryParams(), replaceUrl: true });
  }

  private readonly getErrorMessage = (failure: unknown): string => {
    const isTooOften = reasonOf(failure) === 'tooManyMails' || codeOf(failure) === 'auth/too-many-requests';
    if (isTooOften) return this.text().tooManyRequests;
    return failureText(failure, this.text().emailStateError);
  };
}
