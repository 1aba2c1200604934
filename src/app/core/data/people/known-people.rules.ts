import { byField } from '../../language/text-order';
import { holderAmong, mayBeOne } from '../../names/one-person.rules';
import type { KnownPerson, PersonMeant } from '../../names/people-meant.rules';
import { personIdOf } from '../../names/person-id.rules';
import { emailKey, foldName, isEmailAddress, personNameKey } from '../../names/text-keys';
import { groupedBy } from '../../tools/lists';
import type { DivisionMember } from '../competition/division-member.record';
import { isCardInUse, type ClubPlayer } from './club-player.record';
import type { KnownProfile } from './user-profile.record';

/** A person in a club who can match an entry of a list, a form or a request. */
export interface ClubPersonKnown extends KnownPerson {
  readonly displayName: string;
  /** The name with an addition that distinguishes namesakes, if the caller has looked it up. */
  readonly called?: string;
  readonly nickname?: string;
  readonly email?: string;
  readonly isDisabled: boolean;
}

interface Sources {
  readonly cards: readonly ClubPlayer[];
  /** The accounts in the club, with the names that the users have chosen. */
  readonly accounts: readonly Pick<KnownProfile, 'id' | 'name' | 'nickname' | 'email'>[];
  /** Needed for older places without a card: no other record has their players. */
  readonly places?: readonly DivisionMember[];
}

const distinct = (texts: readonly (string | undefined)[], keyOf: (text: string) => string): string[] =>
  [...new Set(texts.map((text) => keyOf(text ?? '')))].filter((key) => key !== '').sort();

/** All people with a card or an older place, the oldest cards first. Users who have only an account are left out. */
export function knownPeople({ cards, accounts, places = [] }: Sources): ClubPersonKnown[] {
  const accountOf = new Map(accounts.map((account) => [account.id, account]));
  const inUse = cards.filter(isCardInUse);
  const sharing = groupedBy(inUse, ({ userId }) => userId);
  const cardIds = new Set(cards.map(({ id }) => id));
  const holders = new Set(cards.map(({ userId }) => userId));
  const older = groupedBy(
    places.filter((place) => !place.seasonPlaceholder && !holders.has(place.userId) && !cardIds.has(personIdOf(place))),
    personIdOf,
  );
  return [
    ...[...inUse].sort(byField('createdAt', 'id')).map((card) => {
      const account = accountOf.get(card.userId ?? '');
      // Children may use the account of a parent. Their cards get its e-mail address, but not its names.
      const people = sharing.get(card.userId) ?? [];
      const isHolder = account && holderAmong(people, ({ displayName }) => displayName, account) === card;
      const owner = isHolder ? account : undefined;
      const former = card.formerNames?.filter((name) => mayBeOne(name, { name: card.displayName })) ?? [];
      return {
        id: card.id,
        displayName: card.displayName,
        nickname: card.nickname || owner?.nickname,
        email: card.email,
        names: distinct([card.displayName, owner?.name, ...former], personNameKey),
        nicknames: distinct([card.nickname, owner?.nickname], foldName),
        emails: distinct([card.normalizedEmail, card.email, card.earlierEmail, account?.email], emailKey),
        hasAccount: Boolean(card.userId),
        isDisabled: card.accountStatus === 'disabled',
      };
    }),
    ...[...older].map(([id, [first, ...others]]) => {
      const own = [first!, ...others];
      return {
        id,
        displayName: first!.displayName,
        nickname: first!.nickname,
        email: first!.email,
        names: distinct(
          own.map(({ displayName }) => displayName),
          personNameKey,
        ),
        nicknames: distinct(
          own.map(({ nickname }) => nickname),
          foldName,
        ),
        emails: distinct(
          own.map(({ email }) => email),
          emailKey,
        ),
        hasAccount: accountOf.has(first!.userId),
        isDisabled: first!.leagueStatus === 'disabled',
      };
    }),
  ];
}

interface FirstAddress {
  readonly cardId: string;
  readonly email: string;
}

export interface MeaningLine {
  readonly email?: string;
  readonly meant: PersonMeant<ClubPersonKnown>;
}

/** The e-mail address in a list entry, to add to the matched card if the person has none yet. */
export function firstAddressOf({ email = '', meant: { person } }: MeaningLine): FirstAddress | undefined {
  const hasNone = person?.emails.length === 0 && !person.hasAccount && !person.isDisabled;
  return hasNone && isEmailAddress(email) ? { cardId: person.id, email: emailKey(email) } : undefined;
}
