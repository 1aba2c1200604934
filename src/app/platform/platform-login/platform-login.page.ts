import { Component, computed, inject, signal, type OnInit } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import type { User } from 'firebase/auth';

import { AppLanguageService } from '../../core/language/app-language.service';
import { judgeFailure } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { StaticUiTranslationDirective } from '../../i18n/static-ui/static-ui-translation.directive';
import { BrandWordmarkComponent } from '../../shared/brand-wordmark.component';
import { ValueDirective } from '../../shared/value.directive';
import { readFailure } from '../shared/platform-failure.rules';
import { typedText } from '../shared/typed-text';

const shortestPassword = 6;

/** The sign-in of platform admins. Their accounts have a claim that is set outside the app. */
@Component({
  selector: 'app-platform-login',
  imports: [PhrasePipe, BrandWordmarkComponent, IonContent, StaticUiTranslationDirective, ValueDirective],
  templateUrl: './platform-login.page.html',
  styleUrl: './platform-login.page.css',
})
export class PlatformLoginPage implements OnInit {
  private readonly auth = inject(FirebaseAuthService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  readonly translate = inject(AppLanguageService).translate;

  private readonly typedEmail = signal('');
  private readonly typedPassword = signal('');
  private readonly failure = signal<string | null>(null);
  private readonly signingIn = oneAtATime(this.failure);
  private readonly refusedEmail = signal('');

  readonly email = this.typedEmail.asReadonly();
  readonly password = this.typedPassword.asReadonly();
  readonly loading = this.signingIn.busy;
  readonly error = this.failure.asReadonly();
  /** The address of a signed-in user who isn't a platform admin. */
  readonly signedInEmail = this.refusedEmail.asReadonly();
  readonly canSubmit = computed(
    () => this.email().trim() !== '' && this.password().length >= shortestPassword && !this.loading(),
  );

  async ngOnInit(): Promise<void> {
    if (this.route.snapshot.queryParamMap.get('denied') === '1') this.failure.set(this.refusal());
    const user = await this.auth.waitForInitialAuthUser();
    if (!user) return;
    this.refusedEmail.set(user.email ?? '');
    try {
      if (await isPlatformAdmin(user)) await this.openClubs();
    } catch {
      this.failure.set(
        this.translate(
          'Não foi possível validar a sessão atual.',
          'Could not validate the current session.',
          'No se pudo validar la sesión actual.',
        ),
      );
    }
  }

  onEmailInput(event: Event): void {
    this.typedEmail.set(typedText(event));
    this.failure.set(null);
  }

  onPasswordInput(event: Event): void {
    this.typedPassword.set(typedText(event));
    this.failure.set(null);
  }

  async signIn(): Promise<void> {
    if (!this.canSubmit()) return;
    await this.signingIn.run(
      async () => {
        const { user } = await this.auth.signInWithEmailPassword(this.email().trim(), this.password());
        if (await isPlatformAdmin(user)) {
          await this.openClubs();
        } else {
          this.refusedEmail.set(user.email ?? '');
          this.failure.set(this.refusal());
        }
      },
      (error) => this.getErrorMessage(error),
    );
  }

  async signOut(): Promise<void> {
    try {
      await this.auth.signOutCurrentUser();
    } catch {
      // The sign-out button stays visible, so that the user can try again.
      return;
    }
    this.refusedEmail.set('');
    this.failure.set(null);
  }

  getErrorMessage(error: unknown): string {
    const { code } = readFailure(error);
    // The server has not checked the password, so don't call it wrong.
    if (['connection', 'download'].includes(judgeFailure(error).kind)) return failureText(error);
    if (code.includes('invalid-credential') || code.includes('wrong-password')) {
      return this.translate(
        'Email ou password incorretos.',
        'Incorrect email or password.',
        'Email o contraseña incorrectos.',
      );
    }
    if (code.includes('too-many-requests')) {
      return this.translate(
        'Foram feitas demasiadas tentativas. Tenta novamente mais tarde.',
        'Too many attempts were made. Try again later.',
        'Se han realizado demasiados intentos. Inténtalo de nuevo más tarde.',
      );
    }
    return this.translate(
      'Não foi possível iniciar sessão. Confirma os dados e tenta novamente.',
      'Could not sign in. Check your details and try again.',
      'No se pudo iniciar sesión. Comprueba los datos e inténtalo de nuevo.',
    );
  }

  private refusal(): string {
    return this.translate(
      'Esta conta não tem acesso à administração da plataforma.',
      'This account does not have access to platform administration.',
      'Esta cuenta no tiene acceso a la administración de la plataforma.',
    );
  }

  private async openClubs(): Promise<void> {
    await this.router.navigateByUrl('/platform/clubs', { replaceUrl: true });
  }
}

async function isPlatformAdmin(user: User): Promise<boolean> {
  return (await user.getIdTokenResult(true)).claims['platformRole'] === 'platform_super_admin';
}
