import { computed, DOCUMENT, inject, signal } from '@angular/core';

import { safeLocalStorage } from '../../core/tools/storage';

export const appearanceModes = ['light', 'dark', 'system'] as const;
export type AppearanceMode = (typeof appearanceModes)[number];

const key = 'tovalo-admin-appearance';

/** Light or dark mode of the dashboard, stored on this device. */
export function appearanceModeTopic() {
  const { defaultView: page } = inject(DOCUMENT);
  const stored = safeLocalStorage.read(key);
  const mode = signal<AppearanceMode>(appearanceModes.find((known) => known === stored) ?? 'system');

  return {
    isAppearanceMode: (wanted: AppearanceMode): boolean => mode() === wanted,
    resolvedAppearance: computed((): 'light' | 'dark' => {
      const chosen = mode();
      if (chosen !== 'system') return chosen;
      return page?.matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
    }),
    selectAppearanceMode(wanted: AppearanceMode): void {
      mode.set(wanted);
      safeLocalStorage.write(key, wanted);
      page?.dispatchEvent(new CustomEvent('admin-appearance-mode-changed', { detail: wanted }));
    },
  };
}
