import { Location } from '@angular/common';
import { Component, inject, signal, type OnDestroy, type OnInit } from '@angular/core';
import { Meta } from '@angular/platform-browser';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import type { User } from 'firebase/auth';

import { AppLanguageService } from '../../core/language/app-language.service';
import { PlatformAdminService, type SupportSessionRedemption } from '../../core/rights/platform-admin.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import {
  isUsable,
  SupportSessionService,
  type PlatformSupportSession,
} from '../../core/session/support-session.service';
import { uniqueId } from '../../core/tools/unique-id';
import { UserProfileBootstrapService } from '../../core/session/user-profile-bootstrap.service';
import { StaticUiTranslationDirective } from '../../i18n/static-ui/static-ui-translation.directive';
import { getErrorMessage, invalidLink, type SupportEntryStage } from './support-entry.texts';
import { supportedClub } from './supported-club';

/** Opens a support session from its link, in the same window. */
@Component({
  selector: 'app-platform-support-entry',
  imports: [IonContent, StaticUiTranslationDirective],
  templateUrl: './platform-support-entry.page.html',
  styleUrl: './platform-support-entry.page.css',
})
export class PlatformSupportEntryPage implements OnInit, OnDestroy {
  private readonly platform = inject(PlatformAdminService);
  private readonly auth = inject(FirebaseAuthService);
  private readonly support = inject(SupportSessionService);
  private readonly profiles = inject(UserProfileBootstrapService);
  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly router = inject(Router);
  private readonly address = inject(Location);
  private readonly meta = inject(Meta);
  private readonly club = supportedClub();
  readonly translate = inject(AppLanguageService).translate;

  private readonly working = signal(true);
  private readonly failure = signal<string | null>(null);
  readonly loading = this.working.asReadonly();
  readonly error = this.failure.asReadonly();

  private readonly sessionId = (this.route.paramMap.get('sessionId') ?? '').trim();
  /** The result of the code, which works only once. If the sign-in fails afterwards, the next try uses this result. */
  private redeemed: SupportSessionRedemption | undefined;
  /** The id of the request. With the same id, the code works again if the first response got lost. */
  private readonly requestId = uniqueId();
  private stage: SupportEntryStage = 'initial';

  ngOnInit(): void {
    // The URL may contain the code: keep it out of the `Referer` header.
    this.meta.addTag({ name: 'referrer', content: 'no-referrer' });
    void this.openSupportSession();
  }

  ngOnDestroy(): void {
    this.meta.removeTag('name="referrer"');
  }

  retry(): void {
    void this.openSupportSession();
  }

  async useAnotherAccount(): Promise<void> {
    await this.auth.signOutCurrentUser().catch(() => undefined);
    await this.goToLogin();
  }

  async openSupportSession(): Promise<void> {
    this.working.set(true);
    this.failure.set(null);
    this.stage = 'initial';
    try {
      if (this.sessionId) await this.enter();
      else this.failure.set(invalidLink(this.translate));
    } catch (error) {
      if (!this.reusableSession()) this.support.clear();
      this.club.clearPersistedAppContext();
      this.failure.set(getErrorMessage(error, this.stage, this.translate));
    } finally {
      this.working.set(false);
    }
  }

  private async enter(): Promise<void> {
    const code = this.handoffCode();
    let session = this.reusableSession();
    let user = this.auth.getCurrentFirebaseUser() ?? (await this.auth.waitForInitialAuthUser());
    if (code && !session) {
      user = await this.redeem(code);
      session = this.support.session();
    }
    if (!user) return this.goToLogin();
    // If this window already has a support session, validate it first. Otherwise, prepare the user's profile first.
    if (session) session = await this.validate();
    this.stage = 'bootstrap-profile';
    await this.profiles.bootstrapFromFirebaseUser(user);
    session ??= await this.validate();
    this.stage = 'load-club';
    await this.club.open();
    await this.router.navigateByUrl('/app/admin', { replaceUrl: true });
  }

  private async redeem(code: string): Promise<User> {
    this.stage = 'redeem';
    this.redeemed ??= await this.platform.redeemSupportSession({
      sessionId: this.sessionId,
      handoffCode: code,
      requestId: this.requestId,
    });
    this.stage = 'authenticate';
    const { user } = await this.auth.signInWithSupportToken(this.redeemed.customToken);
    const refreshed = await this.auth.refreshAccessToken(user);
    this.support.activate(this.redeemed.session);
    this.redeemed = undefined;
    this.address.replaceState(`/support/${encodeURIComponent(this.sessionId)}`);
    return refreshed;
  }

  private async validate(): Promise<PlatformSupportSession> {
    this.stage = 'validate-session';
    const session = await this.platform.getSupportSession(this.sessionId);
    this.support.activate(session);
    return session;
  }

  private reusableSession(): PlatformSupportSession | null {
    const session = this.support.session();
    return session?.id === this.sessionId && isUsable(session) ? session : null;
  }

  private handoffCode(): string {
    const { paramMap, queryParamMap, fragment } = this.route;
    return (paramMap.get('handoffCode') ?? queryParamMap.get('handoff') ?? fragment ?? '').trim();
  }

  private async goToLogin(): Promise<void> {
    const here = this.address.path(true);
    const returnUrl = here.startsWith('/support/') ? here : `/support/${encodeURIComponent(this.sessionId)}`;
    await this.router.navigate(['/auth/login'], { queryParams: { returnUrl }, replaceUrl: true });
  }
}
