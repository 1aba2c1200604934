import { shownName } from './shown-name.rules';

it.each([
  [['', ' Ana Reis ', 'Nita'], 'Ana Reis'],
  [['ana@clube.test', 'Nita'], 'Nita'],
  [['Ben Hill, ben@ria.test', undefined], ''],
  [['@nita'], '@nita'],
])('shows %j as "%s"', (names, shown) => {
  expect(shownName(...names)).toBe(shown);
});
