import { inject, Injector } from '@angular/core';
import { Router } from '@angular/router';

import { AppLanguageService } from '../core/language/app-language.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { ChatService } from '../domain/chat/chat.service';
import { chatScoreLabel } from '../domain/match-workflow/messages/message-parts.rules';
import { MatchResultFlowService } from '../domain/matches/match-result-flow.service';
import { PushNotificationService } from '../domain/push/push-notification.service';
import { DialogsService } from './dialogs.service';
import { KeptInputService } from '../core/session/kept-input';
import { signOutTexts } from './sign-out.texts';

/**
 * Returns a function that signs the user out. It asks first if results or messages are not sent yet, or the input in a
 * form is not saved, and returns false if the user stays. The order of the steps matters: the push token can only be
 * removed while the user is signed in.
 */
export function signOutOperation(): () => Promise<boolean> {
  const push = inject(PushNotificationService);
  const auth = inject(FirebaseAuthService);
  const users = inject(CurrentUserService);
  const leagues = inject(LeagueContextService);
  const router = inject(Router);
  const dialogs = inject(DialogsService);
  const languages = inject(AppLanguageService);
  const inputs = inject(KeptInputService);
  const injector = inject(Injector);

  async function mayLeaveUnsent(): Promise<boolean> {
    const results = injector.get(MatchResultFlowService).unsent.sent();
    const messages = injector.get(ChatService).unsent.sent();
    const isSent = results.length + messages.length === 0;
    const hasInput = inputs.names().length > 0;
    if (isSent && !hasInput) return true;
    const texts = languages.resolve(signOutTexts);
    const unsent = (areLost: boolean, outcome: string): string => {
      const [scores, count] = [
        results.filter(({ isLoose = false }) => isLoose === areLost),
        messages.filter(({ isLoose = false }) => isLoose === areLost).length,
      ];
      const lines = [
        ...scores.map(({ score }) => texts.result(chatScoreLabel(score))),
        ...(count > 0 ? [texts.messages(count)] : []),
      ];
      return lines.length > 0 ? [...lines, '', outcome].join('\n') : '';
    };
    return dialogs.confirm({
      heading: isSent ? texts.notSaved : texts.notSent,
      message: [unsent(false, texts.sentLater), unsent(true, texts.lost), hasInput ? texts.inputGoes : '']
        .filter(Boolean)
        .join('\n\n'),
      confirm: texts.signOut,
      cancel: texts.cancel,
    });
  }

  return async () => {
    if (!(await mayLeaveUnsent())) return false;
    await push.prepareForSignOut();
    await auth.signOutCurrentUser();
    inputs.forget();
    users.clearCurrentUser();
    leagues.clearSelectedLeague();
    await router.navigateByUrl('/auth/login');
    return true;
  };
}
