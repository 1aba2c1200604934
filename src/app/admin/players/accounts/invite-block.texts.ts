import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  accounts: 'Contas',
  loading: 'A carregar jogadores do clube...',
  link: 'Link de convite',
  code: 'Código',
  copyCode: 'Copiar código',
  copy: 'Copiar',
  delete: 'Apagar',
};

const enGB: typeof ptPT = {
  accounts: 'Accounts',
  loading: 'Loading club players...',
  link: 'Invitation link',
  code: 'Code',
  copyCode: 'Copy code',
  copy: 'Copy',
  delete: 'Delete',
};

const esES: typeof ptPT = {
  accounts: 'Cuentas',
  loading: 'Cargando jugadores del club...',
  link: 'Enlace de invitación',
  code: 'Código',
  copyCode: 'Copiar código',
  copy: 'Copiar',
  delete: 'Eliminar',
};

/** Captions in the language of the app. */
export const inviteBlockTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
