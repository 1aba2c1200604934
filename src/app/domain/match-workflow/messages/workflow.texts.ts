import type { AppLanguage } from '../../../core/language/app-language';

const ptPT = {
  resultSubmittedTitle: 'Resultado submetido',
  submittedBy: (name: string) => `${name} submeteu o resultado deste jogo.`,
  match: (players: string) => `Jogo: ${players}`,
  result: (score: string) => `Resultado: ${score}`,
  resultForPlayers: 'Os restantes jogadores podem validar este resultado no chat.',
  resultForAdmin: 'O resultado foi enviado para validação do admin.',
  resultApproved: (name: string) => `✅ ${name} concordou com o resultado submetido.`,
  resultApprovedByAll:
    '✅ Todos os jogadores aceitaram o resultado. O resultado fica pronto para validação da administração.',
  resultValidatedTitle: 'Resultado final validado',
  officialResult: (score: string) => `Resultado oficial: ${score}`,
  resultValidatedEffect: 'O jogo foi finalizado, a classificação foi atualizada e o canal foi arquivado.',
  resultConfirmedTitle: 'Resultado confirmado',
  resultConfirmedClosed: 'O resultado foi validado pelo admin e o jogo ficou fechado.',
  resultConfirmedReady: 'O resultado foi confirmado pelo admin e está pronto para ser fechado.',
  resultRejectedTitle: 'Resultado recusado',
  rejectedBy: (name: string) => `${name} recusou o resultado submetido.`,
  note: (note: string) => `Nota: ${note}`,
  submitAgain: 'Corrijam o resultado e voltem a submeter.',
  sentBackForCorrection: 'Resultado devolvido para correção.',
  conflictResolvedTitle: 'Conflito resolvido',
  acceptedResult: (score: string) => `Resultado aceite: ${score}`,
  conflictResolvedEffect: 'O admin aceitou o resultado atual e o jogo ficou fechado.',
  matchFinalizedTitle: 'Jogo finalizado',
  chatIsArchived: 'Este chat foi arquivado. Podes consultar o histórico, mas já não é possível enviar mensagens.',
  playerApprovals: 'Aprovação dos jogadores',
  chatCreatedTitle: 'Chat do jogo criado',
  currentSlot: (slot: string) => `Marcação atual: ${slot}`,
  chatPurpose: 'Usa este espaço para combinar detalhes do jogo com os jogadores envolvidos e admins.',
  court: 'Campo',
  openSlot: { date: 'Data por definir', time: 'Hora por definir' },

  finalResult: 'Resultado final',
  upcomingMatch: 'Próximo jogo',

  scheduleCompleted: 'Jogo marcado',
  scheduleMoved: 'Jogo reagendado',
  scheduleUpdated: 'Marcação atualizada',
  newDateOpen: 'Nova data por definir',
  newTimeOpen: 'Nova hora por definir',
  scheduleRequestTitle: 'Pedido de alteração de calendário',
  scheduleRequestedBy: (name: string) => `${name} pediu alteração deste jogo.`,
  proposedSlot: (date: string, time: string) => `Nova marcação proposta: ${date} · ${time}`,
  technicalSlot: (date: string, time: string) => `Dados técnicos: ${date} · ${time}`,
  scheduleForPlayers:
    'Os restantes jogadores podem aceitar esta alteração no chat. Depois seguirá para validação da administração.',
  scheduleApproved: (name: string) => `✅ ${name} aceitou a alteração de calendário.`,
  scheduleApprovedByAll:
    '✅ Todos os jogadores aceitaram a alteração de calendário. O pedido fica pronto para validação da administração.',
  scheduleValidated: (slot: string) =>
    `✅ Administrador da Liga confirmou a alteração de calendário. Nova marcação: ${slot}. O jogo foi atualizado.`,
  rescheduleRejectedTitle: 'Pedido de adiamento rejeitado',
  scheduleStays:
    'A marcação atual mantém-se. Se ainda existir problema, os jogadores podem submeter novo pedido com mais contexto.',

  substituteRequestTitle: 'Pedido de substituto',
  substituteRequestedBy: (name: string) => `${name} pediu um substituto para este jogo.`,
  substituteNeededFor: (name: string) => `É preciso um substituto para ${name} neste jogo.`,
  partnerChooses: 'O parceiro deve escolher um substituto elegível para este jogo.',
  namedPartnerChooses: (partner: string) => `${partner} deve escolher um substituto elegível para este jogo.`,
  withdrawalScoring: 'O lugar fica identificado como Sub. O jogador retirado e o substituto não pontuam neste jogo.',
  substituteScoring: 'O jogador substituído fica com 0 pontos; o substituto joga como convidado e não pontua.',
  substituteRequestedIn: (name: string, match: string) => `${name} pediu substituto no jogo ${match}.`,
  namedPartnerAdds: (partner: string) => `${partner} deve adicionar o substituto no chat do jogo.`,
  substituteRule:
    'Regra: o substituto tem de ser da mesma divisão ou de uma divisão inferior. O jogador substituído fica com 0 pontos e o substituto não pontua.',
  thisMatch: 'este jogo',
  anAdmin: 'Um admin',
  substituteAssignedTitle: 'Substituto adicionado',
  assignedBy: (name: string, substitute: string, replaced: string) =>
    `${name} adicionou ${substitute} como substituto de ${replaced}.`,
  addedToChannel: (substitute: string) => `${substitute} foi adicionado a este canal do jogo.`,
  mustBeTold: (substitute: string) => `${substitute} não tem conta na app: alguém tem de lhe dizer que joga.`,
  assignedScoring: (replaced: string, substitute: string) =>
    `${replaced} fica com 0 pontos neste jogo. ${substitute} joga como convidado e não pontua.`,
  assignedIn: (name: string, substitute: string, replaced: string, match: string) =>
    `${name} adicionou ${substitute} como substituto de ${replaced} no jogo ${match}.`,
  substituteWithdrawnTitle: 'Pedido de substituto retirado',
  playsAfterAll: (name: string) => `${name} vai jogar e já não precisa de substituto.`,
  playsAfterAllIn: (name: string, match: string) =>
    `${name} vai jogar e já não precisa de substituto no jogo ${match}.`,
  substituteReleasedTitle: 'Escolha de substituto desfeita',
  releasedBy: (name: string, substitute: string, replaced: string) =>
    `${name} desfez a escolha: ${substitute} já não joga por ${replaced}.`,
  releasedIn: (name: string, substitute: string, replaced: string, match: string) =>
    `${name} desfez a escolha no jogo ${match}: ${substitute} já não joga por ${replaced}.`,
  requestClosedTitle: 'Pedido de nova data encerrado',
  hasResult: 'Este jogo já tem resultado: a data fica como está.',
  scheduleWithdrawnTitle: 'Pedido de nova data retirado',
  scheduleWithdrawnBy: (name: string) => `${name} retirou o pedido. A marcação atual mantém-se.`,
  absenceTitle: 'Ausência comunicada',
  absentPlayer: (name: string) => `${name} comunicou que não pode jogar este jogo.`,
  absenceWithRequest:
    'Foi criado automaticamente um pedido de substituto. O parceiro deste jogador deve adicionar um substituto da mesma divisão ou de uma divisão inferior.',
  absenceWithoutRequest: 'A equipa deve acompanhar o pedido de substituto já existente neste chat.',

  channelArchived:
    '🔒 Administrador da Liga arquivou este canal. A conversa fica disponível para consulta, mas deixa de aceitar novas mensagens.',
  channelReactivated: '✅ Administrador da Liga reativou este canal. A conversa voltou a aceitar mensagens.',
};

