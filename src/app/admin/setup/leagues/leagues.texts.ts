import type { LeagueDeletion } from '../../../core/data/leagues/league-functions';
import type { InLanguages } from '../../../core/language/app-language';
import { inNumber } from '../../../core/language/plural.rules';

const ptPT = {
  nameMissing: 'Indica o novo nome da liga.',
  nameTaken: (name: string) => `Já existe uma liga com o nome ${name}.`,
  saved: 'Detalhes da liga atualizados.',
  notSaved: 'Erro ao atualizar detalhes da liga.',
  deletionOpen: 'Confirma a eliminação escrevendo APAGAR.',
  notDeleted: 'Erro ao apagar a liga.',
  deleted: (league: LeagueDeletion, keys: number) =>
    inNumber(
      `Liga apagada: ${league.seasonsDeleted} época(s), ${league.divisionsDeleted} divisão(ões), ${league.divisionMembersDeleted} jogador(es) da liga, ${league.matchesDeleted} jogo(s), ${league.chatChannelsDeleted} canal(is) e ${league.chatMessagesDeleted} mensagem(ns) removidos. ${keys} chave(s) locais limpas.`,
    ),
  removedHere: (keys: number) => inNumber(`Liga removida localmente. ${keys} chave(s) locais limpas.`),
};

const enGB: typeof ptPT = {
  nameMissing: 'Enter the new name of the league.',
  nameTaken: (name) => `There is already a league called ${name}.`,
  saved: 'League details updated.',
  notSaved: 'The league details could not be updated.',
  deletionOpen: 'Confirm the deletion by typing APAGAR.',
  notDeleted: 'The league could not be deleted.',
  deleted: (league, keys) =>
    inNumber(
      `League deleted, with ${league.seasonsDeleted} season(s), ${league.divisionsDeleted} division(s), ${league.divisionMembersDeleted} player(s), ${league.matchesDeleted} match(es), ${league.chatChannelsDeleted} channel(s) and ${league.chatMessagesDeleted} message(s). ${keys} local key(s) cleared.`,
    ),
  removedHere: (keys) => inNumber(`League removed on this device. ${keys} local key(s) cleared.`),
};

const esES: typeof ptPT = {
  nameMissing: 'Indica el nuevo nombre de la liga.',
  nameTaken: (name) => `Ya existe una liga con el nombre ${name}.`,
  saved: 'Detalles de la liga actualizados.',
  notSaved: 'Error al actualizar los detalles de la liga.',
  deletionOpen: 'Confirma la eliminación escribiendo APAGAR.',
  notDeleted: 'Error al eliminar la liga.',
  deleted: (league, keys) =>
    inNumber(
      `Liga eliminada, con ${league.seasonsDeleted} temporada(s), ${league.divisionsDeleted} división(es), ${league.divisionMembersDeleted} jugador(es), ${league.matchesDeleted} partido(s), ${league.chatChannelsDeleted} canal(es) y ${league.chatMessagesDeleted} mensaje(s). ${keys} clave(s) locales borradas.`,
    ),
  removedHere: (keys) => inNumber(`Liga eliminada en este dispositivo. ${keys} clave(s) locales borradas.`),
};

export const leaguesTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
