import type { InLanguages } from '../../core/language/app-language';
import type { Question } from '../../shared/dialogs.service';

/** The question before the only copy of a new league or of a list of players may be deleted. */
export const discardSentTexts: InLanguages<Question> = {
  'pt-PT': {
    heading: 'Apagar o que escreveste?',
    message: 'A app não sabe se ficou guardado no clube. Se não ficou, tens de o escrever outra vez.',
    confirm: 'Apagar',
    cancel: 'Não apagar',
    destructive: true,
  },
  'en-GB': {
    heading: 'Delete what you have entered?',
    message: 'The app does not know whether it was stored in the club. If it was not, you will have to enter it again.',
    confirm: 'Delete',
    cancel: 'Don’t delete',
    destructive: true,
  },
  'es-ES': {
    heading: '¿Borrar lo que has escrito?',
    message: 'La app no sabe si quedó guardado en el club. Si no, tendrás que escribirlo otra vez.',
    confirm: 'Borrar',
    cancel: 'No borrar',
    destructive: true,
  },
};
