import { expect, it } from 'vitest';

import { aLeague } from '../../core/data/leagues/league.fixture';
import {
  getDefaultLeagueStructureSettings,
  mapLeagueStructureSettings,
  type LeagueStructureSettings,
} from '../../core/data/leagues/league-structure.record';
import { buildLeagueStructureSettingsPayload } from '../../core/data/leagues/league.writes';
import { haveSameRules, haveSameTables } from '../structure/structure-changes.rules';
import { structureOf } from './wizard/new-league.rules';
import { fieldsOfLeague } from './wizard/wizard-fields';

const today = '2026-02-03';
const usual = getDefaultLeagueStructureSettings();
const settings: LeagueStructureSettings = {
  ...usual,
  courts: [{ id: 'court-1', name: 'Campo 1', active: true, order: 1 }],
  scheduling: { ...usual.scheduling, startDate: today },
  adjustmentRules: [{ id: 'a', name: 'Fair play', description: '', trigger: 'custom', pointsDelta: 1, enabled: true }],
};

/** The wizard doesn't ask for these settings, so it doesn't copy them from the selected league. */
const notAskedFor =
  /^(adjustmentRules|tableRankingSettings|scheduling\.(startDate|avoidRepeated)|courts\.0\.(id|active|order))/;

/** For each stored field, a copy of `value` in which only this field is different. */
function eachChanged(value: unknown): [path: string, changed: unknown][] {
  if (typeof value === 'boolean') return [['', !value]];
  // Matches have 1, 3 or 5 sets.
  if (typeof value === 'number') return [['', value === 3 ? 5 : value + 1]];
  if (typeof value === 'string') return [['', /\d$/.test(value) ? value.replace(/\d$/, '7') : 'manual']];
  return Object.entries(value as object).flatMap(([name, inner]) =>
    eachChanged(inner).map(([path, changed]): [string, unknown] => [
      path ? `${name}.${path}` : name,
      Array.isArray(value)
        ? value.map((one: unknown, place) => (place === Number(name) ? changed : one))
        : { ...(value as object), [name]: changed },
    ]),
  );
}

it.each(eachChanged(settings) as [string, LeagueStructureSettings][])(
  'a different %s counts as a change, is stored, and is copied to the next league',
  (path, changed) => {
    expect(haveSameRules(changed, settings, today) && haveSameTables(changed, settings)).toBe(false);
    expect(mapLeagueStructureSettings(buildLeagueStructureSettingsPayload(changed))).toEqual(changed);
    const next = (structureSettings: LeagueStructureSettings) =>
      structureOf(fieldsOfLeague(aLeague({ structureSettings })));
    if (notAskedFor.test(path)) expect(next(changed)).toEqual(next(settings));
    else expect(next(changed)).not.toEqual(next(settings));
  },
);
