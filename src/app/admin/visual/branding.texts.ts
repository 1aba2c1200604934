import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  nameMissing: 'O nome da liga não pode ficar vazio.',
  saved: 'Branding da liga guardado com sucesso.',
  savedHere: 'Branding da liga atualizado localmente.',
  failed: 'Erro ao guardar branding.',
};

/** Messages of the form, in the league's language, which the user selects in the same form. */
export const brandingMessages: InLanguages<typeof ptPT> = {
  'pt-PT': ptPT,
  'en-GB': {
    nameMissing: 'League name cannot be empty.',
    saved: 'League branding saved successfully.',
    savedHere: 'League branding updated locally.',
    failed: 'Error saving branding.',
  },
  'es-ES': {
    nameMissing: 'El nombre de la liga no puede quedar vacío.',
    saved: 'Branding de la liga guardado correctamente.',
    savedHere: 'Branding de la liga actualizado localmente.',
    failed: 'Error al guardar el branding.',
  },
};
