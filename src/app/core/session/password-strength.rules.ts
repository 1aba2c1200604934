export interface PasswordStrength {
  /** 0 to 6. */
  readonly score: number;
  readonly tone: 'empty' | 'weak' | 'medium' | 'strong';
  readonly label: string;
  readonly acceptable: boolean;
  readonly hasMinimumLength: boolean;
  readonly hasLowercase: boolean;
  readonly hasUppercase: boolean;
  readonly hasNumber: boolean;
  readonly hasSymbol: boolean;
}

const labels: Record<PasswordStrength['tone'], string> = {
  empty: 'Por avaliar',
  weak: 'Fraca',
  medium: 'Média',
  strong: 'Forte',
};

export function getPasswordStrength(password: string): PasswordStrength {
  const found = {
    hasMinimumLength: password.length >= 8,
    hasLowercase: /[a-z]/.test(password),
    hasUppercase: /[A-Z]/.test(password),
    hasNumber: /[0-9]/.test(password),
    hasSymbol: /[^A-Za-z0-9\s]/.test(password),
  };
  const score = [...Object.values(found), password.length >= 12].filter(Boolean).length;
  const tone = password === '' ? 'empty' : toneOf(score);
  return {
    ...found,
    score,
    tone,
    label: labels[tone],
    acceptable: found.hasMinimumLength && found.hasLowercase && found.hasUppercase && found.hasNumber,
  };
}

function toneOf(score: number): PasswordStrength['tone'] {
  if (score >= 5) return 'strong';
  return score === 4 ? 'medium' : 'weak';
}
