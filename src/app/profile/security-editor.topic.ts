import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../core/connection/one-at-a-time';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { getPasswordStrength } from '../core/session/password-strength.rules';
import { emailKey } from '../core/names/text-keys';
import { continueAddress } from '../core/session/continue-address';
import type { ProfileSceneTopic } from './profile-scene.topic';
import { getSecurityErrorMessage, isEmailAddress } from './profile.rules';

export type SecurityAction = 'password' | 'email';

const untouched = { currentPassword: '', newPassword: '', confirmPassword: '', newEmail: '' };

export type SecurityEditorTopic = ReturnType<typeof securityEditorTopic>;

/** Changes the password or the e-mail address, confirmed with the current password. */
export function securityEditorTopic({ currentUser, perUser, texts }: ProfileSceneTopic) {
  const auth = inject(FirebaseAuthService);

  const securityEditorOpen = perUser(() => false);
  const securityAction = signal<SecurityAction>('password');
  const securityMessage = perUser((): string | null => null);
  const securityError = perUser((): string | null => null);
  const saving = oneAtATime(securityError);
  const typed = perUser(() => untouched);

  const securityPasswordStrength = computed(() => getPasswordStrength(typed().newPassword));
  const getLocalizedPasswordStrengthLabel = computed(() => {
    const labels = {
      empty: texts().passwordStrengthEmpty,
      weak: texts().passwordStrengthWeak,
      medium: texts().passwordStrengthMedium,
      strong: texts().passwordStrengthStrong,
    };
    return labels[securityPasswordStrength().tone];
  });
  const passwordsDiffer = computed(
    () => typed().confirmPassword !== '' && typed().confirmPassword !== typed().newPassword,
  );
  const canSaveSecurityChange = computed(() => {
    const { currentPassword, newPassword, confirmPassword, newEmail } = typed();
    if (saving.busy() || !currentPassword) return false;
    if (securityAction() === 'password') {
      return securityPasswordStrength().acceptable && newPassword === confirmPassword;
    }
    const email = emailKey(newEmail);
    return isEmailAddress(email) && email !== currentUser()?.email;
  });

  function clearOutcome(): void {
    securityMessage.set(null);
    securityError.set(null);
  }

  function openSecurityEditor(action: SecurityAction): void {
    securityAction.set(action);
    typed.set(untouched);
    clearOutcome();
    securityEditorOpen.set(true);
  }

  function onSecurityInput(changes: Partial<typeof untouched>): void {
    typed.update((before) => ({ ...before, ...changes }));
    securityError.set(null);
  }

  async function saveSecurityChange(): Promise<void> {
    if (!canSaveSecurityChange()) return;
    const { currentPassword, newPassword, newEmail } = typed();
    await saving.run(
      async () => {
        clearOutcome();
        if (securityAction() === 'password') {
          await auth.updateCurrentUserPassword(currentPassword, newPassword);
          securityMessage.set('A password foi alterada com sucesso.');
        } else {
          await auth.requestCurrentUserEmailChange(currentPassword, newEmail, continueAddress('/auth/login'));
          securityMessage.set(
            'Enviámos uma confirmação para o novo email. O endereço só muda depois de abrires essa ligação.',
          );
        }
        typed.set(untouched);
      },
      (failure) => getSecurityErrorMessage(failure, texts()),
    );
  }

  return {
    securityEditorOpen: securityEditorOpen.asReadonly(),
    securityAction: securityAction.asReadonly(),
    securitySaving: saving.busy,
    securityMessage: securityMessage.asReadonly(),
    securityError: securityError.asReadonly(),
    typed: typed.asReadonly(),
    securityPasswordStrength,
    getLocalizedPasswordStrengthLabel,
    passwordsDiffer,
    canSaveSecurityChange,
    openSecurityEditor,
    closeSecurityEditor: (): void => securityEditorOpen.set(false),
    onSecurityInput,
    saveSecurityChange,
  };
}
