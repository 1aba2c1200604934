import type { InLanguages } from '../language/app-language';

const ptPT = {
  invalid: 'Convite inválido.',
  missing: 'Convite não encontrado. Pede um novo ao clube.',
  notPending: 'Este convite já não está pendente.',
  expired: 'Este convite expirou.',
  forAnother: (email: string): string => `Este convite foi enviado para ${email}. Entra com essa conta para o aceitar.`,
  cardMissing: 'Jogador do clube não encontrado para este convite.',
  clubSuspended: 'Este clube está suspenso.',
  signedOut: 'Tens de iniciar sessão antes de aceitar o convite.',
  noEmail: 'A conta autenticada não tem email associado.',
  noEmailAtSignIn: 'O utilizador autenticado não tem email.',
};

const enGB: typeof ptPT = {
  invalid: 'This invitation is not valid.',
  missing: 'Invitation not found. Ask the club for a new one.',
  notPending: 'This invitation is no longer pending.',
  expired: 'This invitation has expired.',
  forAnother: (email) => `This invitation was sent to ${email}. Sign in with that account to accept it.`,
  cardMissing: 'The club has no player for this invitation.',
  clubSuspended: 'This club is suspended.',
  signedOut: 'Sign in to accept the invitation.',
  noEmail: 'Your account has no email address.',
  noEmailAtSignIn: 'Your account has no email address.',
};

const esES: typeof ptPT = {
  invalid: 'Esta invitación no es válida.',
  missing: 'Invitación no encontrada. Pide una nueva al club.',
  notPending: 'Esta invitación ya no está pendiente.',
  expired: 'Esta invitación ha caducado.',
  forAnother: (email) => `Esta invitación se envió a ${email}. Entra con esa cuenta para aceptarla.`,
  cardMissing: 'El club no tiene ningún jugador para esta invitación.',
  clubSuspended: 'Este club está suspendido.',
  signedOut: 'Inicia sesión para aceptar la invitación.',
  noEmail: 'Tu cuenta no tiene un email asociado.',
  noEmailAtSignIn: 'Tu cuenta no tiene un email asociado.',
};

export const inviteRefusals: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
