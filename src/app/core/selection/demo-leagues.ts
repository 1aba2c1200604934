import { defaultLeagueChatSettings } from '../data/leagues/league-chat-settings.record';
import { getDefaultLeagueStructureSettings } from '../data/leagues/league-structure.record';
import { normalizeLeague, type League } from '../data/leagues/league.record';
import { nowText } from '../tools/time';

const demoLeague = (
  league: Pick<League, 'id' | 'name' | 'clubAccountId' | 'clubName' | 'colors' | 'defaultLanguage'>,
) =>
  normalizeLeague({
    ...league,
    slug: league.id,
    active: true,
    createdAt: nowText(),
    createdBy: 'system',
    dataMode: 'demo',
    setupStatus: 'active',
    structureSettings: getDefaultLeagueStructureSettings(),
    chatSettings: defaultLeagueChatSettings,
  });

/** The leagues of the demo mode, which runs if no backend is configured. */
export const demoLeagues: readonly League[] = [
  demoLeague({
    id: 'liga-varzino',
    name: 'Liga Varzino',
    clubAccountId: 'club-quelmo',
    clubName: 'Clube Quelmo',
    colors: { primary: '#3880ff', secondary: '#5260ff', accent: '#f4b400' },
    defaultLanguage: 'pt-PT',
  }),
  demoLeague({
    id: 'liga-corvel',
    name: 'Liga Corvel',
    clubAccountId: 'club-corvel',
    clubName: 'Clube Corvel',
    colors: { primary: '#111827', secondary: '#374151', accent: '#ef4444' },
    defaultLanguage: 'en-GB',
  }),
];
