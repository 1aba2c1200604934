import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  pickerTitle: 'Escolher clube ou liga',
  current: 'Atual',
  clubWithoutLeagues: 'Área do clube · Sem ligas',
  club: 'Clube',
};
export type LeagueTopbarTexts = typeof ptPT;

const enGB: LeagueTopbarTexts = {
  pickerTitle: 'Choose club or league',
  current: 'Current',
  clubWithoutLeagues: 'Club area · No leagues',
  club: 'Club',
};

const esES: LeagueTopbarTexts = {
  pickerTitle: 'Elegir club o liga',
  current: 'Actual',
  clubWithoutLeagues: 'Área del club · Sin ligas',
  club: 'Club',
};

export const leagueTopbarTexts: InLanguages<LeagueTopbarTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
