import { leagueInitials } from './initials';

it.each([
  ['Liga de Verão', 'LD'],
  [' élan ', 'ÉL'],
  ['', ''],
])('shortens "%s" to "%s"', (name, letters) => expect(leagueInitials(name)).toBe(letters));
