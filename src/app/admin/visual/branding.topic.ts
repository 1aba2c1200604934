import { computed, inject, linkedSignal, signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { League } from '../../core/data/leagues/league.record';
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
import { brandingMessages } from './branding.texts';

/** Edits the selected league's colours and language. Its name and pictures are edited elsewhere. */
export function brandingTopic() {
  const leagues = inject(LeagueContextService);
  const isConfigured = inject(FirebaseAuthService).isConfigured();
  const data = injectDataService();
  const { selectedLeague } = leagues;
  const saving = signal(false);

  const leagueId = computed(() => selectedLeague()?.id);
  // An update of the same league keeps unsaved edits.
  const form = linkedSignal<League | null, BrandingForm | null>({
    source: selectedLeague,
    computation: (league, previous) =>
      league && (league.id === previous?.source?.id ? previous.value : brandingOf(league)),
  });
  const outcome = linkedSignal<string | undefined, { readonly message?: string; readonly error?: string }>({
    source: leagueId,
    computation: () => ({}),
  });
  const canSave = computed(() => !!form()?.leagueName.trim());

  function edit(changes: Partial<BrandingForm>): void {
    form.update((held) => held && { ...held, ...changes });
    outcome.set({});
  }
  const colorInput = (name: keyof BrandColors) => (event: Event) => {
    const value = (event.target as Partial<HTMLInputElement> | null)?.value || usualColors[name];
    edit({ colors: { ...(form()?.colors ?? usualColors), [name]: value } });
  };

  async function saveLeagueBranding(): Promise<void> {
    const [league, edited] = [selectedLeague(), form()];
    if (!league || !edited || saving()) return;
    const messages = brandingMessages[edited.language];
    if (!canSave()) return outcome.set({ error: messages.nameMissing });
    saving.set(true);
    outcome.set({});
    const showOutcome = (result: { readonly message?: string; readonly error?: string }) => {
      if (leagueId() === league.id) outcome.set(result);
    };
    try {
      await (await data()).changeLeague(league.id, { defaultLanguage: edited.language, colors: edited.colors });
      showOutcome({ message: isConfigured ? messages.saved : messages.savedHere });
    } catch (failure) {
      showOutcome({ error: failureText(failure, messages.failed) });
    } finally {
      saving.set(false);
    }
  }

  return {
    selectedLeague,
    form: form.asReadonly(),
    outcome: outcome.asReadonly(),
    saving: saving.asReadonly(),
    canSave,
    applyVisualPreset: ({ colors }: VisualPreset) => edit({ colors }),
    isVisualPresetActive: ({ colors }: VisualPreset): boolean => hasSameColors(form()?.colors ?? usualColors, colors),
    onPrimaryColorInput: colorInput('primary'),
    onSecondaryColorInput: colorInput('secondary'),
    onAccentColorInput: colorInput('accent'),
    onLeagueLanguageChange: (language: AppLanguage) => edit({ language }),
    saveLeagueBranding,
  };
}