const enGB: typeof ptPT = {
  resultSubmittedTitle: 'Result submitted',
  submittedBy: (name) => `${name} submitted the result for this match.`,
  match: (players) => `Match: ${players}`,
  result: (score) => `Result: ${score}`,
  resultForPlayers: 'The remaining players can validate this result in chat.',
  resultForAdmin: 'The result was submitted for admin validation.',
  resultApproved: (name) => `✅ ${name} agreed with the submitted result.`,
  resultApprovedByAll: '✅ All players accepted the result. It is ready for admin validation.',
  resultValidatedTitle: 'Final result validated',
  officialResult: (score) => `Official result: ${score}`,
  resultValidatedEffect: 'The match was finalized, standings were updated and the channel was archived.',
  resultConfirmedTitle: 'Result confirmed',
  resultConfirmedClosed: 'The result was validated by the admin and the match is now final.',
  resultConfirmedReady: 'The result was confirmed by the admin and is ready to be finalized.',
  resultRejectedTitle: 'Result rejected',
  rejectedBy: (name) => `${name} rejected the submitted result.`,
  note: (note) => `Note: ${note}`,
  submitAgain: 'Correct the result and submit it again.',
  sentBackForCorrection: 'Result sent back for correction.',
  conflictResolvedTitle: 'Conflict resolved',
  acceptedResult: (score) => `Accepted result: ${score}`,
  conflictResolvedEffect: 'The admin accepted the current result and the match is now final.',
  matchFinalizedTitle: 'Match finalized',
  chatIsArchived: 'This chat has been archived. You can view the history, but messages can no longer be sent.',
  playerApprovals: 'Player approvals',
  chatCreatedTitle: 'Match chat created',
  currentSlot: (slot) => `Current schedule: ${slot}`,
  chatPurpose: 'Use this space to coordinate match details with the involved players and admins.',
  court: 'Court',
  openSlot: { date: 'Date to be confirmed', time: 'Time to be confirmed' },

  finalResult: 'Final result',
  upcomingMatch: 'Upcoming match',

  scheduleCompleted: 'Match scheduled',
  scheduleMoved: 'Match rescheduled',
  scheduleUpdated: 'Schedule updated',
  newDateOpen: 'New date to be set',
  newTimeOpen: 'New time to be set',
  scheduleRequestTitle: 'Schedule change requested',
  scheduleRequestedBy: (name) => `${name} requested a schedule change for this match.`,
  proposedSlot: (date, time) => `Proposed new slot: ${date} · ${time}`,
  technicalSlot: (date, time) => `Technical slot: ${date} · ${time}`,
  scheduleForPlayers:
    'The remaining players can accept this change in chat. It will then be sent for admin validation.',
  scheduleApproved: (name) => `✅ ${name} accepted the schedule change.`,
  scheduleApprovedByAll: '✅ All players accepted the schedule change. The request is ready for admin validation.',
  scheduleValidated: (slot) =>
    `✅ League Administrator confirmed the schedule change. New slot: ${slot}. The match was updated.`,
  rescheduleRejectedTitle: 'Reschedule request rejected',
  scheduleStays:
    'The current schedule remains unchanged. If there is still an issue, players can submit a new request with more context.',

  substituteRequestTitle: 'Substitute requested',
  substituteRequestedBy: (name) => `${name} requested a substitute for this match.`,
  substituteNeededFor: (name) => `A substitute is needed for ${name} in this match.`,
  partnerChooses: 'The partner must choose an eligible substitute for this match.',
  namedPartnerChooses: (partner) => `${partner} must choose an eligible substitute for this match.`,
  withdrawalScoring: 'The place is shown as Sub. Neither the player who left nor the substitute scores in this match.',
  substituteScoring: 'The replaced player gets 0 points; the substitute plays as a guest and does not score.',
  substituteRequestedIn: (name, match) => `${name} requested a substitute for ${match}.`,
  namedPartnerAdds: (partner) => `${partner} must add the substitute in the match chat.`,
  substituteRule:
    'Rule: the substitute must be from the same or a lower division. The replaced player gets 0 points and the substitute does not score.',
  thisMatch: 'this match',
  anAdmin: 'An admin',
  substituteAssignedTitle: 'Substitute added',
  assignedBy: (name, substitute, replaced) => `${name} added ${substitute} as substitute for ${replaced}.`,
  addedToChannel: (substitute) => `${substitute} was added to this match channel.`,
  mustBeTold: (substitute) =>
    `${substitute} has no account in the app: someone has to tell them that they are playing.`,
  assignedScoring: (replaced, substitute) =>
    `${replaced} gets 0 points in this match. ${substitute} plays as a guest and does not score.`,
  assignedIn: (name, substitute, replaced, match) =>
    `${name} added ${substitute} as substitute for ${replaced} in ${match}.`,
  substituteWithdrawnTitle: 'Substitute request withdrawn',
  playsAfterAll: (name) => `${name} will play and no longer needs a substitute.`,
  playsAfterAllIn: (name, match) => `${name} will play and no longer needs a substitute in ${match}.`,
  substituteReleasedTitle: 'Choice of substitute undone',
  releasedBy: (name, substitute, replaced) =>
    `${name} has undone the choice: ${substitute} no longer plays for ${replaced}.`,
  releasedIn: (name, substitute, replaced, match) =>
    `${name} has undone the choice in ${match}: ${substitute} no longer plays for ${replaced}.`,
  requestClosedTitle: 'Request for a new date closed',
  hasResult: 'This match has a result: its date stays as it is.',
  scheduleWithdrawnTitle: 'Request for a new date withdrawn',
  scheduleWithdrawnBy: (name) => `${name} has withdrawn the request. The match stays as scheduled.`,
  absenceTitle: 'Absence reported',
  absentPlayer: (name) => `${name} reported that they cannot play this match.`,
  absenceWithRequest:
    'A substitute request was created automatically. This player’s partner must add a substitute from the same or a lower division.',
  absenceWithoutRequest: 'The team should follow the existing substitute request in this chat.',

  channelArchived:
    '🔒 The league administrator archived this channel. The conversation remains available for review, but no longer accepts new messages.',
  channelReactivated: '✅ League Administrator reactivated this channel. The conversation accepts messages again.',
};

