import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { aMatch } from '../../../core/data/matches/match.fixture';
import { aUserProfile } from '../../../core/data/people/user-profile.fixture';
import { buildMatchAvatarInitials, matchAvatars, photoBackground } from './match-avatars.rules';

describe('the people of a match', () => {
  const members = [
    aDivisionMember({ id: 'rui', displayName: 'Rui Sá', nickname: 'Ana', leagueStatus: 'substitute' }),
    aDivisionMember({ id: 'bruno', displayName: 'Bruno Sá', avatarUrl: ' https://photos.test/b".jpg ' }),
    aDivisionMember({ id: 'ana-2', displayName: 'Ana Reis', nickname: 'Carla' }),
    aDivisionMember({ id: 'carla', displayName: 'Carla' }),
  ];

  it('are found by their names, then by their first names', () => {
    const [ana, bruno, carla, duarte] = matchAvatars('Divisão 1', members, null)(aMatch());
    expect(ana).toMatchObject({ label: 'Ana Reis', shortName: 'Ana', initials: 'AR', rankingLabel: '#1' });
    expect(bruno).toMatchObject({ label: 'Bruno Sá', initials: '', rankingLabel: '#2' });
    expect(carla).toMatchObject({ label: 'Carla', rankingLabel: '#3' });
    expect(duarte).toMatchObject({ label: 'Duarte', initials: 'DU', divisionName: 'Divisão 1' });
    expect(duarte?.rankingLabel).toBeUndefined();
  });

  it('are marked where they are the user: by account, and by the words of a name where none is known', () => {
    const user = aUserProfile({ id: 'ana', name: 'Ana Reis', email: 'ana@clube.test' });
    const ofTwo = [
      aDivisionMember({ userId: 'ana', displayName: 'Ana Reis' }),
      aDivisionMember({ userId: 'ana-2', displayName: 'Ana Reis Sá' }),
    ];
    const own = (members: DivisionMember[], player1Name: string, player2Name: string) =>
      matchAvatars(
        'Divisão 1',
        members,
        user,
      )(aMatch({ teamA: { player1Name, player2Name } }))
        .slice(0, 2)
        .map((player) => player.isCurrentUser);
    expect(own(ofTwo, 'Ana Reis', 'Ana Reis Sá')).toEqual([true, false]);
    expect(own([], 'Ana', 'Bé')).toEqual([true, false]);
  });

  it.each([
    ['https://photos.test/a b).jpg', 'url("https://photos.test/a%20b).jpg") center / cover no-repeat'],
    ['data:image/png;base64,AA', 'url("data:image/png;base64,AA") center / cover no-repeat'],
    ['data:text/html,x', undefined],
    ['javascript:alert(1)', undefined],
    ['red; color: red', undefined],
  ])('show a photo at %s as %s', (address, expected) => {
    expect(photoBackground(address)).toBe(expected);
  });

  it('have the letters of their first and last name', () => {
    expect(['', 'Ó', 'ana maria lopes'].map(buildMatchAvatarInitials)).toEqual(['?', 'Ó', 'AL']);
  });
});
