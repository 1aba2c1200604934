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

const edit = (channel: ChatChannel, changes: Partial<ChannelDraft>) => {
  const start = draftOf(channel);
  const draft = { ...start, ...changes };
  return editedChannel(channel, { start, draft, targetLeagueIds: draft.leagueIds, editedAt: 1 });
};

it('changes only the title', () => {
  expect(edit(committee, { title: 'Comissão de Natal' })).toEqual({ ...committee, title: 'Comissão de Natal' });
});

it('keeps changes that others have made since the form was opened', () => {
  const start = draftOf(committee);
  const draft = { ...start, subtitle: 'Reuniões à quinta' };
  const byOthers = { ...committee, title: 'Organização', allowedPlayerNames: ['Ana Reis'], allowedUserIds: ['ana'] };
  expect(editedChannel(byOthers, { start, draft, targetLeagueIds: ['liga'], editedAt: 1 })).toEqual({
    ...byOthers,
    subtitle: 'Reuniões à quinta',
  });
});

it('removes only the selected player, not another one with the same name', () => {
  const alike = { ...committee, allowedPlayerNames: ['Ana Reis', 'Ana Reis'], allowedUserIds: ['ana', 'outra'] };
  const allowedPeople = draftOf(alike).allowedPeople.filter(({ id }) => id !== 'ana');
  const eva = { id: 'card-eva', name: 'Eva Couto', hasAccount: false };
  expect(edit(alike, { allowedPeople: [...allowedPeople, eva] })).toMatchObject({
    allowedUserIds: ['outra'],
    allowedPlayerIds: ['card-eva'],
    allowedPlayerNames: ['Ana Reis', 'Eva Couto'],
  });
});

it('adds a group when several leagues share a channel, and removes it afterwards', () => {
  const general = { ...committee, accessMode: 'league' as const, allowedPlayerNames: [], allowedUserIds: [] };
  const shared = edit(general, { leagueIds: ['liga', 'noturna'] });
  expect(shared).toMatchObject({ sharedGroupId: 'shared-1-comissa-o', sharedLeagueIds: ['liga', 'noturna'] });
  expect(edit(shared, { leagueIds: ['liga'] })).toMatchObject({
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
])('checks whether %o completes a channel: %s', (changes, expected) => {
  expect(isDraftComplete({ ...emptyDraft, title: 'Staff', ...changes })).toBe(expected);
});
