import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import { aMatch } from '../../../core/data/matches/match.fixture';
import { aUserProfile } from '../../../core/data/people/user-profile.fixture';
import { buildMatchAvatarInitials, matchAvatars, photoBackground } from './match-avatars.rules';

describe('players of a match', () => {
  const members = [
    aDivisionMember({ userId: 'rui', displayName: 'Rui Sá', nickname: 'Ana', leagueStatus: 'substitute' }),
    aDivisionMember({ userId: 'bruno', displayName: 'Bruno Sá', avatarUrl: ' https://photos.test/b".jpg ' }),
    aDivisionMember({ userId: 'ana', displayName: 'Ana Reis', nickname: 'Carla' }),
    aDivisionMember({ userId: 'carla', displayName: 'Carla' }),
  ];

  it('have the names that their division lists now', () => {
    const [ana, bruno, carla, duarte] = matchAvatars('Divisão 1', members, null)(aMatch());
    expect(ana).toMatchObject({ label: 'Ana Reis', shortName: 'Ana', initials: 'AR', rankingLabel: '#1' });
    expect(bruno).toMatchObject({ label: 'Bruno Sá', initials: '', rankingLabel: '#2' });
    expect(carla).toMatchObject({ label: 'Carla', rankingLabel: '#3' });
    expect(duarte).toMatchObject({ label: 'Duarte', initials: 'DU', divisionName: 'Divisão 1' });
    expect(duarte?.rankingLabel).toBeUndefined();
  });

  it('get a mark if they share a name, and only one of them is the current user', () => {
    const namesakes = [
      aDivisionMember({ userId: 'ana', displayName: 'Ana Reis', createdAt: '2026-01-02' }),
      aDivisionMember({ userId: 'bruno', displayName: 'Ana Reis', createdAt: '2026-01-01' }),
      aDivisionMember({ userId: 'carla', displayName: 'Ana Reis', nickname: 'Nita' }),
    ];
    const people = matchAvatars('Divisão 1', namesakes, aUserProfile({ id: 'bruno' }))(aMatch());
    expect(people.slice(0, 3).map(({ shortName }) => shortName)).toEqual(['Ana (2)', 'Ana (1)', 'Ana (Nita)']);
    expect(people.map(({ isCurrentUser }) => isCurrentUser)).toEqual([false, true, false, false]);
  });

  it.each([
    ['https://photos.test/a b).jpg', 'url("https://photos.test/a%20b).jpg") center / cover no-repeat'],
    ['data:image/png;base64,AA', 'url("data:image/png;base64,AA") center / cover no-repeat'],
    ['data:text/html,x', undefined],
    ['javascript:alert(1)', undefined],
    ['red; color: red', undefined],
  ])('with the photo URL %s have the background %s', (address, expected) => {
    expect(photoBackground(address)).toBe(expected);
  });

  it('have the initials of their first and last name', () => {
    const names = ['', 'Ó', 'ana maria lopes', 'Inês Couto (mãe)'];
    expect(names.map(buildMatchAvatarInitials)).toEqual(['?', 'Ó', 'AL', 'IC']);
  });
});
