import { signal } from '@angular/core';

import type { ShownSection } from './navigation.rules';

const codeOf: Readonly<Record<ShownSection, () => Promise<unknown>>> = {
  overview: () => import('../overview/admin-overview-section.component'),
  visual: () => import('../visual/admin-visual-section.component'),
  structure: () => import('../structure/admin-structure-section.component'),
  setup: () => import('../setup/admin-setup-section.component'),
  players: () => import('../players/admin-players-section.component'),
  training: () => import('../training/admin-training-section.component'),
  roles: () => import('../roles/admin-roles-section.component'),
  matches: () => import('../matches/admin-matches-section.component'),
  chat: () => import('../chat/admin-chat-section.component'),
  broadcasts: () => import('../broadcasts/admin-broadcasts-section.component'),
  audit: () => import('../audit/admin-audit-section.component'),
};

const loaded = signal<ReadonlySet<string>>(new Set());

export const isCodeLoaded = (section: string): boolean => loaded().has(section);

/** Loads the code of a section. Angular doesn't retry a failed `@defer` block, so these blocks wait for this. */
export async function loadCode(section: ShownSection): Promise<void> {
  await codeOf[section]();
  loaded.update((sections) => new Set([...sections, section]));
}
