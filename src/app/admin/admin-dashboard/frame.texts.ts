import type { InLanguages } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';
import type { SeasonPhase } from '../../core/names/season-phase.rules';

const ptPT = {
  menu: 'Navegação',
  comingSoon: 'Brevemente',
  attention: (count: number): string => inNumber(`${count} ponto(s) de atenção`),
  noSections: 'Sem acesso ao Admin Dashboard.',
  deniedTitle: 'Sem acesso a esta secção',
  deniedBody: 'O teu perfil atual não tem permissão para ver esta área do Admin Dashboard.',
  done: 'Ação concluída',
  attentionNeeded: 'Atenção',
  closeMessage: 'Fechar',
  loadFailedTitle: 'A secção não abriu',
  loadFailedBody: 'Verifica a ligação à internet e tenta de novo.',
  tryAgain: 'Tentar novamente',
  phases: {
    preparation: 'Época em preparação',
    roster_confirmed: 'Plantéis confirmados',
    in_progress: 'Época em curso',
    closed: 'Época encerrada',
  } satisfies Record<SeasonPhase, string>,
};

const enGB: typeof ptPT = {
  menu: 'Navigation',
  comingSoon: 'Coming soon',
  attention: (count) => inNumber(`${count} attention item(s)`),
  noSections: 'No access to the Admin Dashboard.',
  deniedTitle: 'No access to this section',
  deniedBody: 'Your current profile does not have permission to view this Admin Dashboard area.',
  done: 'Action completed',
  attentionNeeded: 'Attention',
  closeMessage: 'Close',
  loadFailedTitle: 'The section did not open',
  loadFailedBody: 'Check your internet connection and try again.',
  tryAgain: 'Try again',
  phases: {
    preparation: 'Season in preparation',
    roster_confirmed: 'Rosters confirmed',
    in_progress: 'Season in progress',
    closed: 'Season closed',
  },
};

const esES: typeof ptPT = {
  menu: 'Navegación',
  comingSoon: 'Próximamente',
  attention: (count) => inNumber(`${count} punto(s) de atención`),
  noSections: 'Sin acceso al panel de administración.',
  deniedTitle: 'Sin acceso a esta sección',
  deniedBody: 'Tu perfil actual no tiene permiso para ver esta área del panel de administración.',
  done: 'Acción completada',
  attentionNeeded: 'Atención',
  closeMessage: 'Cerrar',
  loadFailedTitle: 'La sección no se ha abierto',
  loadFailedBody: 'Comprueba la conexión a internet e inténtalo de nuevo.',
  tryAgain: 'Intentar de nuevo',
  phases: {
    preparation: 'Temporada en preparación',
    roster_confirmed: 'Plantillas confirmadas',
    in_progress: 'Temporada en curso',
    closed: 'Temporada cerrada',
  },
};

export type FrameTexts = typeof ptPT;
export const frameTexts: InLanguages<FrameTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
