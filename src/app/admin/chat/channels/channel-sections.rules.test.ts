import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { seasonNumberOf } from '../../../core/names/competition-id.rules';
import { buildAdminChatChannelSections } from './channel-sections.rules';
import { channelsTexts } from './channels.texts';

const [verao, noturna, mista] = ['Verão', 'Noturna', 'Mista'].map((name) => ({ id: name.toLowerCase(), name }));

const rowsOf = (leagues: (typeof verao)[], ...channels: ChatChannel[]) =>
  buildAdminChatChannelSections(channels, {
    leagues: leagues.filter((league) => league !== undefined),
    selectedLeagueId: 'verão',
    divisionsOf: (leagueId) => [{ id: `${leagueId}-d1`, name: 'Divisão 1' }],
    getSeasonName: (id) => `Época ${seasonNumberOf(id)}`,
    texts: channelsTexts['pt-PT'],
  }).map(({ label, items }) => [label, ...items.map(({ title, subtitle }) => `${title}: ${subtitle}`)]);

const division = (fields: Partial<ChatChannel>) =>
  aChatChannel({ leagueId: 'verão', type: 'division', title: 'Divisão 1', divisionId: 'verão-d1', ...fields });
const staff = aChatChannel({ id: 'staff', leagueId: 'verão', type: 'custom', title: 'Staff', accessMode: 'admins' });

it('lists shared channels first, then those of each league', () => {
  const general = aChatChannel({ title: 'Geral', leagueId: 'verão', sharedLeagueIds: ['verão', 'noturna', 'mista'] });
  const cup = { ...staff, id: 'cup', title: 'Taça', sharedGroupId: 'g', sharedLeagueIds: ['noturna', 'verão'] };
  expect(rowsOf([verao, noturna, mista], staff, cup, division({}), general)).toEqual([
    ['Comuns', 'Geral: Disponível em todas as ligas', 'Taça: Partilhado: Noturna, Verão'],
    ['Verão', 'Divisão 1: Canal padrão', 'Staff: Só admins'],
  ]);
});

it('shows one channel for each division of the active season, preferably an open one', () => {
  const closed = division({ id: 'old', status: 'archived', updatedAt: '2026-09-01T00:00:00.000Z' });
  const open = division({ id: 'new', title: 'divisão 1', updatedAt: '2026-02-01T00:00:00.000Z' });
  const former = division({ id: 'former', divisionId: 'verão-d9', title: 'Divisão 9' });
  expect(rowsOf([verao, noturna], closed, open, former)).toEqual([['Verão', 'divisão 1: Canal padrão']]);
  // A club with one league sees them all.
  expect(rowsOf([verao], closed, open, former)).toHaveLength(1);
  expect(rowsOf([verao], closed, open, former)[0]).toHaveLength(4);
});

it('names the season of archived divisions with the same name, newest first', () => {
  const former = [1, 2].flatMap((season) =>
    [1, 2].map((order) => {
      const divisionId = `verão-season-${season}-division-${order}`;
      return division({ id: divisionId, divisionId, title: `Divisão ${order}`, status: 'archived' });
    }),
  );
  const titles = ['Divisão 1 (Época 2)', 'Divisão 1 (Época 1)', 'Divisão 2 (Época 2)', 'Divisão 2 (Época 1)'];
  const expected = titles.map((title) => `${title}: Canal padrão`);
  expect(rowsOf([verao], ...former)).toEqual([[undefined, ...expected]]);
  expect(rowsOf([verao, noturna], ...former)).toEqual([['Verão', ...expected]]);
  expect(rowsOf([verao], ...former.slice(2))).toEqual([
    [undefined, 'Divisão 1: Canal padrão', 'Divisão 2: Canal padrão'],
  ]);
});
