import { inject } from '@angular/core';

import { clock } from '../../../core/tools/clock';
import { buildClubPlayerLeagueMembershipId } from '../../../core/data/collections';
import { getEffectiveClubInviteStatus, type ClubInvite } from '../../../core/data/clubs/club-invite.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { Refusal } from '../../../core/connection/refusal';
import { playerDetailTexts } from './player-detail.texts';
import { injectDataService } from '../../../core/data/lazy-data-service';
import {
  newClubPlayer,
  type ClubPlayer,
  type ClubPlayerLeagueMembership,
} from '../../../core/data/people/club-player.record';
import type { UserGender } from '../../../core/data/people/user-profile.record';
import { buildPlayerPoolId } from '../../../core/names/competition-id.rules';
import { holderAmong } from '../../../core/names/one-person.rules';
import { emailKey, nameTyped } from '../../../core/names/text-keys';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { nowText } from '../../../core/tools/time';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import { tiePlaces } from '../club/tied-places';
import { slugifyClubIdentifier } from '../club/club-leagues.rules';
import type { PlayerDirectoryItem } from '../people/directory.rules';
import { placesInSeason, type PlayerLeagueDraft } from './league-drafts.rules';

export interface PlayerIdentityForm {
  readonly name: string;
  readonly nickname: string;
  readonly email: string;
  readonly gender: UserGender;
}

export const formOf = (player?: PlayerDirectoryItem): PlayerIdentityForm => ({
  name: player?.displayName ?? '',
  nickname: player?.nickname ?? '',
  email: player?.email ?? '',
  gender: player?.gender ?? 'male',
});

type Card = Omit<ClubPlayer, 'id'>;
type LeagueToStore = Omit<PlayerLeagueDraft, 'before'>;

/** The fields that the admin has changed. An undefined value deletes a field. */
function editedFields(form: PlayerIdentityForm, before: PlayerIdentityForm): Partial<Card> {
  const email = emailKey(form.email);
  return {
    ...(form.name.trim() !== before.name.trim() && { displayName: nameTyped(form.name) }),
    ...(form.nickname.trim() !== before.nickname.trim() && { nickname: form.nickname.trim() || undefined }),
    ...(email !== emailKey(before.email) && {
      email: email || undefined,
      normalizedEmail: email || undefined,
      emailHash: undefined,
      // Delete the earlier address. Otherwise, the card would get it back when the account is separated from the card.
      earlierEmail: undefined,
    }),
    ...(form.gender !== before.gender && { gender: form.gender }),
  };
}

interface StoredPlayer {
  readonly card: ClubPlayer;
  /** Whether a pending invite to the previous address was deleted. */
  readonly hasEndedInvite: boolean;
}

interface Refusals {
  readonly locked: () => string;
}

