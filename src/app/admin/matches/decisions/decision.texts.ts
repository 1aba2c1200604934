import type { AppLanguage } from '../../../core/language/app-language';

const ptPT = {
  matchChatTitlePrefix: 'Jogo',
  cancelLabel: 'Cancelar',
  rejectTitle: 'Recusar resultado?',
  rejectMessage: 'Escreve uma nota curta para explicar o que deve ser corrigido.',
  resultLine: (score: string) => `Resultado: ${score}`,
  notePlaceholder: 'Ex.: O segundo set está trocado.',
  resolveTitle: 'Aceitar resultado em conflito?',
  resolveMessage: 'O conflito será limpo, o resultado será aceite e o jogo ficará fechado.',
  otherLeague: 'Este jogo não pertence à liga ativa. Atualiza a página ou volta a escolher a liga.',
  noteMissing: 'Escreve uma nota antes de recusar o resultado.',
};

const enGB: typeof ptPT = {
  matchChatTitlePrefix: 'Match',
  cancelLabel: 'Cancel',
  rejectTitle: 'Reject result?',
  rejectMessage: 'Write a short note explaining what needs correction.',
  resultLine: (score) => `Result: ${score}`,
  notePlaceholder: 'Example: The second set is reversed.',
  resolveTitle: 'Accept conflicted result?',
  resolveMessage: 'The conflict will be cleared, the result will be accepted, and the match will be finalized.',
  otherLeague: 'This match does not belong to the active league. Refresh the page or select the league again.',
  noteMissing: 'Write a note before rejecting the result.',
};

const esES: typeof ptPT = {
  matchChatTitlePrefix: 'Partido',
  cancelLabel: 'Cancelar',
  rejectTitle: '¿Rechazar resultado?',
  rejectMessage: 'Escribe una nota corta para explicar qué debe corregirse.',
  resultLine: (score) => `Resultado: ${score}`,
  notePlaceholder: 'Ej.: El segundo set está cambiado.',
  resolveTitle: '¿Aceptar resultado en conflicto?',
  resolveMessage: 'El conflicto se limpiará, el resultado será aceptado y el partido quedará cerrado.',
  otherLeague: 'Este partido no pertenece a la liga activa. Actualiza la página o vuelve a elegir la liga.',
  noteMissing: 'Escribe una nota antes de rechazar el resultado.',
};

export const decisionTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
