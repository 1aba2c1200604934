/** The backend's error codes, and the message that a signed-out user sees for each. */
export const refusals = [
  { code: 'permission-denied', reason: 'A tua sessão terminou.' },
  { code: 'aborted', reason: 'mudou entretanto' },
  { code: 'unavailable', reason: 'Sem ligação' },
  { code: 'resource-exhausted', reason: 'O servidor está ocupado.' },
  { code: 'deadline-exceeded', reason: 'não respondeu a tempo' },
  { code: 'internal', reason: 'O servidor está ocupado.' },
] as const;
export type RefusalCode = (typeof refusals)[number]['code'];

export const refusal = (code: string): Error => Object.assign(new Error(code), { name: 'FirebaseError', code });
