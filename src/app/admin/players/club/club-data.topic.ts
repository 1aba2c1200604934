import { computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';

import { longestChange, storedWithin } from '../../../core/connection/being-stored';
import type { ClubInvite } from '../../../core/data/clubs/club-invite.record';
import type { ClubPeople } from '../../../core/data/clubs/club-person.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { ClubPlayer, ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import { knownPeople } from '../../../core/data/people/known-people.rules';
import type { KnownProfile } from '../../../core/data/people/user-profile.record';
import { emailKey } from '../../../core/names/text-keys';
import { uniqueById } from '../../../core/tools/lists';
import { pause } from '../../../core/tools/time';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { FirebaseAuthService } from '../../../core/session/firebase-auth.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { LastShownService } from '../../shared/last-shown.service';
import { emailOf } from '../people/person.rules';
import type { PlayersHost } from '../players-host';
import { clubIdOfLeague, editorSeasonOf, type ClubLeagueEditorOption } from './club-leagues.rules';

interface ClubData {
  readonly cards: readonly ClubPlayer[];
  readonly invites: readonly ClubInvite[];
  /** Every place in every season of the club's leagues. */
  readonly places: readonly DivisionMember[];
  readonly leagueMemberships: readonly ClubPlayerLeagueMembership[];
  readonly profiles: readonly KnownProfile[];
}

/** A batch of news is read at once. */
const newsComeWithinMs = 2000;
const readsAgainAfterMs = 5000;
/** As long as it takes to see that a row has moved. */
const settlesWithinMs = 600;

const nothing: ClubData = { cards: [], invites: [], places: [], leagueMemberships: [], profiles: [] };

/** Those with the id of a new record make way for it. */
const withFirst = <T extends { readonly id: string }>(item: T, items: readonly T[]): T[] => [
  item,
  ...items.filter(({ id }) => id !== item.id),
];

export type ClubDataTopic = ReturnType<typeof clubDataTopic>;

/** All that is stored of the people of the selected league's club. Whoever changes some of it says so here. */
export function clubDataTopic({ context, isConfigured }: PlayersHost) {
  const read = inject(FirebaseReadService);
  const dataService = injectDataService();
  const auth = inject(FirebaseAuthService);
  const memberships = inject(DivisionMembershipService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const { currentUser } = inject(CurrentUserService);
  const { selectedLeague } = inject(LeagueContextService);
  const lastShown = untracked(inject(LastShownService).ofUser);

  const clubId = computed(() => clubIdOfLeague(selectedLeague()));
  const clubLeagues = computed(() =>
    context()
      .availableLeagues()
      .filter((league) => clubIdOfLeague(league) === clubId()),
  );
  const data = signal(nothing);
  const status = signal<'loading' | 'ready' | 'failed'>(isConfigured ? 'loading' : 'ready');
  const hasPeople = signal(!isConfigured);
  const hasPlaces = signal(!isConfigured);
  /** Shown from the last visit. */
  const isOld = signal(false);
  const haveRowsMoved = signal(false);
  /** The server has marked that cards or invites are others by now. */
  const hasNews = signal(false);
  let latestLoad = 0;
  let changes = 0;

  /** Also the leagues: a device that was away may not know the latest one yet. */
  const place = computed(() => [clubId(), ...clubLeagues().map(({ id }) => id)].join());
  let shownClubId: string | undefined;
  const keepShown = (): void => {
    if (shownClubId && isConfigured && hasPlaces()) lastShown.set(`people of ${shownClubId}`, data());
  };
  inject(DestroyRef).onDestroy(keepShown);
  effect(() => {
    place();
    untracked(() => {
      const id = clubId();
      if (id !== shownClubId) {
        keepShown();
        const known = lastShown.get(`people of ${id}`) as ClubData | undefined;
        data.set(known ?? nothing);
        isOld.set(known !== undefined);
        hasPeople.set(!isConfigured || known !== undefined);
        hasPlaces.set(!isConfigured || known !== undefined);
      }
      shownClubId = id;
      if (id && isConfigured) void loadClub();
    });
  });

  effect((onCleanup) => {
    const id = clubId();
    if (id && isConfigured) onCleanup(untracked(() => read.followClubPlayers(id, () => hasNews.set(true))));
  });
  // A hidden page's effects wait: nothing is read for a list that nobody sees.
  effect((onCleanup) => {
    if (!hasNews() || status() !== 'ready') return;
    const timer = setTimeout(renewPeople, newsComeWithinMs);
    onCleanup(() => clearTimeout(timer));
  });

  /** Whoever was about to tap a row sees first whose it is by now. */
  let settling: ReturnType<typeof setTimeout> | undefined;
  function letRowsSettle(): void {
    clearTimeout(settling);
    haveRowsMoved.set(true);
    settling = setTimeout(() => haveRowsMoved.set(false), settlesWithinMs);
  }

  /** Others come in while somebody looks on. Who plays where is only read with the whole club. */
  async function renewPeople(): Promise<void> {
    const [id, load, changesBefore] = [clubId(), latestLoad, changes];
    hasNews.set(false);
    try {
      const [cards, invites, known] = await Promise.all([
        read.getClubPlayersForClub(id),
        read.getClubInvitesForClub(id),
        read.getClubPeople(id),
      ]);
      if (load !== latestLoad) return;
      // What was changed meanwhile may be missing in what was read.
      if (changes !== changesBefore) return hasNews.set(true);
      const hasMoved = rowsOf(data()) !== rowsOf({ cards, invites });
      change(({ places }) => ({ cards, invites, profiles: profilesOf(known, [...cards, ...places]) }));
      if (hasMoved) letRowsSettle();
    } catch (error) {
      console.warn('Failed to read who has come into the club:', error);
      if (load === latestLoad) setTimeout(() => hasNews.set(true), readsAgainAfterMs);
    }
  }

  /** Never fails: what is shown stays, and `status` tells that it is not all. */
  async function loadClub(): Promise<void> {
    const id = clubId();
    if (!isConfigured || !id) return;
    const load = ++latestLoad;
    const isWanted = () => load === latestLoad && clubId() === id;
    status.set('loading');
    hasNews.set(false);
    // What was changed here just before the section was left may still be on its way.
    if (isOld()) await storedWithin(longestChange);
    const changesBefore = changes;
    try {
      const accounts = read.getClubPeople(id);
      accounts.catch(() => undefined);
      const people = Promise.all([read.getClubPlayersForClub(id), read.getClubInvitesForClub(id)]);
      const leagueIds = clubLeagues().map((league) => league.id);
      const competition = Promise.all([
        read.getDivisionMembersForLeagues(leagueIds),
        read.getClubPlayerLeagueMembershipsForClub(id),
        ...leagueIds.map(loadLeague),
      ]);
      competition.catch(() => undefined);
      const [cards, invites] = await people;
      if (isWanted() && changes === changesBefore && !isOld()) data.update((known) => ({ ...known, cards, invites }));
      const [places, leagueMemberships] = await competition;
      const profiles = profilesOf(await accounts, [...cards, ...places]);
      if (!isWanted()) return;
      // What was changed meanwhile may be missing in what was read.
      if (changes !== changesBefore) return await loadClub();
      const hasMoved = isOld() && rowsOf(data()) !== rowsOf({ cards, invites });
      data.set({ cards, invites, places, leagueMemberships, profiles });
      hasPeople.set(true);
      hasPlaces.set(true);
      status.set('ready');
      isOld.set(false);
      if (hasMoved) letRowsSettle();
      await linkAuthenticatedClubPlayerAccount(cards);
    } catch (error) {
      console.warn('Failed to load club player directory:', error);
      if (!isWanted()) return;
      status.set('failed');
      hasPeople.set(data() !== nothing);
    }
  }

  /** The dashboard keeps the selected league fresh; of the others, each is read once. */
  async function loadLeague(leagueId: string): Promise<void> {
    if (seasons.getSourceForLeague(leagueId) !== 'firestore' || seasons.getErrorForLeague(leagueId)) {
      await seasons.refreshLeagueSeasons(leagueId);
    }
    const season = editorSeasonOf(seasons.getSeasonsForLeague(leagueId));
    if (!season) return;
    if (divisions.getSourceForSeason(season.id) !== 'firestore' || divisions.getErrorForSeason(season.id)) {
      await divisions.refreshSeasonDivisions(season.id);
    }
  }

  /** Whoever looks at the own club's list has a card there that nobody has linked yet. Only a verified address counts. */
  async function linkAuthenticatedClubPlayerAccount(cards: readonly ClubPlayer[]): Promise<void> {
    const user = auth.getCurrentFirebaseUser();
    const email = user?.emailVerified ? emailKey(user.email) : '';
    const own = cards.filter((card) => !card.userId && card.accountStatus !== 'merged' && emailOf(card) === email);
    const [card] = own;
    if (!user || !email || !card || own.length > 1 || cards.some(({ userId }) => userId === user.uid)) return;
    const link = { userId: user.uid, accountStatus: 'active' } as const;
    try {
      const people = await dataService();
      const isLinked = await people.changeRecords(async (stored) => {
        const current = await stored.card(card.id);
        if (!current || current.userId || current.accountStatus === 'disabled') return false;
        stored.changeCard(card, link);
        return true;
      });
      if (!isLinked) return;
      putCard({ ...card, ...link });
      void findOwnPlace(user.uid);
    } catch (error) {
      console.warn('Failed to link authenticated club player account:', error);
    }
  }

  /** The server needs a moment to write the account into the places of its card, and its functions may have to wake up. */
  async function findOwnPlace(userId: string): Promise<void> {
    const leagueId = selectedLeague()?.id;
    for (const milliseconds of leagueId ? [0, 2000, 3000, 5000, 10_000, 20_000] : []) {
      await pause(milliseconds);
      await memberships.refreshMembershipForUserInLeague(userId, leagueId!);
      if (memberships.getMembershipForUserInLeague(userId, leagueId!)) return;
    }
  }

  function change(changed: (known: ClubData) => Partial<ClubData>): void {
    changes++;
    data.update((known) => ({ ...known, ...changed(known) }));
  }
  const putCards = (changed: readonly ClubPlayer[]) =>
    change(({ cards }) => ({ cards: uniqueById([...cards, ...changed]) }));
  const putCard = (card: ClubPlayer) => change(({ cards }) => ({ cards: withFirst(card, cards) }));

  /** The signed-in user's first, as the user sees it. */
  const profiles = computed((): readonly KnownProfile[] => {
    const user = currentUser();
    if (!user?.id) return data().profiles;
    return [user, ...data().profiles.filter(({ id }) => id !== user.id)];
  });

  return {
    clubId,
    clubLeagues,
    cards: computed(() => data().cards),
    invites: computed(() => data().invites),
    places: computed(() => data().places),
    leagueMemberships: computed(() => data().leagueMemberships),
    profiles,
    /** Whom a list or a form may mean. */
    people: computed(() => knownPeople({ cards: data().cards, accounts: profiles(), places: data().places })),
    leagueOptions: computed((): ClubLeagueEditorOption[] =>
      clubLeagues().map(({ id, name }) => {
        const season = editorSeasonOf(seasons.getSeasonsForLeague(id));
        const isRead = !isConfigured || seasons.getSourceForLeague(id) === 'firestore';
        const hasFailed = seasons.getErrorForLeague(id) || (season && divisions.getErrorForSeason(season.id));
        return {
          leagueId: id,
          leagueName: name,
          seasonId: season?.id ?? '',
          rosterLocked: season?.rosterLockedAt !== undefined,
          divisions: season ? divisions.getDivisionsForSeason(season.id) : [],
          isKnown: isRead && !hasFailed,
        };
      }),
    ),
    status: status.asReadonly(),
    /** Everybody is here, or all of them who could be read: nobody else comes in between. */
    hasPeople: hasPeople.asReadonly(),
    /** Nothing is decided on it before it is known how things stand now. */
    isOld: isOld.asReadonly(),
    /** A moment ago: a tap on a row may have been meant for another. */
    haveRowsMoved: haveRowsMoved.asReadonly(),
    /** Also who plays where: without it everybody would look as if outside of all leagues. */
    hasPlaces: hasPlaces.asReadonly(),
    loadClub,
    /** For what is decided on who is in the club now. */
    async readCards(): Promise<void> {
      if (isConfigured) putCards(await read.getClubPlayersForClub(clubId()));
    },

    putCard,
    putCards,
    putInvite: (invite: ClubInvite) => change(({ invites }) => ({ invites: withFirst(invite, invites) })),
    dropInvite: (inviteId: string) =>
      change(({ invites }) => ({ invites: invites.filter(({ id }) => id !== inviteId) })),
    putPlaces: (changed: readonly DivisionMember[]) =>
      change(({ places }) => ({ places: uniqueById([...places, ...changed]) })),
    putLeagueMembership: (membership: ClubPlayerLeagueMembership) =>
      change(({ leagueMemberships }) => ({ leagueMemberships: withFirst(membership, leagueMemberships) })),
    dropPlaces: (ids: readonly string[]) =>
      change(({ places }) => ({ places: places.filter(({ id }) => !ids.includes(id)) })),
  };
}

/** What decides who stands where in the lists: a row with an invite is higher than others. */
const rowsOf = ({ cards, invites }: Pick<ClubData, 'cards' | 'invites'>): string =>
  [
    ...cards.map(({ id, displayName, accountStatus }) => `${id} ${displayName} ${accountStatus}`),
    ...invites.map(({ id }) => id).sort(),
  ].join('\n');

function profilesOf(known: ClubPeople, people: readonly (ClubPlayer | DivisionMember)[]): KnownProfile[] {
  return [...new Set(accountsOf(people))].flatMap((id) => {
    const profile = known.get(id);
    return profile ? { id, ...profile } : [];
  });
}

const accountsOf = (people: readonly (ClubPlayer | DivisionMember)[]): string[] =>
  people.flatMap(({ userId }) => (userId && !/^(local-player|season-sub)/.test(userId) ? userId : []));
