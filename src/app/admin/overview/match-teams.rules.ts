import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Match } from '../../core/data/matches/match.record';
import { getMatchPlayerDisplayNames, withoutSubstituteMark } from '../../core/names/match-player-name.rules';
import { foldText } from '../../core/names/text-keys';
import { photoBackground } from '../shared/matches/match-avatars.rules';

export interface MatchTeamPlayerView {
  readonly name: string;
  readonly shortName: string;
  /** Empty where a photo stands in their place. */
  readonly initials: string;
  /** For the style of the bubble. */
  readonly avatarBackground: string;
}

const gradients = [
  ['#0f9f8f', '#14b8a6'],
  ['#2563eb', '#38bdf8'],
  ['#7c3aed', '#a855f7'],
  ['#ea580c', '#fbbf24'],
  ['#e11d48', '#fb7185'],
  ['#475569', '#94a3b8'],
] as const;

function getMatchAvatarGradient(name: string): string {
  const sum = [...name].reduce((total, character) => total + character.charCodeAt(0), 0);
  const [from, to] = gradients[sum % gradients.length] ?? gradients[0];
  return `linear-gradient(135deg, ${from}, ${to})`;
}

/** The first letters of the first two words, or two letters of a single one. */
export function twoLetters(name: string): string {
  const words = name.trim().split(/\s+/);
  const letters = words.length > 1 ? words.slice(0, 2).map((word) => [...word][0]) : [...name.trim()].slice(0, 2);
  return letters.join('').toUpperCase();
}

type Pictured = Pick<DivisionMember, 'displayName' | 'nickname' | 'avatarUrl'>;

/** Shows who plays. Matches keep names, by which the division's members lend their photos. */
export function matchTeams(members: readonly Pictured[]) {
  const photos = new Map<string, string | undefined>();
  for (const { displayName, nickname, avatarUrl } of members) {
    for (const key of [displayName, nickname ?? ''].map(foldText)) {
      if (key && !photos.has(key)) photos.set(key, photoBackground(avatarUrl));
    }
  }

  function view(name: string): MatchTeamPlayerView {
    const person = withoutSubstituteMark(name);
    const [firstName = ''] = person.split(/\s+/);
    const photo = photos.get(foldText(person));
    return {
      name,
      // A substitute's mark alone would say nothing of who comes.
      shortName: person === name ? firstName : `(Sub) ${firstName}`,
      initials: photo ? '' : twoLetters(person),
      avatarBackground: photo ?? getMatchAvatarGradient(person),
    };
  }

  return (match: Match, side: 'A' | 'B'): MatchTeamPlayerView[] => {
    const names = getMatchPlayerDisplayNames(match);
    return (side === 'A' ? names.slice(0, 2) : names.slice(2))
      .map((name) => name.trim())
      .filter((name) => name !== '')
      .map(view);
  };
}
