import {
  getDefaultLeagueStructureSettings,
  longestSettingText,
  mostSettingItems,
  type AdjustmentRule,
  type LeagueCourt,
} from '../../src/app/core/data/leagues/league-structure.record';
import { defaultLeagueChatSettings } from '../../src/app/core/data/leagues/league-chat-settings.record';
import type { DivisionSchedulingPreference } from '../../src/app/core/data/leagues/league.record';
import type {
  SeasonTransitionDivisionSummary,
  SeasonTransitionPlayerMovement,
} from '../../src/app/core/data/competition/season-transition.record';
import type { DocumentChange, Draft } from '../documents/documents';
import { isFields, Timestamp, type Fields, type FieldValue } from '../documents/values';
import { collectionNameOf, touches } from './changes';

const court: LeagueCourt = { id: '', name: '', active: true, order: 1 };
const rule: AdjustmentRule = { id: '', name: '', description: '', trigger: 'manual', pointsDelta: 1, enabled: true };
const preference: DivisionSchedulingPreference = { divisionOrder: 1, preferredDaysOfWeek: [1] };
const movement: SeasonTransitionPlayerMovement = {
  playerId: '',
  playerName: '',
  movement: 'stayed',
  fromDivisionNumber: 1,
  toDivisionNumber: 1,
};
const division: SeasonTransitionDivisionSummary = {
  divisionNumber: 1,
  promoted: [movement],
  stayed: [movement],
  relegated: [movement],
};
const defaults = getDefaultLeagueStructureSettings();
const structure = {
  ...defaults,
  courts: [court],
  adjustmentRules: [rule],
  scheduling: { ...defaults.scheduling, startDate: '' },
};

/**
 * Valid examples of the settings, by collection and field. Stored settings must have the same structure, which is
 * nested too deeply for access rules to check.
 */
const samples: Readonly<Record<string, Readonly<Record<string, unknown>>>> = {
  leagues: {
    structureSettings: structure,
    nextSeasonStructureSettings: structure,
    nextSeasonDivisionSchedulingPreferences: [preference],
    chatSettings: { ...defaultLeagueChatSettings, customEmojis: [''] },
    adminDashboardSettings: { sections: {}, actions: {} },
  },
  seasonTransitions: { divisions: [division], totals: { promoted: 0, stayed: 0, relegated: 0 } },
};

/** Whether these settings of a league have the expected structure and size. */
export const isStructure = (value: unknown): boolean => isLike(value as FieldValue, structure);

/** Reverts settings with an unexpected structure or size, because every member's app loads them at each start. */
export function revertInvalidSettings(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const change of changes) {
    const { before, after } = change;
    const sample = samples[collectionNameOf(change.path)];
    if (!sample || !after) continue;
    const isInvalid = (fields: Fields, name: string) =>
      fields[name] !== undefined && !isLike(fields[name], sample[name]);
    if (!Object.keys(sample).some((name) => touches(change, name) && isInvalid(after.fields, name))) continue;
    // A later write may already have corrected the settings.
    const stored = draft.get(change.path)?.fields ?? {};
    const invalid = Object.keys(sample).filter((name) => isInvalid(stored, name));
    const kept = Object.entries(stored).filter(([name]) => !invalid.includes(name));
    const earlier = invalid.flatMap((name) => {
      const value = before?.fields[name];
      return value === undefined ? [] : [[name, value] as const];
    });
    if (invalid.length > 0) draft.set(change.path, Object.fromEntries([...kept, ...earlier]));
  }
}

/** The largest document per collection, in characters of JSON: more than the app ever writes. */
const largest: Readonly<Record<string, number>> = {
  chatMessageReports: 10_000,
  chats: 95_000,
  leagues: 95_000,
  /** A season transition lists every player of the league. */
  seasonTransitions: 250_000,
  users: 20_000,
};
const usualSize = 30_000;

/**
 * Reverts the largest fields of a document that exceeds its limit, because access rules can't check the size. If the old
 * value of such a field was too large as well, the field is removed, so that a document can't grow over many writes.
 */
export function limitDocumentSize(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    const most = largest[collectionNameOf(path)] ?? usualSize;
    if (!after || JSON.stringify(after.fields).length <= most) continue;
    const sizeOf = ([name, value]: readonly [string, FieldValue]) => JSON.stringify([name, value]).length;
    let room = most;
    const kept = Object.entries(draft.get(path)?.fields ?? {})
      .sort((a, b) => sizeOf(a) - sizeOf(b))
      .filter((field) => (room -= sizeOf(field)) > 0);
    const earlier = Object.entries(before?.fields ?? {}).filter((field) => sizeOf(field) <= most / 2);
    draft.set(path, { ...Object.fromEntries(earlier), ...Object.fromEntries(kept) });
  }
}

/** Whether a setting has the same types as the sample. Field names may differ between versions of the app. */
function isLike(value: FieldValue, sample: unknown): boolean {
  if (Array.isArray(value)) {
    const isExpected = sample === undefined || Array.isArray(sample);
    const first: unknown = Array.isArray(sample) ? sample[0] : undefined;
    // Numbers may repeat: the app accepts the same weekday twice.
    const items = value.filter((item) => typeof item !== 'number').map((item) => JSON.stringify(item));
    const isEachOnce = new Set(items).size === items.length;
    return isExpected && value.length <= mostSettingItems && isEachOnce && value.every((item) => isLike(item, first));
  }
  if (isFields(value)) {
    const known = sample as Readonly<Record<string, unknown>> | undefined;
    const isExpected = known === undefined || (typeof known === 'object' && !Array.isArray(known));
    const names = Object.keys(value);
    return (
      isExpected &&
      names.length <= mostSettingItems &&
      names.every((name) => name.length <= 100 && isLike(value[name]!, known?.[name]))
    );
  }
  const isShort = typeof value !== 'string' || value.length <= longestSettingText;
  return isShort && !(value instanceof Timestamp) && (sample === undefined || typeof value === typeof sample);
}
