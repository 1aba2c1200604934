import type { AppLanguage } from '../core/language/app-language';

const ptPT = {
  cancel: 'Cancelar',
  courtIsTaken: (court: string) => `${court} já está ocupado`,
  playsThere: 'A essa hora jogam lá:',
  scheduleAnyway: 'Marcar mesmo assim',
  savedButTaken: (court: string) => `Jogo guardado, mas entretanto ${court} ficou ocupado`,
  moveOne: 'Muda um dos jogos para outra hora ou outro campo.',
  understood: 'Entendi',
  isOfThisMatch: 'É mesmo deste jogo?',
  playedOn: (slot: string) => `O jogo está marcado para ${slot}.`,
  sendAnyway: 'Sim, é deste jogo',
};

const enGB: typeof ptPT = {
  cancel: 'Cancel',
  courtIsTaken: (court) => `${court} is already taken`,
  playsThere: 'These play there at that time:',
  scheduleAnyway: 'Schedule anyway',
  savedButTaken: (court) => `Match saved, but ${court} has been taken meanwhile`,
  moveOne: 'Move one of the matches to another time or court.',
  understood: 'Got it',
  isOfThisMatch: 'Is it really of this match?',
  playedOn: (slot) => `The match is scheduled for ${slot}.`,
  sendAnyway: 'Yes, it’s this match',
};

const esES: typeof ptPT = {
  cancel: 'Cancelar',
  courtIsTaken: (court) => `${court} ya no está libre`,
  playsThere: 'A esa hora juegan allí:',
  scheduleAnyway: 'Programar igualmente',
  savedButTaken: (court) => `Partido guardado, pero ${court} ya no está libre`,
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
