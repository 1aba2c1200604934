import type { AppLanguage } from '../core/language/app-language';

const ptPT = {
  title: 'Preparação por concluir',
  complete: 'Concluir preparação',
  storing: 'Esta liga está a ser guardada. Os jogadores ainda não a veem.',
  cutOff: 'A gravação desta liga ficou a meio. Os jogadores ainda não a veem: conclui-a ou apaga-a.',
};

const enGB: typeof ptPT = {
  title: 'Setup not finished',
  complete: 'Finish setup',
  storing: 'This league is being saved. Players cannot see it yet.',
  cutOff: 'This league was only partly saved. Players cannot see it yet: finish it or delete it.',
};

const esES: typeof ptPT = {
  title: 'Preparación sin terminar',
  complete: 'Terminar preparación',
  storing: 'Esta liga se está guardando. Los jugadores todavía no la ven.',
  cutOff: 'Esta liga solo se guardó en parte. Los jugadores todavía no la ven: termínala o elimínala.',
};

/** Texts for a league that is still being stored, or whose storing was interrupted. */
export const unfinishedLeagueTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
