import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { localKeep } from '../../core/tools/storage';
import { newMemberSettings } from './division-member.rules';

/** A demo season's players, as changed on this device. */
interface DemoRoster {
  readonly members: readonly DivisionMember[];
  /** Divisions that are as the user left them, also when empty. */
  readonly managedDivisionIds: readonly string[];
}

export const demoRosterKey = (leagueId: string, seasonId: string): string =>
  `tovalo-division-members:${leagueId}:${seasonId}`;

export const keepDemoRoster = (key: string, roster: DemoRoster): void => localKeep.keep(key, JSON.stringify(roster));

export function readDemoRoster(key: string): DemoRoster {
  let stored: { members?: unknown; managedDivisionIds?: unknown } | null = null;
  try {
    stored = JSON.parse(localKeep.read(key) ?? 'null');
  } catch {
    // Not written by this app.
  }
  const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
  return {
    members: listOf(stored?.members)
      .filter(isMember)
      .map((member) => ({ ...newMemberSettings, ...member })),
    managedDivisionIds: listOf(stored?.managedDivisionIds).filter((id) => typeof id === 'string'),
  };
}

const isMember = (value: unknown): value is DivisionMember => {
  const member = value as Partial<DivisionMember> | null;
  return [member?.id, member?.divisionId, member?.userId, member?.displayName].every(
    (text) => typeof text === 'string',
  );
};
