import type { Season } from '../../core/data/competition/season.record';
import { nowText } from '../../core/tools/time';

const createdAt = nowText();
const pilot = { status: 'closed', startDate: '2025-01-01', endDate: '2025-03-31', createdAt } as const;
const running = { status: 'active', startDate: '2026-04-21', createdAt } as const;

/** The seasons of the built-in demo leagues, latest first. */
export const demoSeasons: readonly Season[] = [
  { id: 'liga-varzino-season-1', leagueId: 'liga-varzino', name: 'Época 1', ...running },
  { id: 'liga-varzino-season-0', leagueId: 'liga-varzino', name: 'Época Piloto', ...pilot },
  { id: 'liga-corvel-season-1', leagueId: 'liga-corvel', name: 'Season 1', ...running },
  { id: 'liga-corvel-season-0', leagueId: 'liga-corvel', name: 'Pilot Season', ...pilot },
];
