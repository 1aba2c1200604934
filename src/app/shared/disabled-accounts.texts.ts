import type { AppLanguage } from '../core/language/app-language';

const ptPT = {
  heading: (club: string) => `${club} desativou a tua conta`,
  message: (owner: string) =>
    `Deixaste de ter acesso às ligas, aulas e conversas deste clube. Se achas que é engano, fala com ${owner || 'quem gere o clube'}. Noutros clubes nada muda.`,
  understood: 'Entendi',
};

const enGB: typeof ptPT = {
  heading: (club) => `${club} has disabled your account`,
  message: (owner) =>
    `You no longer have access to the leagues, classes and chats of this club. If you think this is a mistake, talk to ${owner || 'whoever runs the club'}. Nothing changes in other clubs.`,
  understood: 'Got it',
};

const esES: typeof ptPT = {
  heading: (club) => `${club} ha desactivado tu cuenta`,
  message: (owner) =>
    `Ya no tienes acceso a las ligas, clases y conversaciones de este club. Si crees que es un error, habla con ${owner || 'quien gestiona el club'}. En otros clubes no cambia nada.`,
  understood: 'Entendido',
};

export const disabledAccountTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
