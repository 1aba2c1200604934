import { aDivision } from '../../../core/data/competition/division.fixture';
import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import { aClubPlayer } from '../../../core/data/people/club-player.fixture';
import { knownPeople } from '../../../core/data/people/known-people.rules';
import { conflictFinder } from '../people/person.rules';
import { divisionRosterCard } from '../roster/roster-cards.rules';
import { buildPlayerBulkImportPreview } from './bulk-import.rules';
import { bulkImportTexts } from './bulk-import.texts';

const cards = [7, 1].map((players, index) => {
  const order = index + 1;
  const division = aDivision({ id: `division-${order}`, name: order === 1 ? 'Ouro' : '', order, maxPlayers: 8 });
  return divisionRosterCard(
    division,
    Array.from({ length: players }, () => aDivisionMember()),
  );
});
const ana = { identityKey: 'ana', displayName: 'Ana Reis', nickname: 'Aninhas', email: 'ana@clube.test' };
const preview = (...lines: string[]) => previewIn(false, lines);
const previewIn = (isSeasonLocked: boolean, lines: readonly string[]) =>
  buildPlayerBulkImportPreview(lines.join('\r\n'), {
    divisions: cards,
    clubPeople: knownPeople({ cards: [aClubPlayer(ana)], accounts: [] }),
    writer: { name: 'Olga Dias', email: 'olga@clube.test' },
    isSeasonLocked,
    people: conflictFinder([ana]),
    words: {
      texts: bulkImportTexts['pt-PT'],
      noDivision: 'Sem divisão',
      invalidEmail: 'Email inválido.',
      sharedEmail: ({ displayName }) => `Email de ${displayName}.`,
      identityConflict: ({ player }) => `É ${player.displayName}.`,
      identityWarning: ({ reason }) => reason,
    },
  });

