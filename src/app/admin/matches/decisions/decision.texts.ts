/*
 * Holds the wording for deciding on results in three languages: the rejection dialog, its errors
 * and the title prefix of a match chat. Callers pick an object by language code and read the texts
 * by key.
 */
import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  matchChatTitlePrefix: 'Jogo',
  cancelLabel: 'Cancelar',
  rejectTitle: 'Recusar resultado?',
  rejectMessage: 'Escreve uma nota curta para explicar o que deve ser corrigido.',
  notePlaceholder: 'Ex.: O segundo set está trocado.',
  otherLeague: 'Este jogo não pertence à liga ativa. Atualiza a página ou volta a escolher a liga.',
  noteMissing: 'Escreve uma nota antes de recusar o resultado.',
};

/**
 * Typed after the Portuguese object, so a key missing here or misspelt fails to compile. The
 * values are plain strings and may differ freely.
 */
const enGB: typeof ptPT = {
  matchChatTitlePrefix: 'Match',
  cancelLabel: 'Cancel',
  rejectTitle: 'Reject result?',
  rejectMessage: 'Write a short note explaining what needs correction.',
  notePlaceholder: 'Example: The second set is reversed.',
  otherLeague: 'This match does not belong to the active league. Refresh the page or select the league again.',
  noteMissing: 'Write a note before rejecting the result.',
};

const esES: typeof ptPT = {
  matchChatTitlePrefix: 'Partido',
  cancelLabel: 'Cancelar',
  rejectTitle: '¿Rechazar resultado?',
  rejectMessage: 'Escribe una nota corta para explicar qué debe corregirse.',
  notePlaceholder: 'Ej.: El segundo set está cambiado.',
  otherLeague: 'Este partido no pertenece a la liga activa. Actualiza la página o vuelve a elegir la liga.',
  noteMissing: 'Escribe una nota antes de rechazar el resultado.',
};

/**
 * A new text has to be added to all three objects before this compiles.
 */
export const decisionTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
