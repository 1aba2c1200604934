import {
  buildLeagueRankingExportFileName,
  previewRanking,
  rankingPage,
  rankingSpreadsheet,
  type RankingTable,
} from './ranking-table.rules';

const table = (...names: string[]): RankingTable => ({
  columns: ['Ranking', 'Nome', 'Pontos'],
  rows: names.map((name, place) => ({ ranking: place + 1, name, points: '10,000' })),
});

it("writes names that a spreadsheet doesn't read as formulas or extra cells", () => {
  expect(rankingSpreadsheet(table('=1+1', 'Sá; "Zé"', "O'Neill")).split('\n')).toEqual([
    '\uFEFFRanking;Nome;Pontos',
    `1;'=1+1;"10,000"`,
    '2;"Sá; ""Zé""";"10,000"',
    `3;O'Neill;"10,000"`,
  ]);
});

it('escapes names on the printed page, and accepts only image URLs as pictures', () => {
  const page = (imageUrl: string) =>
    rankingPage({
      ...table('<img src=x onerror=alert(1)> & "Zé"'),
      windowTitle: 'Ranking',
      heading: 'Ranking',
      formula: '',
      brand: { name: "Liga d'Évora", imageUrl },
    });
  expect(page('')).toContain('<td>&lt;img src=x onerror=alert(1)&gt; &amp; &quot;Zé&quot;</td>');
  expect(page('javascript:alert(1)')).toContain('<h1>Liga d&#039;Évora</h1>');
  expect(page('https://clube.test/a.png?b="c')).toContain('<img src="https://clube.test/a.png?b=&quot;c"');
});

it.each([
  ['Liga Évora 2', 'ranking-liga-evora-2-2026-12-19'],
  ['&&', 'ranking-liga-2026-12-19'],
  [undefined, 'ranking-liga-2026-12-19'],
])('names the file of %s', (league, name) => expect(buildLeagueRankingExportFileName(league, '2026-12-19')).toBe(name));

it('tells players with the same name apart', () => {
  const player = (id: string, division: number, nickname?: string) => ({
    clubPlayerId: id,
    displayName: 'Juan Pérez López',
    nickname,
    divisionOrder: division,
    divisionName: `División ${division}`,
    createdAt: id,
  });
  const ranked = (...players: ReturnType<typeof player>[]) =>
    previewRanking(players, ({ clubPlayerId }) => clubPlayerId, 'en-GB').map(({ name }) =>
      name.replace('Juan Pérez López ', ''),
    );
  expect(ranked(player('a', 1), player('b', 1))).toEqual(['(1)', '(2)']);
  expect(ranked(player('a', 1), player('b', 2))).toEqual(['(Division 1)', '(Division 2)']);
  expect(ranked(player('a', 1), player('b', 1, 'Hijo'))).toEqual(['Juan Pérez López', '(Hijo)']);
});
