/*
 * Texts of the match labels and player details in three languages. The Portuguese object sets the
 * shape, and the compiler holds the other two to it. Callers pick a language from
 * `matchLabelTexts` and read the texts from there.
 */
import type { InLanguages } from '../../../core/language/app-language';

/**
 * A new text starts here: its key then becomes mandatory in the other languages.
 */
const ptPT = {
  rescheduleRequested: 'Pedido de adiamento',
  playedOn: 'Jogo',
  playersAccepted: (count: number, all: number) => `${count}/${all} jogadores aceitaram`,
  // A function instead of a prefix, as the word order differs: Spanish puts the duration first.
  overdueFor: (duration: string) => `Atrasado há ${duration}`,
  underOneMinute: 'menos de 1 min',
  missingDate: 'Data por definir',
  missingTime: 'Hora por definir',
  missingCourt: 'Campo por definir',
  dateField: 'data',
  timeField: 'hora',
  courtField: 'campo',
  division: 'Divisão',
  ranking: 'Ranking',
};

/**
 * `typeof ptPT` also gives the parameters of the functions their types.
 */
const enGB: typeof ptPT = {
  rescheduleRequested: 'Reschedule request',
  playedOn: 'Match',
  playersAccepted: (count, all) => `${count}/${all} players accepted`,
  overdueFor: (duration) => `Overdue for ${duration}`,
  underOneMinute: 'less than 1 min',
  missingDate: 'Date to be defined',
  missingTime: 'Time to be defined',
  missingCourt: 'Court to be defined',
  dateField: 'date',
  timeField: 'time',
  courtField: 'court',
  division: 'Division',
  ranking: 'Ranking',
};

const esES: typeof ptPT = {
  rescheduleRequested: 'Solicitud de aplazamiento',
  playedOn: 'Partido',
  playersAccepted: (count, all) => `${count}/${all} jugadores aceptaron`,
  overdueFor: (duration) => `${duration} de retraso`,
  underOneMinute: 'menos de 1 min',
  missingDate: 'Fecha por definir',
  missingTime: 'Hora por definir',
  missingCourt: 'Pista por definir',
  dateField: 'fecha',
  timeField: 'hora',
  courtField: 'pista',
  division: 'División',
  ranking: 'Ranking',
};

/**
 * The keys are the language codes that callers use as an index.
 */
export const matchLabelTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
