import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, Injector, runInInjectionContext } from '@angular/core';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { FETCH_HOME } from '../../core/start/fetch-home';
import { AnswerDirective } from '../../shared/answer.directive';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { FieldComponent } from '../../shared/field.component';
import { GenderSelectComponent } from '../../shared/gender-select.component';
import { EntryHeadComponent } from '../entry-head.component';
import { PasswordStrengthComponent } from '../../shared/password-strength.component';
import { ValueDirective } from '../../shared/value.directive';
import { invitationTopic } from './invitation.topic';
import { loginFormTopic, type AuthMode } from './login-form.topic';
import { readLoginQuery } from './login.rules';
import type { PostLogin } from './post-login';
import { signInTopic } from './sign-in.topic';

@Component({
  selector: 'app-login',
  imports: [
    AnswerDirective,
    EntryHeadComponent,
    FeedbackLinesComponent,
    FieldComponent,
    GenderSelectComponent,
    IonContent,
    NgTemplateOutlet,
    PasswordStrengthComponent,
    RouterLink,
    ValueDirective,
  ],
  templateUrl: './login.page.html',
  styleUrl: './login.page.css',
})
export class LoginPage {
  private readonly injector = inject(Injector);
  protected readonly query = readLoginQuery(inject(ActivatedRoute).snapshot.queryParamMap);

  protected readonly form = loginFormTopic(this.query.inviteToken ? 'sign-up' : 'sign-in');
  protected readonly invitation = invitationTopic(
    this.query,
    this.form,
    (leagueId) => this.navigateAfterLogin(leagueId),
    () => this.account.openVerification({ initialSend: 'needed' }),
  );
  protected readonly account = signInTopic(this.query, this.form, this.invitation, {
    prepare: () => this.afterLogin().then((postLogin) => postLogin.claimAhead()),
    navigate: () => this.navigateAfterLogin(),
  });
  private readonly fetchHome = inject(FETCH_HOME);
  private postLogin: Promise<PostLogin> | undefined;

  /** Whether the invitation can be accepted. An ended or unknown invitation must not lead to a new account. */
  protected readonly canAccept = computed(
    () => !this.invitation.inviteAlreadyHandled() && !this.invitation.isInviteUnknown(),
  );
  /** Before an invitation is found, the error is shown beside the code field. */
  protected readonly invitationFailure = computed(() =>
    this.invitation.invitePreview() || this.invitation.codedInvite() ? this.invitation.inviteError() : null,
  );
  /** The message above the button. */
  protected readonly answer = computed(() => {
    const { inviteAccepting, inviteMessage } = this.invitation;
    if (inviteAccepting()) return this.form.text().acceptingInvite;
    return inviteMessage() ?? this.invitationFailure() ?? this.form.success() ?? this.form.error();
  });

  constructor() {
    void this.account.initialize();
  }

  setAuthMode(mode: AuthMode): void {
    this.form.authMode.set(mode);
    this.form.error.set(null);
    this.form.success.set(null);
    this.invitation.clearMessages();
  }

  async navigateAfterLogin(preferredLeagueId = ''): Promise<void> {
    await (await this.afterLogin()).navigateAfterLogin(preferredLeagueId);
  }

  private afterLogin(): Promise<PostLogin> {
    this.postLogin ??= import('./post-login').then(({ postLogin }) =>
      runInInjectionContext(this.injector, () => postLogin(this.query.returnUrl)),
    );
    this.postLogin.catch(() => (this.postLogin = undefined));
    return this.postLogin;
  }

  protected prepare(): void {
    this.fetchHome();
    import('./post-login').catch(() => undefined);
  }

  protected submit(event: Event): void {
    event.preventDefault();
    if (this.account.authSubmitDisabled()) return;
    void (this.form.authMode() === 'sign-in' ? this.account.signIn() : this.account.signUp());
  }
}
