import type { AdminDashboardTexts } from '../shared/admin-dashboard.texts';
import type { AdminSectionKey } from '../../core/rights/admin-permissions.rules';

export type ShownSection = Exclude<AdminSectionKey, 'notifications' | 'seasons' | 'data'>;

/** The sections of the dashboard, in the order of the menu. */
export const shownSections = [
  'overview',
  'visual',
  'structure',
  'setup',
  'players',
  'training',
  'roles',
  'matches',
  'chat',
  'broadcasts',
  'audit',
] as const satisfies readonly ShownSection[];

export interface NavigationEntry {
  readonly key: ShownSection;
  readonly title: string;
  readonly body: string;
  readonly active: boolean;
  /** True if the menu lists the section, but the section is not available yet. */
  readonly comingSoon: boolean;
  readonly count: number;
}

const entryTexts: Readonly<
  Record<ShownSection, (texts: AdminDashboardTexts) => readonly [title: string, body: string]>
> = {
  overview: (texts) => [texts.sidebarOverviewTitle, texts.sidebarOverviewBody],
  visual: (texts) => [texts.sidebarVisualTitle, texts.sidebarVisualBody],
  structure: (texts) => [texts.sidebarStructureTitle, texts.sidebarStructureBody],
  setup: (texts) => [texts.sidebarSetupTitle, texts.sidebarSetupBody],
  players: (texts) => [texts.sidebarPlayersTitle, texts.sidebarPlayersBody],
  training: ({ sectionTitles, sectionBodies }) => [sectionTitles.training, sectionBodies.training],
  roles: ({ sectionTitles, sectionBodies }) => [sectionTitles.roles, sectionBodies.roles],
  matches: (texts) => [texts.sidebarMatchesTitle, texts.sidebarMatchesBody],
  chat: ({ sectionTitles, sectionBodies }) => [sectionTitles.chat, sectionBodies.chat],
  broadcasts: (texts) => [texts.sidebarBroadcastsTitle, texts.sidebarBroadcastsBody],
  audit: (texts) => [texts.sidebarAuditTitle, texts.sidebarAuditBody],
};

interface NavigationScene {
  readonly texts: AdminDashboardTexts;
  readonly selected: string;
  readonly canAccess: (key: string) => boolean;
  readonly visualSettingsEnabled: boolean;
  /** The number of open tasks in each section. */
  readonly toDo: Partial<Record<ShownSection, number | undefined>>;
}

export const navigationEntries = (scene: NavigationScene): readonly NavigationEntry[] =>
  shownSections.flatMap((key) => {
    const comingSoon = key === 'visual' && !scene.visualSettingsEnabled;
    if (!comingSoon && !scene.canAccess(key)) return [];
    const [title, body] = entryTexts[key](scene.texts);
    const active = key === scene.selected;
    return [{ key, title, body, active, comingSoon, count: scene.toDo[key] ?? 0 }];
  });
