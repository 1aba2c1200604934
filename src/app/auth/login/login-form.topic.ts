import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { AppLanguageService } from '../../core/language/app-language.service';
import type { UserGender } from '../../core/data/people/user-profile.record';
import { getPasswordStrength } from '../../core/session/password-strength.rules';
import { authTexts } from '../auth.texts';
import { strengthLabel } from '../../shared/password-strength.component';

export type AuthMode = 'sign-in' | 'sign-up';
export type LoginFormTopic = ReturnType<typeof loginFormTopic>;

export function loginFormTopic(startMode: AuthMode) {
  const languages = inject(AppLanguageService);
  const text = computed(() => languages.resolve(authTexts));

  const authMode = signal<AuthMode>(startMode);
  const name = signal('');
  const nickname = signal('');
  const gender = signal<UserGender>('unspecified');
  const email = signal('');
  const password = signal('');
  const confirmPassword = signal('');

  const error = signal<string | null>(null);
  const success = signal<string | null>(null);
  const { busy: loading, run } = oneAtATime(error);

  const passwordStrength = computed(() => getPasswordStrength(password()));
  const getPasswordStrengthLabel = computed(() => strengthLabel(text(), passwordStrength().tone));

  const isComplete = computed(() => {
    if (!email().trim() || !password().trim()) return false;
    if (authMode() === 'sign-in') return true;
    return name().trim() !== '' && passwordStrength().acceptable && confirmPassword() === password();
  });
  const passwordsDiffer = computed(() => confirmPassword() !== '' && confirmPassword() !== password());
  const canResetPassword = computed(() => email().trim() !== '');

  return {
    text,
    authMode,
    name,
    nickname,
    gender,
    email,
    password,
    confirmPassword,
    loading,
    run,
    error,
    success,
    passwordStrength,
    getPasswordStrengthLabel,
    isComplete,
    passwordsDiffer,
    canResetPassword,
  };
}
