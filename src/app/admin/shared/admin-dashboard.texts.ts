import type { InLanguages } from '../../core/language/app-language';
import type { AdminSectionKey } from '../../core/rights/admin-permissions.rules';

type SectionTexts = Partial<Record<AdminSectionKey, string>>;

const ptPT = {
  sectionTitles: {
    overview: 'Resumo',
    structure: 'Estrutura & Regras',
    players: 'Jogadores & Divisões',
    training: 'Treinadores',
    broadcasts: 'Transmissões e Vídeos',
    roles: 'Roles & Permissões',
    matches: 'Jogos',
    chat: 'Chat & Canais',
    audit: 'Log de Auditoria',
  } satisfies SectionTexts,
  sectionBodies: {
    overview:
      'Centraliza aqui as ações de admin mais importantes: validar resultados, monitorizar a época ativa e manter a liga sob controlo.',
    structure: 'Define como a liga funciona: divisões, formato de jogo, scoring base, ajustes e regras de movimento.',
    players: 'Revê a distribuição dos jogadores e o equilíbrio entre divisões.',
    training: 'Adicionar e gerir Treinadores',
    broadcasts: 'Liga o canal YouTube e organiza diretos e gravações.',
    roles: 'Acessos e permissões do dashboard.',
    matches: 'Revê resultados submetidos, resolve conflitos e fecha jogos confirmados.',
    chat: 'Adicionar e gerir Canais',
    audit: 'Quem mudou o quê nesta liga.',
  } satisfies SectionTexts,
  navigationLabel: 'Navegação',
  sidebarOverviewTitle: 'Resumo',
  sidebarOverviewBody: 'Prioridades e estado atual',
  sidebarVisualTitle: 'Definições Visuais',
  sidebarVisualBody: 'Cores, idioma e identidade',
  sidebarStructureTitle: 'Estrutura & Regras',
  sidebarStructureBody: 'Modelo competitivo e regras',
  sidebarSetupTitle: 'Configuração da Liga',
  sidebarSetupBody: 'Base e gestão da liga',
  sidebarPlayersTitle: 'Jogadores & Divisões',
  sidebarPlayersBody: 'Roster e distribuição',
  sidebarMatchesTitle: 'Jogos',
  sidebarMatchesBody: 'Validação e ações rápidas',
  sidebarBroadcastsTitle: 'Transmissões e Vídeos',
  sidebarBroadcastsBody: 'Diretos, gravações e conteúdos',
  sidebarAuditTitle: 'Auditoria',
  sidebarAuditBody: 'Quem mudou o quê',
};
export type AdminDashboardTexts = typeof ptPT;

const enGB: AdminDashboardTexts = {
  sectionTitles: {
    overview: 'Overview',
    structure: 'Structure & Rules',
    players: 'Players & Divisions',
    training: 'Coaches',
    broadcasts: 'Broadcasts & Videos',
    roles: 'Roles & Permissions',
    matches: 'Matches & Validation',
    chat: 'Chat & Channels',
    audit: 'Audit Log',
  },
  sectionBodies: {
    overview:
      'Centralize the most important admin actions here: validate results, monitor the active season, and keep the league under control.',
    structure: 'Define how the league works: divisions, match format, base scoring, adjustments, and movement rules.',
    players: 'Review how the players are distributed and whether the divisions are balanced.',
    training: 'Add and manage coaches',
    broadcasts: 'Connect YouTube and organize live streams and recordings.',
    roles: 'Dashboard access and permissions.',
    matches: 'Review submitted scores, resolve conflicts, and finalize confirmed matches.',
    chat: 'Add and manage channels',
    audit: 'Who changed what in this league.',
  },
  navigationLabel: 'Navigation',
  sidebarOverviewTitle: 'Overview',
  sidebarOverviewBody: 'Priorities and current status',
  sidebarVisualTitle: 'Visual Settings',
  sidebarVisualBody: 'Colours, language and identity',
  sidebarStructureTitle: 'Structure & Rules',
  sidebarStructureBody: 'Competition model and rule setup',
  sidebarSetupTitle: 'League Setup',
  sidebarSetupBody: 'Foundation and management scope',
  sidebarPlayersTitle: 'Players & Divisions',
  sidebarPlayersBody: 'Roster structure and allocation',
  sidebarMatchesTitle: 'Matches',
  sidebarMatchesBody: 'Validation and quick actions',
  sidebarBroadcastsTitle: 'Broadcasts & Videos',
  sidebarBroadcastsBody: 'Live streams, recordings, and content',
  sidebarAuditTitle: 'Audit',
  sidebarAuditBody: 'Who changed what',
};

const esES: AdminDashboardTexts = {
  sectionTitles: {
    overview: 'Resumen',
    structure: 'Estructura y Reglas',
    players: 'Jugadores y Divisiones',
    training: 'Entrenadores',
    broadcasts: 'Transmisiones y Vídeos',
    roles: 'Roles y Permisos',
    matches: 'Partidos y Validación',
    chat: 'Chat & Canales',
    audit: 'Registro de Auditoría',
  },
  sectionBodies: {
    overview:
      'Centraliza aquí las acciones de admin más importantes: validar resultados, monitorizar la temporada activa y mantener la liga bajo control.',
    structure:
      'Define cómo funciona la liga: divisiones, formato del partido, puntuación base, ajustes y reglas de movimiento.',
    players: 'Revisa la distribución de los jugadores y el equilibrio entre divisiones.',
    training: 'Añadir y gestionar entrenadores',
    broadcasts: 'Conecta YouTube y organiza directos y grabaciones.',
    roles: 'Accesos y permisos del dashboard.',
    matches: 'Revisa resultados enviados, resuelve conflictos y cierra partidos confirmados.',
    chat: 'Añadir y gestionar canales',
    audit: 'Quién cambió qué en esta liga.',
  },
  navigationLabel: 'Navegación',
  sidebarOverviewTitle: 'Resumen',
  sidebarOverviewBody: 'Prioridades y estado actual',
  sidebarVisualTitle: 'Ajustes Visuales',
  sidebarVisualBody: 'Colores, idioma e identidad',
  sidebarStructureTitle: 'Estructura y Reglas',
  sidebarStructureBody: 'Modelo competitivo y reglas',
  sidebarSetupTitle: 'Configuración de la Liga',
  sidebarSetupBody: 'Base y gestión de la liga',
  sidebarPlayersTitle: 'Jugadores y Divisiones',
  sidebarPlayersBody: 'Roster y distribución',
  sidebarMatchesTitle: 'Partidos',
  sidebarMatchesBody: 'Validación y acciones rápidas',
  sidebarBroadcastsTitle: 'Transmisiones y Vídeos',
  sidebarBroadcastsBody: 'Directos, grabaciones y contenidos',
  sidebarAuditTitle: 'Auditoría',
  sidebarAuditBody: 'Quién cambió qué',
};

/** Used by the dashboard page and its section "Visual Settings". */
export const adminDashboardTexts: InLanguages<AdminDashboardTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
