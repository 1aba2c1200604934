import type { DivisionMember } from './division-member.record';

type Place = Partial<Pick<DivisionMember, 'accountStatus' | 'leagueStatus'>>;

/** Whether the club has disabled the player. Older places store this in `leagueStatus`. */
export const isDisabledPlace = ({ accountStatus, leagueStatus }: Place): boolean =>
  accountStatus === 'inactive' || leagueStatus === 'disabled';

/** Whether a player or a "Sub" takes one of the places of the division. Disabled players leave theirs free. */
export const takesPlace = ({ accountStatus, leagueStatus = 'active' }: Place): boolean =>
  leagueStatus === 'active' && !isDisabledPlace({ accountStatus });
