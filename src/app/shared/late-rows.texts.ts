import type { InLanguages } from '../core/language/app-language';

export const lateRowsTexts: InLanguages<string> = {
  'pt-PT': 'O servidor ainda está a preparar isto. Espera um pouco.',
  'en-GB': 'The server is still preparing this. Bear with us.',
  'es-ES': 'El servidor todavía está preparando esto. Espera un poco.',
};
