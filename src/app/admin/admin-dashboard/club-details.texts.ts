import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  wrongName: 'Indica um nome de clube entre 2 e 120 caracteres.',
  files:
    'O serviço de ficheiros recusou esta alteração. Confirma que tens permissões de administração neste clube e tenta novamente.',
  records: 'Não tens permissão para alterar a identidade deste clube.',
  other: 'Não foi possível guardar o clube.',
};

const enGB: typeof ptPT = {
  wrongName: 'Enter a club name of 2 to 120 characters.',
  files: 'The file service refused this change. Make sure that you are an admin of this club, and try again.',
  records: 'You do not have permission to change the name and logo of this club.',
  other: 'The club could not be saved.',
};

const esES: typeof ptPT = {
  wrongName: 'Indica un nombre de club de entre 2 y 120 caracteres.',
  files: 'El servicio de archivos ha rechazado este cambio. Comprueba que administras este club e inténtalo de nuevo.',
  records: 'No tienes permiso para cambiar el nombre y el logo de este club.',
  other: 'No se pudo guardar el club.',
};

/** `files`, `records` and `other` explain why the club was not saved. */
export const clubDetailsTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
