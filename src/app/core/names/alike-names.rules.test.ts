import { marksOf, toldApart, type ListedName } from './alike-names.rules';
import { buildInitials, clubInitials, initialsOf } from './initials';

const named = (...people: Partial<ListedName>[]): ListedName[] =>
  people.map((person, place) => ({ id: `${place}`, called: 'Ana Reis', ...person }));

it.each<[string, ListedName[], string[]]>([
  [
    'their full names, if the list shows nicknames',
    named({ called: 'Mano', name: 'Tiago Couto' }, { called: 'mano', name: 'Rui Lobo' }, { called: 'Rita' }),
    ['Mano (Tiago Couto)', 'mano (Rui Lobo)', 'Rita'],
  ],
  [
    'the surname, if the list shows first names',
    named({ called: 'Rui', name: 'Rui Lobo' }, { called: 'Rui', name: 'Rui Sá' }),
    ['Rui (Lobo)', 'Rui (Sá)'],
  ],
  [
    'the nickname, and no mark for a player without one',
    named({ nickname: 'Nita' }, { nickname: 'ana reis' }),
    ['Ana Reis (Nita)', 'Ana Reis'],
  ],
  [
    'the division, then the league, then the email address',
    named(
      { division: 'Divisão 1', league: 'Verão', email: 'a@x.test' },
      { division: 'Divisão 2', league: 'Verão', email: 'a@x.test' },
      { division: 'Divisão 1', league: 'Inverno', email: 'a@x.test' },
      { division: 'Divisão 1', league: 'Verão', email: 'b@x.test' },
    ),
    ['Ana Reis', 'Ana Reis (Divisão 2)', 'Ana Reis (Inverno)', 'Ana Reis (b@x.test)'],
  ],
  [
    'a number if nothing else differs, in the order in which they joined',
    named({ since: '2026-01-03' }, { since: '2026-01-01', nickname: 'Nita' }, { since: '2026-01-02' }),
    ['Ana Reis (2)', 'Ana Reis (Nita)', 'Ana Reis (1)'],
  ],
  [
    'a number, if their nicknames are email addresses',
    named({ nickname: 'ana@x.test' }, { nickname: 'rui@x.test' }),
    ['Ana Reis (1)', 'Ana Reis (2)'],
  ],
])('marks players with the same name by %s', (_, people, expected) => {
  expect(toldApart(people)).toEqual(expected);
});

it('keeps their numbers if the list also has other divisions', () => {
  const first = named({ division: 'Divisão 1' }, { division: 'Divisão 1' });
  const other = { ...first[0]!, id: 'x', division: 'Divisão 2' };
  const numbers = (people: ListedName[]) => first.map(({ id }) => marksOf(people).get(id));
  expect(numbers(first)).toEqual(['1', '2']);
  expect(numbers([other, ...first])).toEqual(['1', '2']);
  expect(numbers([other, { ...other, id: 'y' }, ...first])).toEqual(['Divisão 1, 1', 'Divisão 1, 2']);
});

it('ignores marks and punctuation in initials', () => {
  const names = ['Mano (1)', 'Ana Reis (Nita)', '"Zé" - Mota "Tó"', '(Sub) Eva Couto (2)'];
  expect(names.map((name) => initialsOf(name, 'P'))).toEqual(['M', 'AR', 'ZM', 'EC']);
  expect(names.slice(0, 3).map(buildInitials)).toEqual(['MA', 'AR', 'ZT']);
});

it('ignores the usual words of a club in its initials', () => {
  const names = ['Clube Marlume', 'Clube de Ténis da Praia', 'The Padel House Lisboa', 'CLUB'];
  expect(names.map(clubInitials)).toEqual(['M', 'TP', 'PH', 'CP']);
});
