/*
 * Holds the words of the notifications in three languages, as plain strings and as functions that
 * put names, counts and rounds into a sentence. The Portuguese object defines the type that the
 * English and Spanish ones must meet, so a new key has to be added to all three to compile.
 * Builders pick one object by language and pass in words that are themselves translated, such as
 * `event` or `round`, so the grammar of a sentence must suit the words put into it.
 */
import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  someone: 'Alguém',
  aPlayer: 'Um jogador',

  mentionedYou: (sender: string) => `${sender} mencionou-te`,
  mentionedAll: (sender: string) => `${sender} mencionou @todos`,
  openConversation: 'Abre a conversa para ver a mensagem.',

  scheduleToAccept: 'Alteração de data por aceitar',
  scheduleToValidate: 'Alteração pronta para validar',
  // With an empty `slot`, the proposal stands alone, without the comma and the comparison.
  insteadOf: (proposal: string, slot: string) => (slot ? `${proposal}, em vez de ${slot}` : proposal),
  staysOn: (slot: string) => `O jogo mantém-se: ${slot}`,
  resultToAccept: 'Resultado por aceitar',
  resultToValidate: 'Resultado pronto para validar',
  approvals: (count: number, required: number) => `Aceitações: ${count}/${required}`,
  allApprovals: (count: number, required: number) => `Aceitações completas: ${count}/${required}`,

  chooseSubstitute: 'Escolher substituto',
  substituteRequested: (requester: string) => `${requester} pediu substituto neste jogo.`,
  // The default is needed because a missing partner would print "undefined" in the template, while
  // an empty string prints nothing. ('Ana', 'Bruno') gives "É preciso um substituto para Ana ·
  // parceiro: Bruno."; without a partner, the full stop follows "Ana".
  substituteNeeded: (player: string, partner = '') =>
    `É preciso um substituto para ${player}${partner && ` · parceiro: ${partner}`}.`,
  chooseEligible: 'Tens de escolher um substituto elegível.',
  openSubstituteRequest: 'Pedido de substituto aberto',
  // `partner` has no default here, so callers pass an empty string to leave it out.
  substituteOpen: (requester: string, partner: string) =>
    `${requester} pediu substituto${partner && ` · parceiro: ${partner}`}.`,
  addedAsSubstitute: 'Foste adicionado como substituto',
  // Has no full stop, as it is a title; `buildSubstituteReleaseNotification` adds one when it
  // repeats the title as the body.
  playsNoLongerFor: (replaced: string) => `Já não jogas por ${replaced}`,
  playsFor: (substitute: string, replaced: string) => `${substitute} joga por ${replaced}.`,
  playsNoLonger: (substitute: string, replaced: string) => `${substitute} já não joga por ${replaced}.`,
  followDetails: 'Abre o chat do jogo para acompanhar os detalhes.',

  round: 'Jornada',
  resultToSubmit: 'Resultado por submeter',
  // "da" agrees with a feminine noun, as "Jornada" is. Another word for `round` may need other
  // sentences here, in `confirmResult` and in `resultWaits`.
  matchNeedsResult: (round: string) => `O jogo da ${round} precisa de resultado ou revisão.`,
  resultToConfirm: 'Resultado por confirmar',
  confirmResult: (submitter: string, round: string) =>
    `${submitter} submeteu o resultado para o jogo da ${round}. Confirma o resultado.`,
  waitingForAdmin: 'À espera do admin',
  resultWaits: (round: string) =>
    `O resultado submetido da ${round} está à espera de confirmação do Administrador da Liga.`,

  event: 'evento',
  friendlyMatch: 'jogo amigável',
  // "um", "ao", "do", "no" and "cancelado" fit masculine nouns, as `event` and `friendlyMatch`
  // are. A feminine word there would break the five sentences from here to `cancelled`.
  created: (sender: string, what: string) => `${sender} criou um ${what}`,
  joined: (sender: string, what: string) => `${sender} juntou-se ao ${what}`,
  left: (sender: string, what: string) => `${sender} desistiu do ${what}`,
  lostPlace: (what: string) => `Já não tens lugar no ${what}`,
  // `what` opens the sentence, so the caller passes it capitalized: "Evento cancelado".
  cancelled: (what: string) => `${what} cancelado`,
  available: (what: string) => `${what} disponível.`,
  // Takes a capacity such as 4 or, in a push, a text such as "3/4", which gives "3/4 jogadores".
  players: (count: number | string) => `${count} jogadores`,

  lessons: 'Aulas',
  lesson: 'na aula',
  // Brings its own preposition, as `lesson` does: "pediu entrada" plus "na turma X". The sentences
  // that take a lesson therefore have none before it, unlike those with "into" in English and "en"
  // in Spanish.
  lessonOf: (name: string) => `na turma ${name}`,
  lessonRequest: 'Novo pedido para uma aula',
  askedToJoin: (player: string, lesson: string) => `${player} pediu entrada ${lesson}.`,
  lessonAccepted: 'Pedido para aula aceite',
  // An empty `coach` drops the whole "com …" part, but the full stop stays.
  acceptedInto: (lesson: string, coach: string) => `Foste aceite ${lesson}${coach && ` com ${coach}`}.`,
  lessonRejected: 'Pedido para aula não aceite',
  notAcceptedInto: (lesson: string) => `O teu pedido para entrar ${lesson} não foi aceite.`,
  placeLost: 'Já não estás na turma',
  noPlaceIn: (lesson: string) => `Já não tens lugar ${lesson}.`,
  classEnded: 'Turma terminada',
  endedWith: (lesson: string) => `Já não tens lugar ${lesson}: a turma terminou.`,
};

