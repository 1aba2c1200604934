import type { ChatMessageMention } from '../../../core/data/chat/chat-message.record';
import {
  filterMentionsPresentInText,
  findMentionQuery,
  hasMentionAll,
  insertMention,
  insertMentionAll,
  normalizeMessageMentions,
} from './mentions.rules';

const mention = (displayName: string, userId = displayName, leagueId = 'l1'): ChatMessageMention => ({
  userId,
  displayName,
  leagueId,
});
const player = mention('Jogador 7');

describe('finding the mention that is being typed', () => {
  it.each<[string, ChatMessageMention[], ReturnType<typeof findMentionQuery>]>([
    ['Olá @jog', [], { start: 4, end: 8, query: 'jog' }],
    ['ana@jo', [], null],
    ['@', [], { start: 0, end: 1, query: '' }],
    ['(@joão d', [], { start: 1, end: 8, query: 'joão d' }],
    ['@O’Nei', [], { start: 0, end: 6, query: 'O’Nei' }],
    ['@Jogador 7 ola', [player], null],
    ['@Jogador 7 ola', [], { start: 0, end: 14, query: 'Jogador 7 ola' }],
    ['@Jogador 77', [player], { start: 0, end: 11, query: 'Jogador 77' }],
    ['@ana\nlinha', [], null],
    [`@${'a'.repeat(61)}`, [], null],
  ])('%j', (text, known, query) => {
    expect(findMentionQuery(text, text.length, known)).toEqual(query);
  });
});

describe('inserting a mention', () => {
  it('puts the cursor after the following space', () => {
    expect(insertMention('Olá @jog', { start: 4, end: 8 }, player, [])).toEqual({
      text: 'Olá @Jogador 7 ',
      cursor: 15,
      mentions: [player],
    });
    expect(insertMentionAll('@to', { start: 0, end: 3 })).toEqual({ text: '@todos ', cursor: 7 });
  });

  it('ignores a fifth player', () => {
    const held = ['A', 'B', 'C', 'D'].map((name) => mention(name));
    expect(insertMention('@jog', { start: 0, end: 4 }, player, held)).toEqual({
      text: '@jog',
      cursor: 4,
      mentions: held,
    });
  });
});

it.each([
  ['Atenção @TODOS!', true],
  ['(@todos e eu)', true],
  ['"@todos"', true],
  ['¿@todos?', true],
  ['@todos…', true],
  ['email@todos', false],
  ['@todosjuntos', false],
  ['x@todos @todos', true],
])('"%s" mentions everyone: %s', (text, expected) => {
  expect(hasMentionAll(text)).toBe(expected);
});

it('a mention of a player named "Todos" does not mention everyone', () => {
  const named = [mention('Todos Santos')];
  const areForAll = ['Olá @Todos Santos', 'Olá @Todos Santos e @todos'].map((text) => hasMentionAll(text, named));
  expect(areForAll).toEqual([false, true]);
});

it('drops mentions whose names are no longer in the text', () => {
  const ana = mention('Ana  Reis');
  expect(filterMentionsPresentInText('Olá @ana reis, e @Brunos', [ana, mention('Bruno')])).toEqual([
    { ...ana, displayName: 'Ana Reis' },
  ]);
  const namesakes = [mention('Ana Reis', 'a'), mention('Ana Reis (Nita)', 'b')];
  const mentionedIn = (text: string) => filterMentionsPresentInText(text, namesakes).map(({ userId }) => userId);
  expect([mentionedIn('@Ana Reis (Nita)'), mentionedIn('@Ana Reis (Nita) e @Ana Reis')]).toEqual([['b'], ['a', 'b']]);
});

it('keeps the first four valid mentions', () => {
  const given = [
    mention('Eu', 'sender'),
    mention('Fora', 'x', 'l9'),
    mention('a'.repeat(121), 'y'),
    ...['A', 'B', 'C', 'D', 'E'].map((name) => mention(name)),
  ];
  expect(normalizeMessageMentions(given, 'sender', ['l1']).map(({ userId }) => userId)).toEqual(['A', 'B', 'C', 'D']);
});
