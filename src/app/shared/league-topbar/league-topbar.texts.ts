import type { AppLanguage } from '../../core/language/app-language';

const ptPT = {
  pickerTitle: 'Escolher clube ou liga',
  current: 'Atual',
  clubWithoutLeagues: 'Área do clube · Sem ligas',
  club: 'Clube',
  loading: 'A carregar ligas...',
  noOtherOptions: 'Não foram encontrados outros clubes ou ligas ativos para esta conta.',
  reloadFailed: 'Não foi possível atualizar as ligas. Tenta novamente.',
};
export type LeagueTopbarTexts = typeof ptPT;

const enGB: LeagueTopbarTexts = {
  pickerTitle: 'Choose club or league',
  current: 'Current',
  clubWithoutLeagues: 'Club area · No leagues',
  club: 'Club',
  loading: 'Loading leagues...',
  noOtherOptions: 'No other active clubs or leagues were found for this account.',
  reloadFailed: 'The leagues could not be refreshed. Please try again.',
};

const esES: LeagueTopbarTexts = {
  pickerTitle: 'Elegir club o liga',
  current: 'Actual',
  clubWithoutLeagues: 'Área del club · Sin ligas',
  club: 'Club',
  loading: 'Cargando ligas...',
  noOtherOptions: 'No se encontraron otros clubes o ligas activos para esta cuenta.',
  reloadFailed: 'No se pudieron actualizar las ligas. Inténtalo de nuevo.',
};

export const leagueTopbarTexts: Readonly<Record<AppLanguage, LeagueTopbarTexts>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
