import type { InLanguages } from '../core/language/app-language';

const ptPT = {
  disabled: (club: string) => `${club} desativou a tua conta`,
  disabledBody: (owner: string) =>
    `Deixaste de ter acesso às ligas, aulas e conversas deste clube. Se achas que é engano, fala com ${owner || 'quem gere o clube'}. Noutros clubes nada muda.`,
  suspended: (club: string) => `${club} está suspenso`,
  suspendedBody: () =>
    'Os jogos, conversas e resultados ficam guardados. Voltas a ter acesso quando o clube estiver ativo.',
  understood: 'Entendi',
};

const enGB: typeof ptPT = {
  disabled: (club) => `${club} has disabled your account`,
  disabledBody: (owner) =>
    `You no longer have access to the leagues, classes and chats of this club. If you think this is a mistake, talk to ${owner || 'the people who run the club'}. Nothing changes in other clubs.`,
  suspended: (club) => `${club} is suspended`,
  suspendedBody: () => 'Its matches, chats and results are kept. You can open it again once it is active.',
  understood: 'Got it',
};

const esES: typeof ptPT = {
  disabled: (club) => `${club} ha desactivado tu cuenta`,
  disabledBody: (owner) =>
    `Ya no tienes acceso a las ligas, clases y conversaciones de este club. Si crees que es un error, habla con ${owner || 'quien gestiona el club'}. En otros clubes no cambia nada.`,
  suspended: (club) => `${club} está suspendido`,
  suspendedBody: () =>
    'Los partidos, conversaciones y resultados se conservan. Podrás volver a abrirlo cuando esté activo.',
  understood: 'Entendido',
};

export const closedClubTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