describe('a pasted list', () => {
  it('has an item for each player, with the number of the pasted line', () => {
    const items = preview(
      'NOME; Nick; E-mail; Status; División',
      '',
      ' Rui Sá ; Ruizão ; RUI@clube.test ; ; divisão  1 ; mais',
      'Eva;;;SUPLENTE;Ouro',
      'nome;nickname;email;estado;divisao',
      'Gil;;;Fora da Liga',
    );
    expect(items.map(({ lineNumber, leagueStatus, divisionName }) => [lineNumber, leagueStatus, divisionName])).toEqual(
      [
        [3, 'active', 'Ouro'],
        [4, 'substitute', 'Ouro'],
        [6, 'inactive', 'Sem divisão'],
      ],
    );
    expect(items.every(({ valid }) => valid)).toBe(true);
    expect(items[0]).toMatchObject({ displayName: 'Rui Sá', email: 'RUI@clube.test' });
  });

  it.each([
    [';;;fora da liga', ['Nome obrigatório.'], []],
    ['Rui;;rui@clube;fora da liga', ['Email inválido.'], []],
    [
      'Rui;;;na liga;Divisao 2',
      ['Jogadores “Na liga” precisam de uma divisão válida.', 'Divisão não encontrada: Divisao 2.'],
      [],
    ],
    ['Ana R.;;ANA@clube.test;fora da liga', [], ['Email já existe e será ignorado na importação.']],
    ['Ana Reis;;;;Prata', [], ['Já está no clube e será ignorado na importação.']],
    ['Rui;;;suplente;Prata', [], ['Divisão não encontrada: Prata.']],
    ['Rui;;ANA@clube.test;fora da liga', [], ['Email de Ana Reis.']],
    ['ana reis;@aninhas;;fora da liga', [], ['Já está no clube e será ignorado na importação.']],
    ['Aninhas;;;fora da liga', ['Pode já estar no clube, ou noutra linha. Diz quem é, ou apaga a linha.'], []],
    ['Ana Reis;Nita;;fora da liga', [], ['same_name_different_nickname']],
  ])('reports the errors and warnings of "%s"', (line, errors, warnings) => {
    expect(preview(line)[0]).toMatchObject({ errors, warnings, valid: errors.length === 0 });
  });

  it.each([
    ['Nome; Nickname; Email; Telefone; Estado; Divisão', 'Rui Sá;x;rui@clube.test;912 345 678;;Ouro'],
    ['"Nome do jogador","Email","Alcunha","Divisão"', '"Rui Sá","rui@clube.test","x","Ouro"'],
    ['Nº\tDivisão\tNombre\tApellidos\tE-mail\tNick\t', '7\tOuro\tRui\tSá\trui@clube.test\tx\t'],
  ])('reads the columns in the order of the header "%s"', (header, line) => {
    expect(preview(header, line, 'Eva')).toMatchObject([
      { displayName: 'Rui Sá', nickname: 'x', email: 'rui@clube.test', divisionName: 'Ouro', valid: true },
      { displayName: 'Eva' },
    ]);
  });

  it('finds a division by the name or letter of its group', () =>
    expect(
      preview('Nome;Grupo', 'Rui;B', 'Eva;Grupo 1', 'Gil;Ouro', 'Zé;C').map(({ divisionId }) => divisionId),
    ).toEqual(['division-2', 'division-1', 'division-1', '']));

  it('needs no division while the rosters are locked, and accepts the number of a division', () => {
    const lines = [
      'Rui Sá;rui@clube.test',
      'Eva Sol;;;na liga;2',
      'Gil;;;na liga',
      'Suplentes:',
      '4:',
      'Tó',
      'Divisão 2',
      'Zé;;;;;canhoto',
    ];
    const outline = (isSeasonLocked: boolean) =>
      previewIn(isSeasonLocked, lines).map(({ leagueStatus, divisionId, valid }) => [leagueStatus, divisionId, valid]);
    const placed = (valid: boolean) => ['active', cards[1]!.id, valid];
    const [none, outside] = [
      ['active', '', false],
      ['inactive', '', true],
    ];
    // Locked rosters accept no new players: lines with a division are invalid.
    expect(outline(true)).toEqual([outside, placed(false), none, outside, placed(false)]);
    expect(outline(false)).toEqual([none, placed(true), none, ['substitute', '', true], placed(true)]);
  });

  it('keeps cells in their columns below the headings, also if the last ones are missing', () =>
    expect(preview('Nome; Nickname; Email; Estado; Divisão', 'Rui;2;rui@clube.test')).toMatchObject([
      { nickname: '2', email: 'rui@clube.test', divisionId: '' },
    ]));

  it.each([
    ['Rui;;;lesionado;Ouro', [], ['Estado “lesionado” desconhecido: conta como “na liga”.']],
    [`${'Rui Sá '.repeat(30)};;;suplente`, [bulkImportTexts['pt-PT'].longName], [bulkImportTexts['pt-PT'].oddName]],
    ['Rui 3.5;;;fora da liga', [], [bulkImportTexts['pt-PT'].oddName]],
  ])('says what is odd in "%s"', (line, errors, warnings) =>
    expect(preview(line)).toMatchObject([{ errors, warnings }]),
  );

  it('reads a spreadsheet with a title, a short heading and a total', () =>
    expect(
      preview('Liga de Outono, 2026;;', '', 'Nome;Email;Div.', 'Rui;rui@clube.test;2', 'Total geral;;1'),
    ).toMatchObject([{ displayName: 'Rui', divisionId: 'division-2', valid: true }]));

  it.each(['Rui;rui@clube.test;;;Ouro;;', 'Rui;rui@clube.test;;;Ouro;canhoto', 'Rui;rui@clube.test;1;;'])(
    'does not take an address for the nickname in "%s"',
    (line) => {
      expect(preview(line)).toMatchObject([{ nickname: '', email: 'rui@clube.test', valid: true }]);
    },
  );

  it('adds the address of the account if admins list themselves', () => {
    expect(preview('Olga Dias', 'Eva').map(({ email }) => email)).toEqual(['olga@clube.test', '']);
  });

  it('asks about a repeated line, and warns about lines with some of the same data', () => {
    const [one, two, three] = preview('Rui;x;r@a.pt;fora da liga', 'rui;@X;R@a.pt;fora da liga', 'Eva;x;;fora da liga');
    expect(one).toMatchObject({
      errors: [],
      warnings: [
        expect.stringContaining('Email repetido na linha 2.'),
        'Mesmo nome e nickname repetidos na linha 2.',
        'Mesmo nickname encontrado na linha 3. Como o nome é diferente, podes continuar.',
      ],
    });
    expect(two?.errors).toEqual([bulkImportTexts['pt-PT'].severalPeople]);
    expect([three?.valid, three?.warnings.length]).toEqual([true, 2]);
  });

  it('warns about divisions above their capacity', () => {
    const items = preview('Ana Reis;;;;Ouro', 'A;;;;Ouro', 'B;;;suplente;Ouro', 'C;;;;Ouro', ';;;;Ouro', 'D;;;;Ouro');
    expect(items.map(({ warnings }) => warnings.join())).toEqual([
      'Já está no clube e será ignorado na importação.',
      '',
      '',
      'Ouro vai ficar com 9/8 jogadores depois desta importação.',
      '',
      'Ouro vai ficar com 10/8 jogadores depois desta importação.',
    ]);
  });
});
