/*
 * Turns the players of a match into display data for avatars. `matchAvatars` does the work that
 * depends on the division once: it ranks the active members, indexes all members by person id and
 * computes the marks for their names. The function it returns reuses these tables for each match,
 * looks up the people on court, and lets `calledTeams` choose the short names. A player who isn't
 * among the members still gets an avatar, built from the name and id in the match.
 */
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Match } from '../../../core/data/matches/match.record';
import type { UserProfile } from '../../../core/data/people/user-profile.record';
import { naturalOrder } from '../../../core/language/text-order';
import { listedName, marksOf, withMark } from '../../../core/names/alike-names.rules';
import { calledTeams } from '../../../core/names/called-names.rules';
import { buildInitials } from '../../../core/names/initials';
import { peopleOnCourt, withoutSubstituteMark } from '../../../core/names/match-player-name.rules';
import type { MatchPlayer } from '../../../core/names/match-seats.rules';
import { personIdOf } from '../../../core/names/person-id.rules';
import { parseUrl } from '../../../core/tools/urls';
import { faceBackground } from '../../../shared/player-gradient.rules';

/** A player of a match as the admin sections show them. */
export interface MatchAvatarItem {
  /** The initials to show; empty if there is a photo. */
  readonly initials: string;
  /**
   * Display name of the member or, without one, the name in the match without its substitute mark.
   */
  readonly label: string;
  readonly shortName: string;
  readonly nickname?: string;
  readonly divisionName?: string;
  /** Position among the division's players by name: "#3". */
  readonly rankingLabel?: string;
  /**
   * CSS value: the photo if there is a usable one, otherwise the result of `faceBackground`.
   */
  readonly avatarBackground: string;
  readonly isCurrentUser: boolean;
}

/** CSS background for a photo, or undefined if the address is not an image URL. */
export function photoBackground(address: string | undefined): string | undefined {
  const url = parseUrl(address?.trim());
  // Of the `data:` addresses, just images pass; `http:` addresses don't.
  const isPicture = url && (['https:', 'blob:'].includes(url.protocol) || url.href.startsWith('data:image/'));
  // `JSON.stringify` puts the address in quotes and escapes quotes in it, so that it can't end the
  // `url(...)` early.
  return isPicture ? `url(${JSON.stringify(url.href)}) center / cover no-repeat` : undefined;
}

export const buildMatchAvatarInitials = buildInitials;

/** Avatars for the matches of one division. Call it once per division, not per match. */
export function matchAvatars(
  divisionName: string,
  members: readonly DivisionMember[],
  user: UserProfile | null,
): (match: Match) => MatchAvatarItem[] {
  // `filter` returns a new array, so sorting doesn't reorder the caller's `members`.
  const players = members
    .filter(({ leagueStatus }) => leagueStatus === 'active')
    .sort((a, b) => naturalOrder(a.displayName, b.displayName));
  // Holds inactive members, too: they get their name and photo, but no ranking label.
  const memberOf = new Map(members.map((member) => [personIdOf(member), member]));
  const marks = marksOf(members.map((member) => listedName(member)));

  const avatarOf = ({ id, name }: MatchPlayer) => {
    const member = memberOf.get(id);
    // `||` instead of `??`, so that a blank display name also falls back to the name in the match.
    const label = member?.displayName.trim() || withoutSubstituteMark(name);
    const photo = photoBackground(member?.avatarUrl);
    // Finds the member by identity, as both tables hold the same objects. The third active member
    // has index 2 and gets "#3"; -1 gives no label.
    const rank = member ? players.indexOf(member) : -1;
    return {
      name: withMark(withoutSubstituteMark(name) === name ? label : `(Sub) ${label}`, marks.get(id)),
      initials: photo ? '' : buildMatchAvatarInitials(label),
      label: withMark(label, marks.get(id)),
      nickname: member?.nickname?.trim(),
      divisionName,
      rankingLabel: rank < 0 ? undefined : `#${rank + 1}`,
      avatarBackground: photo ?? faceBackground({ userId: member?.userId, displayName: label }),
      isCurrentUser: !!user && (member?.userId ?? id) === user.id,
    };
  };
  return (match) => {
    const avatars = peopleOnCourt(match)
      .filter(({ name }) => name.trim() !== '')
      .map(avatarOf);
    // All players go in as one team, and `flat` removes that nesting again. `name`, which may
    // start with "(Sub)", is just input for this step and is dropped from the result.
    return calledTeams([avatars])
      .flat()
      .map(({ called, name: _, ...avatar }) => ({ ...avatar, shortName: called }));
  };
}
