import { aClubPlayer } from '../../../core/data/people/club-player.fixture';
import { findDuplicateRisks } from './duplicate-risks.rules';
import { conflictFinder, identityFinder, isPlayerEmailInvalid, type ListedPerson } from './person.rules';
import { persistReviewedPlayerRiskPairs, readStoredReviewedPlayerRiskPairs } from './reviewed-pairs';

const listed = (displayName: string, nickname?: string, email?: string): ListedPerson & { id: string } => {
  const id = [displayName, nickname, email].filter(Boolean).join('/');
  return { id, identityKey: id, displayName, nickname, email };
};

it.each([
  ['', false],
  ['ana@clube.pt', false],
  ['ana@sub.clube.p', false],
  ['ana@clube.p', true],
  ['ana@.pt', true],
  ['ana sá@clube.pt', true],
  ['ana@reis@clube.pt', true],
])('the address "%s" is invalid: %s', (email, invalid) => expect(isPlayerEmailInvalid(email)).toBe(invalid));

describe('the identity', () => {
  const card = aClubPlayer({ id: 'card', userId: 'ana', email: 'ana@clube.test', normalizedEmail: 'ana@clube.test' });
  const identityOf = identityFinder([card, aClubPlayer({ id: 'paper' })]);

  it.each([
    [{ clubPlayerId: 'card', email: 'old@clube.test' }, 'card'],
    [{ userId: 'ana' }, 'card'],
    [{ playerId: 'paper', userId: 'ana', email: 'ana@clube.test' }, 'paper'],
    [{ userId: 'bruno', displayName: 'Bruno' }, 'bruno'],
    [{ displayName: 'Ana', email: 'ana@clube.test' }, ''],
  ])('of %j is "%s"', (person, identity) => expect(identityOf(person)).toBe(identity));
});

describe('conflicts with existing people', () => {
  const ana = listed('Ana Reis', '@Aninhas', 'ana@clube.test');
  const found = conflictFinder([ana, listed('Rui Sá'), listed('Rui Sá', 'Ruizão'), listed("Conor O'Neill")]);

  it.each([
    ['Ana  reis', 'aninhas', true, undefined],
    ['Ana Reis', '', false, 'same_name_different_nickname'],
    ['Bruno', 'ANINHAS', false, 'same_nickname_different_name'],
    ['Rui Sa', '', false, undefined],
    ['rui sá', ' ', true, 'same_name_different_nickname'],
    ['Conor O’Neill', '', true, undefined],
    ['Conor O Neill', '', true, undefined],
    ['', 'aninhas', false, undefined],
  ])('are found for "%s" with the nickname "%s"', (name, nickname, isThere, warning) => {
    expect(found.findPlayerIdentityConflict(name, nickname) !== undefined).toBe(isThere);
    expect(found.findPlayerIdentityWarning(name, nickname)?.reason).toBe(warning);
  });

  it('exclude the person being edited', () => {
    expect(found.findPlayerEmailConflict(' ANA@clube.test')).toBe(ana);
    expect(found.findPlayerEmailConflict('ana@clube.test', ana.identityKey)).toBeUndefined();
    expect(found.findPlayerIdentityConflict('Ana Reis', 'Aninhas', ana.identityKey)).toBeUndefined();
    expect(found.findPlayerEmailConflict('')).toBeUndefined();
  });
});

describe('possible duplicates', () => {
  const risksOf = (people: readonly (ListedPerson & { id: string })[], reviewed = new Set<string>()) =>
    findDuplicateRisks(people, (key) => reviewed.has(key));

  it('are reported once, for the strongest reason, and at most four per person', () => {
    const namesakes = ['a', 'b', 'c', 'd', 'e', 'f'].map((nickname) => listed('Rui Sá', nickname));
    const twins = [listed('Eva', 'x', 'eva@clube.test'), listed('Eva', 'x', 'EVA@clube.test')];
    const risks = risksOf([...namesakes, ...twins, listed('Gil')]);
    expect([...risks.values()].map((found) => found.map(({ kind }) => kind).join())).toEqual([
      ...Array(4).fill('name,name,name,name'),
      'name,name,name,name',
      'name,name,name,name',
      'email',
      'email',
      '',
    ]);
  });

  it('are reported if the names differ only in a space', () => {
    const [one, other] = [listed('Rui Sant’Ana'), listed('Rui Sant Ana')];
    expect(risksOf([one, other, listed('Rui Ana')]).get(one.id)).toMatchObject([{ kind: 'name', player: other }]);
  });

  it('need a new review only if one of them changes', () => {
    const [one, other] = [listed('Eva Couto'), listed('eva couto', 'Evinha')];
    const reviewed = new Set(
      risksOf([one, other])
        .get(one.id)!
        .map(({ reviewKey }) => reviewKey),
    );
    expect(risksOf([other, one], reviewed).get(other.id)).toEqual([]);
    expect(risksOf([one, { ...other, nickname: 'Vi' }], reviewed).get(one.id)).toHaveLength(1);
  });

  it.each([
    ['{"a":true,"b":"true"}', ['a']],
    ['["a"]', []],
    ['{', []],
    ['null', []],
  ])('read their reviews from %s', (stored, pairs) => {
    localStorage.setItem('pairs', stored);
    expect([...readStoredReviewedPlayerRiskPairs('pairs')]).toEqual(pairs);
    persistReviewedPlayerRiskPairs('pairs', ['x']);
    expect([...readStoredReviewedPlayerRiskPairs('pairs')]).toEqual(['x']);
  });
});