const esES: typeof ptPT = {
  resultSubmittedTitle: 'Resultado enviado',
  submittedBy: (name) => `${name} envió el resultado de este partido.`,
  match: (players) => `Partido: ${players}`,
  result: (score) => `Resultado: ${score}`,
  resultForPlayers: 'El resto de jugadores puede validar este resultado en el chat.',
  resultForAdmin: 'El resultado fue enviado para validación del admin.',
  resultApproved: (name) => `✅ ${name} aceptó el resultado enviado.`,
  resultApprovedByAll:
    '✅ Todos los jugadores aceptaron el resultado. El resultado queda listo para validación de administración.',
  resultValidatedTitle: 'Resultado final validado',
  officialResult: (score) => `Resultado oficial: ${score}`,
  resultValidatedEffect: 'El partido fue finalizado, la clasificación fue actualizada y el canal fue archivado.',
  resultConfirmedTitle: 'Resultado confirmado',
  resultConfirmedClosed: 'El resultado fue validado por el admin y el partido quedó cerrado.',
  resultConfirmedReady: 'El resultado fue confirmado por el admin y está listo para cerrarse.',
  resultRejectedTitle: 'Resultado rechazado',
  rejectedBy: (name) => `${name} rechazó el resultado enviado.`,
  note: (note) => `Nota: ${note}`,
  submitAgain: 'Corregid el resultado y volved a enviarlo.',
  sentBackForCorrection: 'Resultado devuelto para corrección.',
  conflictResolvedTitle: 'Conflicto resuelto',
  acceptedResult: (score) => `Resultado aceptado: ${score}`,
  conflictResolvedEffect: 'El admin aceptó el resultado actual y el partido quedó cerrado.',
  matchFinalizedTitle: 'Partido finalizado',
  chatIsArchived: 'Este chat fue archivado. Puedes consultar el historial, pero ya no es posible enviar mensajes.',
  playerApprovals: 'Aprobación de los jugadores',
  chatCreatedTitle: 'Chat del partido creado',
  currentSlot: (slot) => `Horario actual: ${slot}`,
  chatPurpose: 'Usa este espacio para acordar detalles del partido con los jugadores implicados y admins.',
  court: 'Pista',
  openSlot: { date: 'Fecha por definir', time: 'Hora por definir' },

  finalResult: 'Resultado final',
  upcomingMatch: 'Próximo partido',

  scheduleCompleted: 'Partido programado',
  scheduleMoved: 'Partido cambiado de fecha',
  scheduleUpdated: 'Horario actualizado',
  newDateOpen: 'Nueva fecha por definir',
  newTimeOpen: 'Nueva hora por definir',
  scheduleRequestTitle: 'Solicitud de cambio de calendario',
  scheduleRequestedBy: (name) => `${name} pidió cambiar este partido.`,
  proposedSlot: (date, time) => `Nuevo horario propuesto: ${date} · ${time}`,
  technicalSlot: (date, time) => `Datos técnicos: ${date} · ${time}`,
  scheduleForPlayers:
    'El resto de jugadores puede aceptar este cambio en el chat. Después pasará a validación de administración.',
  scheduleApproved: (name) => `✅ ${name} aceptó el cambio de calendario.`,
  scheduleApprovedByAll:
    '✅ Todos los jugadores aceptaron el cambio de calendario. La solicitud queda lista para validación de administración.',
  scheduleValidated: (slot) =>
    `✅ Administrador de la Liga confirmó el cambio de calendario. Nuevo horario: ${slot}. El partido fue actualizado.`,
  rescheduleRejectedTitle: 'Solicitud de aplazamiento rechazada',
  scheduleStays:
    'El horario actual se mantiene. Si todavía hay problema, los jugadores pueden enviar una nueva solicitud con más contexto.',

  substituteRequestTitle: 'Solicitud de suplente',
  substituteRequestedBy: (name) => `${name} pidió un suplente para este partido.`,
  substituteNeededFor: (name) => `Se necesita un suplente para ${name} en este partido.`,
  partnerChooses: 'El compañero debe elegir un suplente válido para este partido.',
  namedPartnerChooses: (partner) => `${partner} debe elegir un suplente válido para este partido.`,
  withdrawalScoring: 'El lugar aparece como Sub. Ni el jugador retirado ni el suplente puntúan en este partido.',
  substituteScoring: 'El jugador sustituido queda con 0 puntos; el suplente juega como invitado y no puntúa.',
  substituteRequestedIn: (name, match) => `${name} pidió suplente en el partido ${match}.`,
  namedPartnerAdds: (partner) => `${partner} debe añadir el suplente en el chat del partido.`,
  substituteRule:
    'Regla: el suplente debe ser de la misma división o de una división inferior. El jugador sustituido queda con 0 puntos y el suplente no puntúa.',
  thisMatch: 'este partido',
  anAdmin: 'Un admin',
  substituteAssignedTitle: 'Suplente añadido',
  assignedBy: (name, substitute, replaced) => `${name} añadió ${substitute} como suplente de ${replaced}.`,
  addedToChannel: (substitute) => `${substitute} fue añadido a este canal del partido.`,
  mustBeTold: (substitute) => `${substitute} no tiene cuenta en la app: alguien tiene que avisarle de que juega.`,
  assignedScoring: (replaced, substitute) =>
    `${replaced} queda con 0 puntos en este partido. ${substitute} juega como invitado y no puntúa.`,
  assignedIn: (name, substitute, replaced, match) =>
    `${name} añadió ${substitute} como suplente de ${replaced} en el partido ${match}.`,
  substituteWithdrawnTitle: 'Solicitud de suplente retirada',
  playsAfterAll: (name) => `${name} jugará y ya no necesita suplente.`,
  playsAfterAllIn: (name, match) => `${name} jugará y ya no necesita suplente en el partido ${match}.`,
  substituteReleasedTitle: 'Elección de suplente deshecha',
  releasedBy: (name, substitute, replaced) => `${name} deshizo la elección: ${substitute} ya no juega por ${replaced}.`,
  releasedIn: (name, substitute, replaced, match) =>
    `${name} deshizo la elección en el partido ${match}: ${substitute} ya no juega por ${replaced}.`,
  requestClosedTitle: 'Solicitud de nueva fecha cerrada',
  hasResult: 'Este partido ya tiene resultado: la fecha queda como está.',
  scheduleWithdrawnTitle: 'Solicitud de nueva fecha retirada',
  scheduleWithdrawnBy: (name) => `${name} retiró la solicitud. El partido se mantiene como estaba.`,
  absenceTitle: 'Ausencia comunicada',
  absentPlayer: (name) => `${name} comunicó que no puede jugar este partido.`,
  absenceWithRequest:
    'Se creó automáticamente una solicitud de suplente. El compañero de este jugador debe añadir un suplente de la misma división o de una división inferior.',
  absenceWithoutRequest: 'El equipo debe seguir la solicitud de suplente ya existente en este chat.',

  channelArchived:
    '🔒 El administrador de la liga archivó este canal. La conversación queda disponible para consulta, pero deja de aceptar nuevos mensajes.',
  channelReactivated: '✅ Administrador de la Liga reactivó este canal. La conversación vuelve a aceptar mensajes.',
};

export type WorkflowTexts = typeof ptPT;

export const workflowTexts: Record<AppLanguage, WorkflowTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
