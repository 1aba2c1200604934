import { playerLabels } from './player-labels.texts';

it.each([
  ['with an account, but no address', '', true, 'Sem email'],
  ['without an account', undefined, false, 'Jogador sem conta'],
  ['with an address', 'ana@clube.test', false, 'ana@clube.test'],
])('describes a player %s', (_, email, hasAccount, line) =>
  expect(playerLabels['pt-PT'].getPlayerEmailLine(email, hasAccount)).toBe(line),
);

it.each([
  ['@Nita', '@Nita'],
  ['Nita', '@Nita'],
  [' ', 'Sem nickname'],
])('shows the nickname "%s" as "%s"', (nickname, line) =>
  expect(playerLabels['pt-PT'].getPlayerDetailsNicknameLine({ nickname })).toBe(line),
);
