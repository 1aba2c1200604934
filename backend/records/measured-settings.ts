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
import { kindOf, touches } from './changes';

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

/** What stands in them goes deeper than access rules can look. */
const samples: Readonly<Record<string, Readonly<Record<string, unknown>>>> = {
  leagues: {
    structureSettings: structure,
    nextSeasonStructureSettings: structure,
    nextSeasonDivisionSchedulingPreferences: [preference],
    chatSettings: { ...defaultLeagueChatSettings, customEmojis: [''] },
    adminDashboardSettings: { sections: {}, actions: {} },
  },
  seasonTransitions: { divisions: [division] },
};

/** Puts back what is unlike the settings of any league: everybody in it reads them with every start of the app. */
export function keepMeasure(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const change of changes) {
    const { before, after } = change;
    const sample = samples[kindOf(change.path)];
    if (!sample || !after) continue;
    const isStrange = (fields: Fields, name: string) =>
      fields[name] !== undefined && !isLike(fields[name], sample[name]);
    if (!Object.keys(sample).some((name) => touches(change, name) && isStrange(after.fields, name))) continue;
    // Somebody may have mended it since.
    const stored = draft.get(change.path)?.fields ?? {};
    const strange = Object.keys(sample).filter((name) => isStrange(stored, name));
    const kept = Object.entries(stored).filter(([name]) => !strange.includes(name));
    const earlier = strange.flatMap((name) => {
      const value = before?.fields[name];
      return value === undefined ? [] : [[name, value] as const];
    });
    if (strange.length > 0) draft.set(change.path, Object.fromEntries([...kept, ...earlier]));
  }
}

/** In characters: far more than any of them holds. Everybody may write their own, and others read them. */
const largest: Readonly<Record<string, number>> = { chatMessageReports: 10_000, users: 20_000 };

/** Access rules look at what is new in a write: what somebody heaps up in many of them goes, the largest first. */
export function keepSmall(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, after } of changes) {
    const most = largest[kindOf(path)];
    if (!most || !after || JSON.stringify(after.fields).length <= most) continue;
    const sizeOf = ([name, value]: readonly [string, FieldValue]) => JSON.stringify([name, value]).length;
    let room = most;
    const kept = Object.entries(draft.get(path)?.fields ?? {})
      .sort((a, b) => sizeOf(a) - sizeOf(b))
      .filter((field) => (room -= sizeOf(field)) > 0);
    draft.set(path, Object.fromEntries(kept));
  }
}

/** Other versions of the app may know more or fewer names, but what they all know is of one kind. */
function isLike(value: FieldValue, sample: unknown): boolean {
  if (Array.isArray(value)) {
    const isSound = sample === undefined || Array.isArray(sample);
    const first: unknown = Array.isArray(sample) ? sample[0] : undefined;
    // Whoever types a weekday twice finds it twice.
    const items = value.filter((item) => typeof item !== 'number').map((item) => JSON.stringify(item));
    const isEachOnce = new Set(items).size === items.length;
    return isSound && value.length <= mostSettingItems && isEachOnce && value.every((item) => isLike(item, first));
  }
  if (isFields(value)) {
    const known = sample as Readonly<Record<string, unknown>> | undefined;
    const isSound = known === undefined || (typeof known === 'object' && !Array.isArray(known));
    const names = Object.keys(value);
    return (
      isSound &&
      names.length <= mostSettingItems &&
      names.every((name) => name.length <= 100 && isLike(value[name]!, known?.[name]))
    );
  }
  const isShort = typeof value !== 'string' || value.length <= longestSettingText;
  return isShort && !(value instanceof Timestamp) && (sample === undefined || typeof value === typeof sample);
}
