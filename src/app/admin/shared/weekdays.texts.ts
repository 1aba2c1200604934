import type { InLanguages } from '../../core/language/app-language';

export const daysMissing: InLanguages<string> = {
  'pt-PT': 'Escolhe pelo menos um dia preferencial.',
  'en-GB': 'Choose at least one preferred day.',
  'es-ES': 'Elige al menos un día preferente.',
};
