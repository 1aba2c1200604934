import { isCardInUse, type ClubPlayer } from '../../../core/data/people/club-player.record';
import { personIdOf } from '../../../core/names/person-id.rules';
import { emailKey, isEmailAddress, withoutPunctuation, withoutSpaces } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';

/** The fields that can identify a person. Cards, places, invites and accounts have some of them. */
export interface Person {
  readonly identityKey?: string;
  readonly clubPlayerId?: string;
  /** The older name of `clubPlayerId`. */
  readonly playerId?: string;
  readonly userId?: string;
  readonly displayName?: string;
  readonly nickname?: string;
  readonly email?: string;
  readonly normalizedEmail?: string;
}

export { emailKey as normalizePlayerEmail };

/** Ignores case, repeated spaces and punctuation, but not accents: "Sá" and "Sa" may be two people. */
export const normalizePlayerText = (text: string | undefined): string =>
  withoutPunctuation(text ?? '')
    .trim()
    .toLowerCase()
    .replace(/\s+/g, ' ');

/** The same for "O Neill" and "O'Neill", which may be one person. */
export const playerNameKey = (name: string): string => withoutSpaces(normalizePlayerText(name));

export const normalizePlayerNickname = (text: string | undefined): string =>
  normalizePlayerText(text).replace(/^@+/, '');

/** An empty address is valid, because players don't need one. */
export const isPlayerEmailInvalid = (email: string | undefined): boolean => {
  const address = email?.trim() ?? '';
  return address !== '' && !isEmailAddress(address);
};

export const clubPlayerIdOf = ({ clubPlayerId, playerId }: Person): string => (clubPlayerId || playerId || '').trim();
export const emailOf = ({ normalizedEmail, email }: Person): string => emailKey(normalizedEmail || email);

/**
 * Returns a function that finds the identity of a person: the id of their card, or of their account if they have no
 * card, or "". Accounts and older places don't contain the id of the card, so the card is found by the user id. `cards`
 * must include the merged ones, because places and invites can still refer to them.
 */
export function identityFinder(cards: readonly ClubPlayer[]): (person: Person) => string {
  const cardOfUser = new Map(cards.filter(isCardInUse).map(({ id, userId }) => [userId?.trim(), id]));
  const merged = new Map(cards.filter((card) => !isCardInUse(card)).map((card) => [card.id, card]));
  /** The card into which this one was merged, perhaps in several steps. */
  function cardNow(id: string): string {
    const passed = new Set<string>();
    for (let card = merged.get(id); card && !passed.has(card.id); card = merged.get(id)) {
      passed.add(card.id);
      id = card.mergedIntoPlayerId || (card.userId && cardOfUser.get(card.userId.trim())) || id;
    }
    return id;
  }
  return (person) => {
    const id = cardNow(person.identityKey ?? personIdOf(person).trim());
    return (id && cardOfUser.get(id)) || id;
  };
}

export interface ListedPerson extends Person {
  readonly identityKey: string;
  readonly displayName: string;
}

export interface IdentityWarning<P> {
  readonly player: P;
  readonly reason: 'same_name_different_nickname' | 'same_nickname_different_name';
}

/** Returns functions that find people with the same data. `except` is the identity of the person being edited. */
export function conflictFinder<P extends ListedPerson>(people: readonly P[]) {
  const byEmail = groupedBy(people, ({ email }) => emailKey(email));
  const byName = groupedBy(people, ({ displayName }) => playerNameKey(displayName));
  const byNickname = groupedBy(people, ({ nickname }) => normalizePlayerNickname(nickname));

  const first = (found: readonly P[] | undefined, except: string | undefined, matches: (person: P) => boolean) =>
    found?.find((person) => person.identityKey !== except && matches(person));
  const hasNickname = (nickname: string) => (person: P) => normalizePlayerNickname(person.nickname) === nickname;

  return {
    findPlayerEmailConflict(email: string, except?: string): P | undefined {
      const address = emailKey(email);
      return address === '' ? undefined : first(byEmail.get(address), except, () => true);
    },

    findPlayerIdentityConflict(name: string, nickname: string, except?: string): { player: P } | undefined {
      const wanted = playerNameKey(name);
      if (!wanted) return undefined;
      const player = first(byName.get(wanted), except, hasNickname(normalizePlayerNickname(nickname)));
      return player && { player };
    },

    findPlayerIdentityWarning(name: string, nickname: string, except?: string): IdentityWarning<P> | undefined {
      const [wanted, wantedNickname] = [playerNameKey(name), normalizePlayerNickname(nickname)];
      if (!wanted) return undefined;
      const namesake = first(byName.get(wanted), except, (person) => !hasNickname(wantedNickname)(person));
      if (namesake) return { player: namesake, reason: 'same_name_different_nickname' };
      if (!wantedNickname) return undefined;
      const other = first(
        byNickname.get(wantedNickname),
        except,
        ({ displayName }) => playerNameKey(displayName) !== wanted,
      );
      return other && { player: other, reason: 'same_nickname_different_name' };
    },
  };
}

export type ConflictFinder<P extends ListedPerson> = ReturnType<typeof conflictFinder<P>>;
