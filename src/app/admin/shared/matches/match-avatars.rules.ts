import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Match } from '../../../core/data/matches/match.record';
import type { UserProfile } from '../../../core/data/people/user-profile.record';
import { naturalOrder } from '../../../core/language/text-order';
import { calledTeams } from '../../../core/names/called-names.rules';
import { getMatchPlayerDisplayNames, withoutSubstituteMark } from '../../../core/names/match-player-name.rules';
import { playerFinder } from '../../../core/names/player-names.rules';
import { foldName, slugOf } from '../../../core/names/text-keys';
import { parseUrl } from '../../../core/tools/urls';
import { faceBackground } from '../../../shared/player-gradient.rules';

/** A player of a match as the admin sections show them. */
export interface MatchAvatarItem {
  /** Empty where a photo stands in their place. */
  readonly initials: string;
  readonly label: string;
  readonly shortName: string;
  readonly nickname?: string;
  readonly divisionName?: string;
  /** The place among the division's players by name: "#3". */
  readonly rankingLabel?: string;
  /** For the style of the bubble. */
  readonly avatarBackground: string;
  readonly isCurrentUser: boolean;
}

/** The background that shows a photo; undefined for an address that is none. */
export function photoBackground(address: string | undefined): string | undefined {
  const url = parseUrl(address?.trim());
  const isPicture = url && (['https:', 'blob:'].includes(url.protocol) || url.href.startsWith('data:image/'));
  return isPicture ? `url(${JSON.stringify(url.href)}) center / cover no-repeat` : undefined;
}

const wordsOf = (label: string): string[] => label.split(/\s+/).filter((word) => word !== '');

export function buildMatchAvatarInitials(label: string): string {
  const words = wordsOf(label);
  const [first = '?', last = ''] = [words[0], words.length > 1 ? words.at(-1) : undefined];
  const letters = last ? [[...first][0], [...last][0]] : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}

/** Whole words only: "Bé" is nobody with an address at a "clube". */
const wordKey = (text = ''): string => `-${slugOf(text)}-`;

/** Whether a name in a match is taken for the user's own: one of the two may hold the other. */
function isCurrentUserMatchName(name: string, user: UserProfile | null): boolean {
  const key = wordKey(name);
  const own = [user?.name, user?.nickname, user?.email].map(wordKey).filter((known) => known !== '--');
  return key !== '--' && own.some((known) => known.includes(key) || key.includes(known));
}

/** Matches keep names: this finds the people of one division behind them. Make it once for all of its matches. */
export function matchAvatars(
  divisionName: string,
  members: readonly DivisionMember[],
  user: UserProfile | null,
): (match: Match) => MatchAvatarItem[] {
  const players = members
    .filter(({ leagueStatus }) => leagueStatus === 'active')
    .sort((a, b) => naturalOrder(a.displayName, b.displayName));
  const find = playerFinder(players);
  const findByFirstNames = (name: string) => {
    const key = foldName(name);
    return key ? players.find(({ displayName }) => `${foldName(displayName)} `.startsWith(`${key} `)) : undefined;
  };

  const avatarOf = (name: string): Omit<MatchAvatarItem, 'shortName'> => {
    const person = withoutSubstituteMark(name);
    const member = find(person) ?? findByFirstNames(person);
    const label = member?.displayName.trim() || person;
    const photo = photoBackground(member?.avatarUrl);
    return {
      initials: photo ? '' : buildMatchAvatarInitials(label),
      label,
      nickname: member?.nickname?.trim(),
      divisionName,
      rankingLabel: member && `#${players.indexOf(member) + 1}`,
      avatarBackground: photo ?? faceBackground({ userId: member?.userId, displayName: label }),
      isCurrentUser: member?.userId
        ? member.userId === user?.id
        : isCurrentUserMatchName(name, user) || isCurrentUserMatchName(label, user),
    };
  };
  const known = new Map<string, Omit<MatchAvatarItem, 'shortName'>>();
  return (match) => {
    const avatars = getMatchPlayerDisplayNames(match)
      .filter((name) => name.trim() !== '')
      .map((name) => {
        const avatar = known.get(name) ?? avatarOf(name);
        known.set(name, avatar);
        const isSubstitute = withoutSubstituteMark(name) !== name;
        return { ...avatar, name: isSubstitute ? `(Sub) ${avatar.label}` : avatar.label };
      });
    return calledTeams([avatars])
      .flat()
      .map(({ called, ...avatar }) => ({ ...avatar, shortName: called }));
  };
}
