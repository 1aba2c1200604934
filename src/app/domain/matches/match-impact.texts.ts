import type { InLanguages } from '../../core/language/app-language';

/** Why a match brings a replaced player or a substitute no points. */
const ptPT = {
  replaced: 'Jogador substituído: fica com 0 pontos neste jogo.',
  substitute: 'Substituto convidado: joga no canal/jogo, mas não pontua na classificação.',
};

const enGB: typeof ptPT = {
  replaced: 'Replaced player: gets 0 points in this match.',
  substitute: 'Guest substitute: plays this match, but does not score in the standings.',
};

const esES: typeof ptPT = {
  replaced: 'Jugador sustituido: se queda con 0 puntos en este partido.',
  substitute: 'Suplente invitado: juega este partido, pero no puntúa en la clasificación.',
};

export const impactNotes: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
