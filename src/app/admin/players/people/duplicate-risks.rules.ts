import { emailKey } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import { normalizePlayerNickname, normalizePlayerText, playerNameKey, type ListedPerson } from './person.rules';

export type RiskKind = 'email' | 'name' | 'nickname';

export interface PlayerDuplicateRisk<P> {
  readonly id: string;
  readonly kind: RiskKind;
  readonly player: P;
  readonly reviewKey: string;
}

const mostRisks = 4;

const getPlayerIdentityReviewFingerprint = ({ displayName, nickname, email }: ListedPerson): string =>
  [normalizePlayerText(displayName), normalizePlayerNickname(nickname), emailKey(email)].join('|');

/** The key of a reviewed pair, in any order. Contains names and addresses, so that a change requires a new review. */
function getPlayerRiskPairReviewKey(one: ListedPerson, other: ListedPerson): string {
  const pair = one.identityKey <= other.identityKey ? [one, other] : [other, one];
  return pair.flatMap((person) => [person.identityKey, getPlayerIdentityReviewFingerprint(person)]).join('::');
}

/** The signs of a duplicate, strongest first. Each pair is only reported for the strongest sign. */
const signs: readonly (readonly [kind: RiskKind, of: (person: ListedPerson) => string])[] = [
  ['email', ({ email }) => emailKey(email)],
  ['name', ({ displayName }) => playerNameKey(displayName)],
  ['nickname', ({ nickname }) => normalizePlayerNickname(nickname)],
];

/**
 * Maps the id of each person to their possible duplicates. For speed, only compares people with the same email, name or
 * nickname.
 */
export function findDuplicateRisks<P extends ListedPerson & { readonly id: string }>(
  people: readonly P[],
  isReviewed: (reviewKey: string) => boolean,
): ReadonlyMap<string, readonly PlayerDuplicateRisk<P>[]> {
  const risks = new Map<string, PlayerDuplicateRisk<P>[]>(people.map(({ id }) => [id, []]));
  const sharers = signs.map(([kind, signOf]) => {
    const places = groupedBy(people.keys(), (place) => signOf(people[place]!));
    places.delete('');
    return { kind, groupOf: (person: P) => places.get(signOf(person)) ?? [] };
  });

  people.forEach((person, place) => {
    const partners = new Map<number, RiskKind>();
    for (const { kind, groupOf } of sharers) {
      for (const partner of groupOf(person)) {
        if (partner > place && !partners.has(partner)) partners.set(partner, kind);
      }
    }
    for (const [partner, kind] of [...partners].sort(([a], [b]) => a - b)) {
      const other = people[partner]!;
      const lists = [risks.get(person.id)!, risks.get(other.id)!] as const;
      if (lists.every(({ length }) => length >= mostRisks)) continue;
      const reviewKey = getPlayerRiskPairReviewKey(person, other);
      if (isReviewed(reviewKey)) continue;
      if (lists[0].length < mostRisks) lists[0].push({ id: `${kind}-${other.id}`, kind, player: other, reviewKey });
      if (lists[1].length < mostRisks) lists[1].push({ id: `${kind}-${person.id}`, kind, player: person, reviewKey });
    }
  });
  return risks;
}
