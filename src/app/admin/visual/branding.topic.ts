import { computed, inject, linkedSignal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { AppLanguage } from '../../core/language/app-language';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import {
  brandingOf,
  hasSameColors,
  usualColors,
  type BrandColors,
  type BrandingForm,
  type VisualPreset,
} from './branding.rules';
import { liveForm } from '../../shared/live-form';
import { brandingMessages } from './branding.texts';

/** Edits the selected league's colours and language. Its name and pictures are edited elsewhere. */
export function brandingTopic() {
  const leagues = inject(LeagueContextService);
  const isConfigured = inject(FirebaseAuthService).isConfigured();
  const data = injectDataService();
  const { selectedLeague } = leagues;

  const leagueId = computed(() => selectedLeague()?.id);
  const fields = liveForm(() => brandingOf(selectedLeague()), leagueId);
  const form = fields.value;
  const outcome = linkedSignal<string | undefined, { readonly message?: string; readonly error?: string }>({
    source: leagueId,
    computation: () => ({}),
  });
  const { busy: saving, run } = oneAtATime((error) => outcome.set(error ? { error } : {}), leagueId);
  const canSave = computed(() => form().leagueName.trim() !== '');

  function edit(changes: Partial<BrandingForm>): void {
    fields.edit(changes);
    outcome.set({});
  }
  const colorInput = (name: keyof BrandColors) => (event: Event) => {
    const value = (event.target as Partial<HTMLInputElement> | null)?.value || usualColors[name];
    edit({ colors: { ...form().colors, [name]: value } });
  };

  async function saveLeagueBranding(): Promise<void> {
    const [league, edited] = [selectedLeague(), form()];
    if (!league || saving()) return;
    const messages = brandingMessages[edited.language];
    if (!canSave()) return outcome.set({ error: messages.nameMissing });
    await run(async () => {
      const changes = { defaultLanguage: edited.language, colors: edited.colors };
      await fields.save(async () => (await data()).changeLeague(league.id, changes));
      if (leagueId() === league.id) outcome.set({ message: isConfigured ? messages.saved : messages.savedHere });
    }, messages.failed);
  }

  return {
    selectedLeague,
    form,
    outcome: outcome.asReadonly(),
    saving,
    canSave,
    applyVisualPreset: ({ colors }: VisualPreset) => edit({ colors }),
    isVisualPresetActive: ({ colors }: VisualPreset): boolean => hasSameColors(form().colors, colors),
    onPrimaryColorInput: colorInput('primary'),
    onSecondaryColorInput: colorInput('secondary'),
    onAccentColorInput: colorInput('accent'),
    onLeagueLanguageChange: (language: AppLanguage) => edit({ language }),
    saveLeagueBranding,
  };
}
