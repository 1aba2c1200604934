import type { AppLanguage } from '../../core/language/app-language';

/** Nobody is asked for a reason in the chat: matches keep this one, in the language of whoever asks for another day. */
export const reasonGivenByChat: Readonly<Record<AppLanguage, string>> = {
  'pt-PT': 'Alteração de data pedida pelo chat.',
  'en-GB': 'Schedule change requested from chat.',
  'es-ES': 'Cambio de fecha solicitado por el chat.',
};

/** What somebody has written stays as it is. */
export const reasonFor = (reader: AppLanguage, stored: string | undefined): string | undefined =>
  stored && Object.values(reasonGivenByChat).includes(stored) ? reasonGivenByChat[reader] : stored;
