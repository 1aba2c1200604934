export const resultApprovalPhrases = [
  'aceitou o resultado submetido',
  'concordou com o resultado submetido',
  'acepto el resultado enviado',
  'accepted the submitted result',
  'agreed with the submitted result',
];

export const resultClosingPhrases = [
  'resultado final validado',
  'final result validated',
  'resultado oficial validado',
  'resultado recusado',
  'resultado rejeitado',
  'resultado rechazado',
  'result rejected',
];

/** The home page also takes the admin section's announcements for a closing. */
export const homeClosingPhrases = [
  'resultado recusado',
  'resultado rejeitado',
  'resultado rechazado',
  'result rejected',
  'resultado final oficial',
  'jogo finalizado',
  'match finalized',
];

export const allPlayersAcceptedResultPhrases = [
  'todos os jogadores aceitaram o resultado',
  'todos los jugadores aceptaron el resultado',
  'all players accepted the result',
];

export const scheduleApprovalPhrases = [
  'aceitou a alteração de calendário',
  'acepto el cambio de calendario',
  'accepted the schedule change',
];

export const adminScheduleValidationPhrases = [
  'administrador da liga confirmou a alteração de calendário',
  'administrador de la liga confirmó el cambio de calendario',
  'league administrator confirmed the schedule change',
];