/**
 * Without `as const`, the plain texts have the type `string`, so a translation can differ in its
 * words but not in its keys or the types of its arguments.
 */
export type NotificationTexts = typeof ptPT;

const enGB: NotificationTexts = {
  someone: 'Someone',
  aPlayer: 'A player',

  mentionedYou: (sender) => `${sender} mentioned you`,
  mentionedAll: (sender) => `${sender} mentioned @todos`,
  openConversation: 'Open the conversation to view the message.',

  scheduleToAccept: 'Schedule change to accept',
  scheduleToValidate: 'Schedule change ready to validate',
  insteadOf: (proposal, slot) => (slot ? `${proposal}, instead of ${slot}` : proposal),
  staysOn: (slot) => `The match stays on ${slot}`,
  resultToAccept: 'Result to accept',
  resultToValidate: 'Result ready to validate',
  approvals: (count, required) => `Approvals: ${count}/${required}`,
  allApprovals: (count, required) => `All approvals received: ${count}/${required}`,

  chooseSubstitute: 'Choose substitute',
  substituteRequested: (requester) => `${requester} requested a substitute for this match.`,
  // The default doesn't come with the type, which only says that `partner` may be missing, so each
  // language repeats it.
  substituteNeeded: (player, partner = '') =>
    `A substitute is needed for ${player}${partner && ` · partner: ${partner}`}.`,
  chooseEligible: 'You need to choose an eligible substitute.',
  openSubstituteRequest: 'Open substitute request',
  substituteOpen: (requester, partner) => `${requester} requested a substitute${partner && ` · partner: ${partner}`}.`,
  addedAsSubstitute: 'You were added as substitute',
  playsNoLongerFor: (replaced) => `You no longer play for ${replaced}`,
  playsFor: (substitute, replaced) => `${substitute} plays for ${replaced}.`,
  playsNoLonger: (substitute, replaced) => `${substitute} no longer plays for ${replaced}.`,
  followDetails: 'Open the match chat to follow the details.',

  round: 'Round',
  resultToSubmit: 'Result to submit',
  matchNeedsResult: (round) => `The ${round} match needs a result or review.`,
  resultToConfirm: 'Result to confirm',
  confirmResult: (submitter, round) => `${submitter} submitted the result for the ${round} match. Confirm the result.`,
  waitingForAdmin: 'Waiting for admin',
  resultWaits: (round) => `The submitted result of ${round} is waiting for confirmation by a League Admin.`,

  event: 'event',
  friendlyMatch: 'friendly match',
  // Compares with the word in `event` above, so the two must change together: "event" gives "an
  // event", and other words get "a", as in "a friendly match".
  created: (sender, what) => `${sender} created ${what === 'event' ? 'an' : 'a'} ${what}`,
  joined: (sender, what) => `${sender} joined the ${what}`,
  left: (sender, what) => `${sender} left the ${what}`,
  lostPlace: (what) => `You no longer have a place in the ${what}`,
  cancelled: (what) => `${what} cancelled`,
  available: (what) => `${what} available.`,
  players: (count) => `${count} players`,

  lessons: 'Lessons',
  lesson: 'the lesson',
  // Includes the article, so that it fits after "join", "into" and "in" just as `lesson` does.
  lessonOf: (name) => `the ${name} lesson`,
  lessonRequest: 'New lesson request',
  askedToJoin: (player, lesson) => `${player} asked to join ${lesson}.`,
  lessonAccepted: 'Lesson request accepted',
  acceptedInto: (lesson, coach) => `You were accepted into ${lesson}${coach && ` with ${coach}`}.`,
  lessonRejected: 'Lesson request not accepted',
  notAcceptedInto: (lesson) => `Your request to join ${lesson} was not accepted.`,
  placeLost: 'You are no longer in the class',
  noPlaceIn: (lesson) => `You no longer have a place in ${lesson}.`,
  classEnded: 'Class ended',
  endedWith: (lesson) => `You no longer have a place in ${lesson}: the class has ended.`,
};

