import type { InLanguages } from '../language/app-language';

const ptPT = {
  notConfigured: 'Serviço de autenticação indisponível. Preenche primeiro o ficheiro firebase.config.',
};

const enGB: typeof ptPT = { notConfigured: 'Accounts are not available: fill in firebase.config first.' };

const esES: typeof ptPT = { notConfigured: 'Las cuentas no están disponibles: completa primero firebase.config.' };

export const accountRefusals: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
