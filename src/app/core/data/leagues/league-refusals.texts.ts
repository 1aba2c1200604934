import type { AppLanguage } from '../../language/app-language';

const ptPT = {
  matchMissing: 'Jogo não encontrado.',
  substituteMissing: 'Jogador de origem e substituto são obrigatórios.',
  newDateMissing: 'A alteração de data não tem uma nova data/hora válida.',
  divisionsNotLoaded: 'Não foi possível ler todas as divisões da época. Tenta de novo.',
  rostersChanged: 'Os plantéis mudaram entretanto. Vê como estão agora e tenta de novo.',
  rulesChanged: 'As regras da liga mudaram entretanto. Vê como estão agora e tenta de novo.',
  resultChanged: 'Um resultado mudou entretanto. Vê como está a tabela agora e tenta de novo.',
  plansChanged: 'As definições da próxima época mudaram entretanto. Tenta de novo.',
  seasonCreated: 'Entretanto foi criada uma época nesta liga. Atualiza a liga e tenta de novo.',
  leagueNotChosen: 'Liga por selecionar.',
  leagueInvalid: 'Liga inválida.',
  leagueDeleted: 'Esta liga já não existe. Atualiza a lista das ligas.',
  leagueUnfinished: (name: string): string =>
    `A liga ${name} já começou a ser preparada, e ainda não está concluída. Conclui-a ou apaga-a em Ligas do clube.`,
  tooManyNamesakes: 'Já existem demasiadas ligas com este nome. Escolhe outro nome.',
  clubWithoutName: 'Clube inválido para atualizar a identidade.',
  clubWithoutRights: 'Clube inválido para guardar as permissões.',
  clubNotChosen: 'Seleciona um clube antes de guardar as permissões.',
  clubOfSupportGone: 'O clube da sessão de suporte já não existe.',
  tooManyLeagues: 'O clube tem demasiadas ligas para atualizar numa única operação.',
  disabledHere: 'O clube desativou a tua conta. Fala com quem gere o clube.',
  disabledThere: 'A conta desta pessoa está desativada no clube. Reativa-a primeiro.',
};

const enGB: typeof ptPT = {
  matchMissing: 'Match not found.',
  substituteMissing: 'Choose the player and their substitute.',
  newDateMissing: 'The change has no valid new date and time.',
  divisionsNotLoaded: 'Not all divisions of the season could be read. Try again.',
  rostersChanged: 'The rosters have changed in the meantime. Check them and try again.',
  rulesChanged: 'The rules of the league have changed in the meantime. Check them and try again.',
  resultChanged: 'A result has changed in the meantime. Check the table and try again.',
  plansChanged: 'The settings for next season have changed in the meantime. Try again.',
  seasonCreated: 'A season has been created in this league in the meantime. Refresh the league and try again.',
  leagueNotChosen: 'Choose a league first.',
  leagueInvalid: 'This league is not valid.',
  leagueDeleted: 'This league no longer exists. Refresh the list of leagues.',
  leagueUnfinished: (name) =>
    `The setup of the league ${name} has not been finished. Finish or delete the league in the club’s list of leagues.`,
  tooManyNamesakes: 'There are already too many leagues with this name. Choose another name.',
  clubWithoutName: 'Enter a name for the club.',
  clubWithoutRights: 'Choose a club before you save the permissions.',
  clubNotChosen: 'Choose a club before you save the permissions.',
  clubOfSupportGone: 'The club of this support session no longer exists.',
  tooManyLeagues: 'The club has too many leagues to update them all at once.',
  disabledHere: 'The club has disabled your account. Talk to the people who run the club.',
  disabledThere: 'This person’s account is disabled in the club. Reactivate it first.',
};

const esES: typeof ptPT = {
  matchMissing: 'Partido no encontrado.',
  substituteMissing: 'Elige al jugador y a quien lo sustituye.',
  newDateMissing: 'El cambio no tiene una nueva fecha y hora válidas.',
  divisionsNotLoaded: 'No se pudieron leer todas las divisiones de la temporada. Inténtalo de nuevo.',
  rostersChanged: 'Las plantillas han cambiado mientras tanto. Mira cómo están ahora e inténtalo de nuevo.',
  rulesChanged: 'Las reglas de la liga han cambiado mientras tanto. Mira cómo están ahora e inténtalo de nuevo.',
  resultChanged: 'Un resultado ha cambiado mientras tanto. Mira cómo está la tabla ahora e inténtalo de nuevo.',
  plansChanged: 'La configuración de la próxima temporada ha cambiado mientras tanto. Inténtalo de nuevo.',
  seasonCreated: 'Mientras tanto se ha creado una temporada en esta liga. Actualiza la liga e inténtalo de nuevo.',
  leagueNotChosen: 'Elige primero una liga.',
  leagueInvalid: 'Esta liga no es válida.',
  leagueDeleted: 'Esta liga ya no existe. Actualiza la lista de ligas.',
  leagueUnfinished: (name) =>
    `La liga ${name} ya se empezó a preparar y todavía no está terminada. Termínala o elimínala en las ligas del club.`,
  tooManyNamesakes: 'Ya existen demasiadas ligas con este nombre. Elige otro nombre.',
  clubWithoutName: 'Indica un nombre para el club.',
  clubWithoutRights: 'Selecciona un club antes de guardar los permisos.',
  clubNotChosen: 'Selecciona un club antes de guardar los permisos.',
  clubOfSupportGone: 'El club de la sesión de soporte ya no existe.',
  tooManyLeagues: 'El club tiene demasiadas ligas para actualizarlas de una vez.',
  disabledHere: 'El club ha desactivado tu cuenta. Habla con quien gestiona el club.',
  disabledThere: 'La cuenta de esta persona está desactivada en el club. Reactívala primero.',
};

export const leagueRefusals: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