const esES: NotificationTexts = {
  someone: 'Alguien',
  aPlayer: 'Un jugador',

  mentionedYou: (sender) => `${sender} te mencionó`,
  mentionedAll: (sender) => `${sender} mencionó a @todos`,
  openConversation: 'Abre la conversación para ver el mensaje.',

  scheduleToAccept: 'Cambio de fecha por aceptar',
  scheduleToValidate: 'Cambio listo para validar',
  insteadOf: (proposal, slot) => (slot ? `${proposal}, en vez de ${slot}` : proposal),
  staysOn: (slot) => `El partido se mantiene: ${slot}`,
  resultToAccept: 'Resultado por aceptar',
  resultToValidate: 'Resultado listo para validar',
  approvals: (count, required) => `Aceptaciones: ${count}/${required}`,
  allApprovals: (count, required) => `Aceptaciones completas: ${count}/${required}`,

  chooseSubstitute: 'Elegir suplente',
  substituteRequested: (requester) => `${requester} pidió suplente en este partido.`,
  substituteNeeded: (player, partner = '') =>
    `Se necesita un suplente para ${player}${partner && ` · compañero: ${partner}`}.`,
  chooseEligible: 'Debes elegir un suplente válido.',
  openSubstituteRequest: 'Solicitud de suplente abierta',
  substituteOpen: (requester, partner) => `${requester} pidió suplente${partner && ` · compañero: ${partner}`}.`,
  addedAsSubstitute: 'Fuiste añadido como suplente',
  playsNoLongerFor: (replaced) => `Ya no juegas por ${replaced}`,
  playsFor: (substitute, replaced) => `${substitute} juega por ${replaced}.`,
  playsNoLonger: (substitute, replaced) => `${substitute} ya no juega por ${replaced}.`,
  followDetails: 'Abre el chat del partido para seguir los detalles.',

  round: 'Jornada',
  resultToSubmit: 'Resultado por enviar',
  matchNeedsResult: (round) => `El partido de la ${round} necesita resultado o revisión.`,
  resultToConfirm: 'Resultado por confirmar',
  confirmResult: (submitter, round) =>
    `${submitter} envió el resultado para el partido de la ${round}. Confirma el resultado.`,
  waitingForAdmin: 'A la espera del admin',
  resultWaits: (round) => `El resultado de la ${round} está esperando confirmación del Administrador de la Liga.`,

  event: 'evento',
  friendlyMatch: 'partido amistoso',
  created: (sender, what) => `${sender} creó un ${what}`,
  // "al" already holds the article, so `what` must be a masculine noun without one, like "evento"
  // or "partido amistoso".
  joined: (sender, what) => `${sender} se unió al ${what}`,
  left: (sender, what) => `${sender} dejó el ${what}`,
  lostPlace: (what) => `Ya no tienes plaza en el ${what}`,
  cancelled: (what) => `${what} cancelado`,
  available: (what) => `${what} disponible.`,
  players: (count) => `${count} jugadores`,

  lessons: 'Clases',
  lesson: 'la clase',
  // Starts with the article but without "en", which the sentences add: "Ya no tienes plaza en la
  // clase X."
  lessonOf: (name) => `la clase ${name}`,
  lessonRequest: 'Nueva solicitud para una clase',
  askedToJoin: (player, lesson) => `${player} solicitó entrar en ${lesson}.`,
  lessonAccepted: 'Solicitud para clase aceptada',
  acceptedInto: (lesson, coach) => `Has sido aceptado en ${lesson}${coach && ` con ${coach}`}.`,
  lessonRejected: 'Solicitud para clase no aceptada',
  notAcceptedInto: (lesson) => `Tu solicitud para entrar en ${lesson} no fue aceptada.`,
  placeLost: 'Ya no estás en la clase',
  noPlaceIn: (lesson) => `Ya no tienes plaza en ${lesson}.`,
  classEnded: 'Clase terminada',
  endedWith: (lesson) => `Ya no tienes plaza en ${lesson}: la clase ha terminado.`,
};

/**
 * Builders index this with the wanted language. The same tag also goes to `toLocaleString` for the
 * dates of friendly matches, so the keys must be valid locale tags.
 */
export const notificationTexts: InLanguages<NotificationTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