/** Stores only the edited fields and leagues of a player, so that changes by other admins remain. */
export function playerSaveTopic(club: ClubDataTopic, refusals: Refusals) {
  const dataService = injectDataService();
  const rosters = inject(SeasonRosterService);
  const users = inject(CurrentUserService);

  /** The card of the player, or a new one if they only have a place or an account, such as an owner who didn't play. */
  function cardOf(item: PlayerDirectoryItem, places: readonly DivisionMember[]): ClubPlayer {
    const clubId = club.clubId();
    const known = club.cards().find(({ id }) => id === item.clubPlayerId);
    if (known) return known;
    const key = places[0]?.id ?? (item.accountUserId && `account-${item.accountUserId}`);
    if (!item.clubPlayerId && !key) {
      throw new Refusal(playerDetailTexts, 'unknownPerson');
    }
    return newClubPlayer({
      id: item.clubPlayerId || slugifyClubIdentifier(`${clubId}__player__${key}`),
      clubId,
      displayName: item.displayName,
      nickname: item.nickname,
      email: item.email,
      normalizedEmail: item.normalizedEmail,
      gender: item.gender,
      ...(places.length === 0 && item.accountUserId && { userId: item.accountUserId, accountStatus: 'active' }),
      source: 'admin_player_details',
      createdAt: item.createdAt,
    });
  }

  async function storeIdentity(
    known: ClubPlayer,
    places: readonly DivisionMember[],
    form: PlayerIdentityForm,
    before: PlayerIdentityForm,
  ): Promise<StoredPlayer> {
    const edited = editedFields(form, before);
    const hasNewEmail = 'email' in edited;
    const isNew = !club.cards().includes(known);
    if (!isNew && Object.keys(edited).length === 0) return { card: known, hasEndedInvite: false };

    // Delete pending invites to the previous address. Otherwise, its owner could join as this player.
    const outdated = hasNewEmail ? club.invites().filter((invite) => isWaiting(invite, known)) : [];
    const data = await dataService();
    const card = await data.changeRecords(async (people) => {
      const [stored, invites, ...storedPlaces] = await Promise.all([
        isNew ? undefined : people.card(known.id),
        Promise.all(outdated.map(({ id }) => people.invite(id))),
        ...places.map(({ id }) => people.place(id)),
      ]);
      for (const invite of invites) if (invite && isWaiting(invite, known)) people.removeInvite(invite);
      const isInvited = outdated.length > 0 && stored?.accountStatus === 'invited';
      const local = isInvited && ({ accountStatus: 'local' } as const);
      const ofCard = { ...edited, ...local };
      const card = { ...(stored ?? known), ...ofCard };
      if (stored) people.changeCard(stored, ofCard);
      else people.addCard(card);
      tiePlaces(people, storedPlaces, known.id);
      return card;
    });
    if (edited.gender) await storeGender(card, edited.gender);
    return { card, hasEndedInvite: outdated.length > 0 };
  }

  /** Also changes the gender in the linked account. If this fails, only the card has the new gender. */
  async function storeGender(card: ClubPlayer, gender: UserGender): Promise<void> {
    const { id, clubId, userId } = card;
    const user = users.currentUser();
    // A child can play with the account of this admin, whose profile must not change then.
    const ofAccount = [card, ...club.cards().filter((other) => other.userId === userId && other.id !== id)];
    const holder = user && userId === user.id && holderAmong(ofAccount, ({ displayName }) => displayName, user);
    if (holder === card) await users.updateProfileFields({ gender });
    try {
      const data = await dataService();
      await data.syncPlayerGender({ gender, clubId, clubPlayerId: id, targetUserId: userId });
    } catch (error) {
      console.warn(
        '[AdminPlayersSection] O género ficou guardado na ficha do clube, mas a conta ligada não foi sincronizada de imediato.',
        error,
      );
    }
  }

  async function storeLeague(card: ClubPlayer, draft: LeagueToStore, places: readonly DivisionMember[]) {
    const { leagueId, leagueName, seasonId, status } = draft;
    const now = nowText();
    const there = placesInSeason(places, seasonId);
    const seen = draft.seen ?? there[0];
    if (draft.rosterLocked) throw new Error(refusals.locked());

    const stored = club
      .leagueMemberships()
      .find((membership) => membership.clubPlayerId === card.id && membership.leagueId === leagueId);
    const base: ClubPlayerLeagueMembership = {
      id: buildClubPlayerLeagueMembershipId(card.id, leagueId),
      clubId: card.clubId,
      clubPlayerId: card.id,
      leagueId,
      userId: card.userId,
      status: 'active',
      seasonId: seasonId || undefined,
      joinedAt: stored?.joinedAt ?? there[0]?.createdAt ?? now,
      createdAt: stored?.createdAt ?? there[0]?.createdAt ?? now,
      updatedAt: now,
    };
    if (status === 'removed') {
      const leftPlaceIds = there.map(({ id }) => id);
      const membership = { ...base, status, removedAt: now };
      await rosters.placeInLeague({ membership, clubPlayer: card, leftPlaceIds }, seen);
      return;
    }

    const divisionId = status === 'division' ? draft.divisionId : buildPlayerPoolId(seasonId);
    if (!seasonId || !divisionId) {
      throw new Refusal(playerDetailTexts, 'noSeasonYet', leagueName);
    }
    const [reused, ...others] = there;
    const place: DivisionMember = {
      ...(reused ?? newPlace(card, seasonId, now)),
      divisionId,
      clubPlayerId: card.id,
      playerId: card.id,
      leagueStatus: status === 'division' ? 'active' : 'substitute',
      updatedAt: now,
    };
    const membership = {
      ...base,
      placement: status,
      divisionId: status === 'division' ? divisionId : undefined,
    };
    const leftPlaceIds = others.map(({ id }) => id);
    await rosters.placeInLeague({ membership, clubPlayer: card, place, leftPlaceIds }, seen);
  }

  return {
    /** Stores the edited fields, then each league. If a step fails, the earlier ones remain stored. */
    async storePlayer(
      item: PlayerDirectoryItem,
      places: readonly DivisionMember[],
      form: PlayerIdentityForm,
      before: PlayerIdentityForm,
      leagues: readonly LeagueToStore[],
    ): Promise<StoredPlayer> {
      const stored = await storeIdentity(cardOf(item, places), places, form, before);
      for (const league of leagues) await storeLeague(stored.card, league, places);
      return stored;
    },
  };
}

const isWaiting = (invite: ClubInvite, { id }: ClubPlayer): boolean =>
  invite.playerId === id && getEffectiveClubInviteStatus(invite, clock.now()) === 'pending';

const newPlace = (card: ClubPlayer, seasonId: string, createdAt: string): DivisionMember => ({
  id: `${seasonId}__${card.id}`.replace(/[^A-Za-z0-9_-]/g, '_'),
  divisionId: '',
  userId: card.userId || `local-player-${card.id}`,
  displayName: card.displayName,
  nickname: card.nickname,
  email: card.email,
  normalizedEmail: card.normalizedEmail,
  accountStatus: card.userId ? 'active' : card.accountStatus === 'invited' ? 'invited' : 'local',
  accountRole: 'user',
  role: 'player',
  leagueStatus: 'active',
  createdAt,
});
