import type { AppLanguage } from '../core/language/app-language';

const ptPT = {
  cancel: 'Cancelar',
  courtIsTaken: (court: string) => `${court} já está ocupado`,
  playsThere: 'A essa hora jogam lá:',
  scheduleAnyway: 'Marcar mesmo assim',
  savedButTaken: (court: string) => `Jogo guardado, mas entretanto ${court} ficou ocupado`,
  playersAreBusy: 'Há quem já jogue a essa hora',
  playsAlso: (names: string, count: number) => `${names} ${count === 1 ? 'tem' : 'têm'} outro jogo a essa hora:`,
  savedButBusy: 'Jogo guardado, mas entretanto há quem jogue noutro à mesma hora',
  hasOwnMatch: (name: string) => `${name} já joga a essa hora`,
  chooseAnyway: 'Escolher mesmo assim',
  moveOne: 'Muda um dos jogos para outra hora ou outro campo.',
  understood: 'Entendi',
  isOfThisMatch: 'É mesmo deste jogo?',
  playedOn: (slot: string) => `O jogo está marcado para ${slot}.`,
  sendAnyway: 'Sim, é deste jogo',
};

const enGB: typeof ptPT = {
  cancel: 'Cancel',
  courtIsTaken: (court) => `${court} is already taken`,
  playsThere: 'Already playing there at that time:',
  scheduleAnyway: 'Schedule anyway',
  savedButTaken: (court) => `Match saved, but ${court} has been taken in the meantime`,
  playersAreBusy: 'A player already has a match at that time',
  playsAlso: (names, count) => `${names} ${count === 1 ? 'has' : 'have'} another match at that time:`,
  savedButBusy: 'Match saved, but a player now has another match at the same time',
  hasOwnMatch: (name) => `${name} already plays at that time`,
  chooseAnyway: 'Choose anyway',
  moveOne: 'Move one of the matches to another time or court.',
  understood: 'Got it',
  isOfThisMatch: 'Is this result for this match?',
  playedOn: (slot) => `The match is scheduled for ${slot}.`,
  sendAnyway: 'Yes, it’s this match',
};

const esES: typeof ptPT = {
  cancel: 'Cancelar',
  courtIsTaken: (court) => `${court} ya no está libre`,
  playsThere: 'A esa hora juegan allí:',
  scheduleAnyway: 'Programar igualmente',
  savedButTaken: (court) => `Partido guardado, pero ${court} ya no está libre`,
  playersAreBusy: 'Alguien ya juega a esa hora',
  playsAlso: (names, count) => `${names} ${count === 1 ? 'tiene' : 'tienen'} otro partido a esa hora:`,
  savedButBusy: 'Partido guardado, pero un jugador tiene ahora otro a la misma hora',
  hasOwnMatch: (name) => `${name} ya juega a esa hora`,
  chooseAnyway: 'Elegir igualmente',
  moveOne: 'Cambia uno de los partidos a otra hora u otra pista.',
  understood: 'Entendido',
  isOfThisMatch: '¿Es de este partido?',
  playedOn: (slot) => `El partido está programado para ${slot}.`,
  sendAnyway: 'Sí, es de este partido',
};

export const matchQuestionTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
