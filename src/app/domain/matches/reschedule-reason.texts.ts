import type { AppLanguage, InLanguages } from '../../core/language/app-language';

/** The chat asks for no reason: matches store this one, in the language of the player who requests the change. */
export const reasonGivenByChat: InLanguages<string> = {
  'pt-PT': 'Alteração de data pedida pelo chat.',
  'en-GB': 'Schedule change requested from chat.',
  'es-ES': 'Cambio de fecha solicitado por el chat.',
};

/** Translates `reasonGivenByChat` into the reader's language. Returns any other reason unchanged. */
export const reasonFor = (reader: AppLanguage, stored: string | undefined): string | undefined =>
  stored && Object.values(reasonGivenByChat).includes(stored) ? reasonGivenByChat[reader] : stored;
