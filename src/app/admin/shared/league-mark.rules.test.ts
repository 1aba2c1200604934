import { twoLetters } from './league-mark.rules';

it.each([
  ['Liga de Verão', 'LD'],
  [' élan ', 'ÉL'],
  ['', ''],
])('shortens "%s" to "%s"', (name, letters) => expect(twoLetters(name)).toBe(letters));
