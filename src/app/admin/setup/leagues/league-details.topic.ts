import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { League } from '../../../core/data/leagues/league.record';
import { injectFileStorage } from '../../../core/files/lazy-file-storage';
import { slugOf } from '../../../core/names/text-keys';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { nowText } from '../../../core/tools/time';
import { logoChoiceTopic } from '../../shared/logo-choice.topic';
import { refusalText } from '../../shared/refusal-text';
import type { LeagueRowsTopic } from './league-rows.topic';
import { leaguesTexts } from './leagues.texts';
import { setupRefusals } from '../setup.texts';
import { findLeagueNameConflict } from '../wizard/wizard.rules';
import { liveForm } from '../../../shared/live-form';
import { AppLanguageService } from '../../../core/language/app-language.service';

/** Colours for a league without a logo. The first is the default. */
export const leaguePresetColors = ['#0f766e', '#2563eb', '#7c3aed', '#f59e0b'] as const;

export type LeagueDetailsTopic = ReturnType<typeof leagueDetailsTopic>;

export function leagueDetailsTopic(rows: LeagueRowsTopic) {
  const leagues = inject(LeagueContextService);
  const { language } = inject(AppLanguageService);
  const texts = () => leaguesTexts[language()];
  const data = injectDataService();
  const files = injectFileStorage();
  const logo = logoChoiceTopic();

  const opened = signal<League | null>(null);
  /** The league in the dialog, with changes that other admins make while the dialog is open. */
  const pendingRenameLeague = computed(() => leagues.getLeagueById(opened()?.id ?? '') ?? opened());
  const form = liveForm(() => ({ name: pendingRenameLeague()?.name ?? '' }));
  const presetColor = signal<string | null>(null);
  const error = signal<string | null>(null);
  const saving = oneAtATime(error);
  const explained = (failure: unknown): string =>
    refusalText(failure, { ...setupRefusals[language()], other: texts().notSaved });

  function open(league: League | null): void {
    opened.set(league);
    form.discard();
    logo.start(() => {
      const { logoUrl: url = '', logoStoragePath: storagePath = '' } = pendingRenameLeague() ?? {};
      return { url, storagePath };
    });
    presetColor.set(null);
    error.set(null);
  }

  function choosePreset(color: string): void {
    presetColor.set(color);
    logo.start();
    error.set(null);
  }

  async function confirmRenameSetupLeague(): Promise<void> {
    const league = pendingRenameLeague();
    const newName = form.value().name.trim();
    if (!league || saving.busy()) return;
    if (!newName) return error.set(texts().nameMissing);
    const conflict = findLeagueNameConflict(newName, rows.availableLeagues(), league.id);
    if (conflict) return error.set(texts().nameTaken(conflict.name));

    await saving.run(async (isHere) => {
      // Only the edits: another admin may change the other fields during the upload.
      await form.save(async (edits) => {
        const { url, storagePath } = await logo.store(async (file) =>
          (await files()).uploadLeagueLogo({ leagueId: league.id, file }),
        );
        const primary = presetColor();
        await (
          await data()
        ).changeLeague(league.id, {
          ...edits,
          ...('name' in edits && { name: newName, slug: slugOf(newName) || league.slug || league.id }),
          ...((logo.hasFile() || primary) && { logoUrl: url, logoStoragePath: storagePath }),
          setupUpdatedAt: nowText(),
          ...(primary && { colors: { ...league.colors, primary } }),
        });
      });
      if (isHere()) leagues.selectLeague(league);
      rows.showResult({ message: texts().saved, error: rows.error() ?? undefined });
      open(null);
    }, explained);
  }

  return {
    pendingRenameLeague,
    renameLeagueName: computed(() => form.value().name),
    renameLeagueLogoUrl: logo.url,
    renameLeaguePresetColor: presetColor.asReadonly(),
    renameLeagueError: error.asReadonly(),
    renameLeagueSaving: saving.busy,
    requestRenameSetupLeague: (league: League) => open(league),
    cancelRenameSetupLeague: () => open(null),
    onRenameLeagueNameInput: (name: string) => {
      form.edit({ name });
      error.set(null);
    },
    onRenameLeagueLogoFileSelected: (event: Event) => {
      error.set(logo.choose(event) ?? null);
      if (logo.hasFile()) presetColor.set(null);
    },
    selectRenameLeagueLogoPreset: choosePreset,
    removeRenameLeagueLogo: () => choosePreset(leaguePresetColors[0]),
    confirmRenameSetupLeague,
  };
}
