import type { AppLanguage } from '../../core/language/app-language';

/** More texts of the match page, such as sentences with names, points or times. */
const ptPT = {
  close: 'Fechar',
  back: 'Voltar',
  overdue: (duration: string) => `Atrasado há ${duration}`,
  underAMinute: 'menos de 1 min',
  conflict: (reason: string) => `Este jogo foi marcado em conflito${reason && ` por: ${reason}`}.`,
  dateOpen: 'Data por definir',
  timeOpen: 'Hora por definir',
  courtOpen: 'Campo por definir',
  door: (code: string) => `Porta · ${code}`,

  aPlayer: 'Um jogador',
  submittedBy: (name: string) => `${name} submeteu o resultado`,
  confirmQuestion: 'Confirmas?',
  notRight: 'Não está certo',
  notRightHint: 'Se não está certo, escreve no chat do jogo o que deve ser corrigido.',
  unsentResult: (score: string) => `O teu resultado ${score} ainda não foi enviado.`,
  unfinishedResult: (score: string) => `O teu resultado ${score} não está completo: assim não pode ser enviado.`,
  changeResult: 'Alterar',
  discardResult: 'Descartar',
  noLongerPlays: 'Já não jogas este jogo.',
  acceptedBefore: 'Já aceitaste este resultado.',
  accepted: 'Resultado aceite. A administração consegue ver a tua confirmação no chat do jogo.',
  rejectionNeedsNote: 'Escreve uma nota para recusares o resultado.',

  openingChat: 'A abrir...',
  viewHistory: 'Ver histórico',
  openChat: 'Abrir chat',
  createChat: 'Criar chat',
  chatUnavailable: 'Não foi possível abrir o chat deste jogo.',

  substituteAssigned: 'Substituto registado',
  substituteRequested: 'Pedido de substituto',
  replaces: (substitute: string, replaced: string) => `${substitute} substitui ${replaced}.`,
  askedForSubstitute: (replaced: string) => `${replaced} pediu substituto.`,
  needsSubstitute: (replaced: string) => `É preciso um substituto para ${replaced}.`,
  partnerMustAdd: (partner: string) => `${partner} deve adicionar o substituto.`,
  guestScoring: (replaced: string, substitute: string) =>
    `${replaced} fica com 0 pontos. ${substitute} joga como convidado e não pontua.`,
  pointsUnlessReplaced: (name: string) => `Enquanto ninguém for escolhido, ${name} joga e pontua.`,
  zeroWhenClosed: (replaced: string) => `${replaced} fica marcado para 0 pontos quando o jogo for fechado.`,

  requestedDate: 'Nova data pedida',
  playersAccepted: (count: number, all: number) => `${count}/${all} jogadores aceitaram`,

  impactTitle: 'Impacto na classificação',
  impactApplied: 'Pontuação aplicada a este jogo finalizado.',
  impactPreview: 'Pré-visualização antes de fechar o resultado.',
  roles: { regular: 'Pontua', replaced: 'Substituído', substitute: 'Substituto' },
  guest: 'Convidado',
  breakdown: (presence: string, sets: string, adjustments: string) =>
    `Presença ${presence} · Sets ${sets} · Ajustes ${adjustments}`,
  games: (won: number, lost: number, difference: string) => `Jogos ${won}-${lost} · Dif. ${difference}`,

  noFreeCourt: 'Sem campo livre a essa hora',
  nothingChanged: 'Ainda não mudaste nada, por isso não há nada para guardar.',
  announce: 'Publicar aviso no chat',
  preview: 'Pré-visualização',
  announcement: {
    posted: 'Mensagem publicada no chat do jogo.',
    skipped: 'Aviso do chat não publicado por opção do admin.',
    failed: 'Não foi possível publicar a mensagem no chat.',
  },
};

