import type { AppLanguage } from '../../../core/language/app-language';

const ptPT = {
  nameMissing: 'Indica o novo nome da liga.',
  nameTaken: (name: string) => `Já existe uma liga com o nome ${name}.`,
  saved: 'Detalhes da liga atualizados.',
  notSaved: 'Erro ao atualizar detalhes da liga.',
  deletionOpen: 'Confirma a eliminação escrevendo APAGAR.',
  notDeleted: 'Erro ao apagar a liga.',
};

const enGB: typeof ptPT = {
  nameMissing: 'Enter the new name of the league.',
  nameTaken: (name) => `There is already a league called ${name}.`,
  saved: 'League details updated.',
  notSaved: 'The league details could not be updated.',
  deletionOpen: 'Confirm the deletion by typing APAGAR.',
  notDeleted: 'The league could not be deleted.',
};

const esES: typeof ptPT = {
  nameMissing: 'Indica el nuevo nombre de la liga.',
  nameTaken: (name) => `Ya existe una liga con el nombre ${name}.`,
  saved: 'Detalles de la liga actualizados.',
  notSaved: 'Error al actualizar los detalles de la liga.',
  deletionOpen: 'Confirma la eliminación escribiendo APAGAR.',
  notDeleted: 'Error al eliminar la liga.',
};

export const leaguesTexts: Readonly<Record<AppLanguage, typeof ptPT>> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
