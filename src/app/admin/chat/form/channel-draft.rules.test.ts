import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { draftOf, editedChannel, emptyDraft, isDraftComplete, type ChannelDraft } from './channel-draft.rules';

const committee = aChatChannel({
  id: 'liga__custom__comissao-1',
  type: 'custom',
  title: 'Comissão',
  subtitle: 'Torneio de Natal',
  accessMode: 'players',
  writeMode: 'members',
  allowedPlayerNames: ['Ana Reis', 'Rui Lobo'],
  allowedUserIds: ['ana', 'rui'],
  sharedLeagueIds: ['liga'],
  clubWideAccess: false,
});

const edit = (
  channel: ChatChannel,
  changes: Partial<ChannelDraft>,
  people: { userId: string; displayName: string }[],
) => {
  const start = draftOf(channel);
  const draft = { ...start, ...changes };
  return editedChannel(channel, { start, draft, targetLeagueIds: draft.leagueIds, people, editedAt: 1 });
};

it('changes the title and nothing else, whoever is known by then', () => {
  expect(edit(committee, { title: 'Comissão de Natal' }, [])).toEqual({ ...committee, title: 'Comissão de Natal' });
});

it('leaves alone what others have changed since the form was opened', () => {
  const start = draftOf(committee);
  const draft = { ...start, subtitle: 'Reuniões à quinta' };
  const byOthers = { ...committee, title: 'Organização', allowedPlayerNames: ['Ana Reis'], allowedUserIds: ['ana'] };
  expect(editedChannel(byOthers, { start, draft, targetLeagueIds: ['liga'], people: [], editedAt: 1 })).toEqual({
    ...byOthers,
    subtitle: 'Reuniões à quinta',
  });
});

describe('who gets in after an edit of the names', () => {
  const ana = { userId: 'ana', displayName: 'Ana Reis' };
  const rui = { userId: 'rui', displayName: 'Rui Lobo' };
  const eva = { userId: 'eva', displayName: 'Eva Couto' };
  it.each([
    [
      'somebody new, while the others have left the season',
      ['Ana Reis', 'Rui Lobo', 'Eva Couto'],
      [eva],
      ['ana', 'rui', 'eva'],
    ],
    ['all but who was removed', ['Ana Reis'], [ana, rui], ['ana']],
    ['all but who was removed, whom nobody knows any more', ['Ana Reis'], [ana], ['ana']],
  ])('%s', (_, allowedPlayerNames, people, expected) => {
    expect(edit(committee, { allowedPlayerNames }, people).allowedUserIds).toEqual(expected);
  });
});

it('gives a channel a group when several leagues share it, and takes it away afterwards', () => {
  const general = { ...committee, accessMode: 'league' as const, allowedPlayerNames: [], allowedUserIds: [] };
  const shared = edit(general, { leagueIds: ['liga', 'noturna'] }, []);
  expect(shared).toMatchObject({ sharedGroupId: 'shared-1-comissa-o', sharedLeagueIds: ['liga', 'noturna'] });
  expect(edit(shared, { leagueIds: ['liga'] }, [])).toMatchObject({
    sharedGroupId: undefined,
    sharedLeagueIds: ['liga'],
  });
});

it.each<[Partial<ChannelDraft>, boolean]>([
  [{}, true],
  [{ title: ' ' }, false],
  [{ accessMode: 'divisions' }, false],
  [{ accessMode: 'players', allowedDivisionIds: ['d1'] }, false],
  [{ accessMode: 'custom', allowedDivisionIds: ['d1'] }, true],
])('tells whether %o is enough for a channel: %s', (changes, expected) => {
  expect(isDraftComplete({ ...emptyDraft, title: 'Staff', ...changes })).toBe(expected);
});