const enGB: typeof ptPT = {
  close: 'Close',
  back: 'Back',
  overdue: (duration) => `Overdue for ${duration}`,
  underAMinute: 'less than 1 min',
  conflict: (reason) => `This match was marked as a conflict${reason && ` because: ${reason}`}.`,
  dateOpen: 'Date to be confirmed',
  timeOpen: 'Time to be confirmed',
  courtOpen: 'Court to be confirmed',
  door: (code) => `Door · ${code}`,

  aPlayer: 'A player',
  submittedBy: (name) => `${name} submitted the result`,
  confirmQuestion: 'Confirm?',
  notRight: 'That’s not right',
  notRightHint: 'If it’s not right, write in the match chat what needs correcting.',
  unsentResult: (score) => `Your result ${score} has not been sent yet.`,
  unfinishedResult: (score) => `Your result ${score} is not complete: it can’t be sent like this.`,
  changeResult: 'Change',
  discardResult: 'Discard',
  noLongerPlays: 'You no longer play this match.',
  acceptedBefore: 'You already accepted this result.',
  accepted: 'Result accepted. Admins can see your confirmation in the match chat.',
  rejectionNeedsNote: 'Write a note to reject the result.',

  openingChat: 'Opening...',
  viewHistory: 'View history',
  openChat: 'Open chat',
  createChat: 'Create chat',
  chatUnavailable: 'Could not open this match chat.',

  substituteAssigned: 'Substitute registered',
  substituteRequested: 'Substitute requested',
  replaces: (substitute, replaced) => `${substitute} replaces ${replaced}.`,
  askedForSubstitute: (replaced) => `${replaced} requested a substitute.`,
  needsSubstitute: (replaced) => `A substitute is needed for ${replaced}.`,
  partnerMustAdd: (partner) => `${partner} must add the substitute.`,
  guestScoring: (replaced, substitute) =>
    `${replaced} gets 0 points. ${substitute} plays as a guest and does not score.`,
  pointsUnlessReplaced: (name) => `Until somebody is chosen, ${name} plays and scores.`,
  zeroWhenClosed: (replaced) => `${replaced} is marked for 0 points when the match is finalized.`,

  requestedDate: 'New date requested',
  playersAccepted: (count, all) => `${count}/${all} players accepted`,

  impactTitle: 'Standings impact',
  impactApplied: 'Points applied to this finalized match.',
  impactPreview: 'Preview before finalizing the result.',
  roles: { regular: 'Scores', replaced: 'Replaced', substitute: 'Substitute' },
  guest: 'Guest',
  breakdown: (presence, sets, adjustments) => `Presence ${presence} · Sets ${sets} · Adjustments ${adjustments}`,
  games: (won, lost, difference) => `Games ${won}-${lost} · Diff ${difference}`,

  noFreeCourt: 'No court is free at that time',
  nothingChanged: 'You haven’t changed anything yet, so there is nothing to save.',
  announce: 'Post announcement to chat',
  preview: 'Preview',
  announcement: {
    posted: 'Message posted to the match chat.',
    skipped: 'Chat announcement skipped by admin.',
    failed: 'Could not post the message to chat.',
  },
};

const esES: typeof ptPT = {
  close: 'Cerrar',
  back: 'Volver',
  overdue: (duration) => `Atrasado hace ${duration}`,
  underAMinute: 'menos de 1 min',
  conflict: (reason) => `Este partido fue marcado en conflicto${reason && ` por: ${reason}`}.`,
  dateOpen: 'Fecha por definir',
  timeOpen: 'Hora por definir',
  courtOpen: 'Pista por definir',
  door: (code) => `Puerta · ${code}`,

  aPlayer: 'Un jugador',
  submittedBy: (name) => `${name} envió el resultado`,
  confirmQuestion: '¿Confirmas?',
  notRight: 'No es correcto',
  notRightHint: 'Si no es correcto, escribe en el chat del partido qué hay que corregir.',
  unsentResult: (score) => `Tu resultado ${score} todavía no se ha enviado.`,
  unfinishedResult: (score) => `Tu resultado ${score} no está completo: así no se puede enviar.`,
  changeResult: 'Cambiar',
  discardResult: 'Descartar',
  noLongerPlays: 'Ya no juegas este partido.',
  acceptedBefore: 'Ya aceptaste este resultado.',
  accepted: 'Resultado aceptado. La administración puede ver tu confirmación en el chat del partido.',
  rejectionNeedsNote: 'Escribe una nota para rechazar el resultado.',

  openingChat: 'Abriendo...',
  viewHistory: 'Ver historial',
  openChat: 'Abrir chat',
  createChat: 'Crear chat',
  chatUnavailable: 'No fue posible abrir el chat de este partido.',

  substituteAssigned: 'Suplente registrado',
  substituteRequested: 'Solicitud de suplente',
  replaces: (substitute, replaced) => `${substitute} sustituye a ${replaced}.`,
  askedForSubstitute: (replaced) => `${replaced} pidió suplente.`,
  needsSubstitute: (replaced) => `Se necesita un suplente para ${replaced}.`,
  partnerMustAdd: (partner) => `${partner} debe añadir el suplente.`,
  guestScoring: (replaced, substitute) =>
    `${replaced} queda con 0 puntos. ${substitute} juega como invitado y no puntúa.`,
  pointsUnlessReplaced: (name) => `Mientras no se elija a nadie, ${name} juega y puntúa.`,
  zeroWhenClosed: (replaced) => `${replaced} queda marcado para 0 puntos cuando se cierre el partido.`,

  requestedDate: 'Nueva fecha solicitada',
  playersAccepted: (count, all) => `${count}/${all} jugadores aceptaron`,

  impactTitle: 'Impacto en la clasificación',
  impactApplied: 'Puntuación aplicada a este partido finalizado.',
  impactPreview: 'Vista previa antes de cerrar el resultado.',
  roles: { regular: 'Puntúa', replaced: 'Substituido', substitute: 'Suplente' },
  guest: 'Invitado',
  breakdown: (presence, sets, adjustments) => `Presencia ${presence} · Sets ${sets} · Ajustes ${adjustments}`,
  games: (won, lost, difference) => `Juegos ${won}-${lost} · Dif. ${difference}`,

  noFreeCourt: 'Sin pista libre a esa hora',
  nothingChanged: 'Todavía no has cambiado nada, así que no hay nada que guardar.',
  announce: 'Publicar aviso en el chat',
  preview: 'Vista previa',
  announcement: {
    posted: 'Mensaje publicado en el chat del partido.',
    skipped: 'Aviso del chat no publicado por opción del admin.',
    failed: 'No fue posible publicar el mensaje en el chat.',
  },
};

export type MatchSentences = typeof ptPT;

export const matchSentences: Record<AppLanguage, MatchSentences> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
