import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import type { League } from '../../core/data/leagues/league.record';
import { injectDataService } from '../../core/data/lazy-data-service';
import { injectFileStorage } from '../../core/files/lazy-file-storage';
import { AppLanguageService } from '../../core/language/app-language.service';
import { foldText } from '../../core/names/text-keys';
import { ClubContextService } from '../../core/selection/club-context.service';
import { getLeagueClubId } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { nowText } from '../../core/tools/time';
import { logoChoiceTopic } from '../shared/logo-choice.topic';
import { refusalText } from '../shared/refusal-text';
import type { ClubIdentity } from './club-identity.rules';
import { clubDetailsTexts } from './club-details.texts';

export type ClubDetailsTopic = ReturnType<typeof clubDetailsTopic>;

/** Edits the club's name and logo, which are also stored in each of its leagues. */
export function clubDetailsTopic(
  identity: () => ClubIdentity,
  availableLeagues: () => readonly League[],
  mayEdit: () => boolean,
) {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const { language } = inject(AppLanguageService);
  const texts = () => clubDetailsTexts[language()];
  const data = injectDataService();
  const files = injectFileStorage();
  const logo = logoChoiceTopic();
  const adminClubDetailsOpen = signal(false);
  const typedName = signal<string | undefined>(undefined);
  const adminClubName = computed(() => typedName() ?? identity().name);
  const adminClubError = signal<string | null>(null);
  const saving = oneAtATime(adminClubError);
  const explained = (failure: unknown): string => refusalText(failure, texts());

  function openAdminClubDetails(): void {
    if (!mayEdit()) return;
    typedName.set(undefined);
    logo.start(() => ({ url: identity().logoUrl, storagePath: identity().logoStoragePath }));
    adminClubError.set(null);
    adminClubDetailsOpen.set(true);
  }

  function closeAdminClubDetails(): void {
    adminClubDetailsOpen.set(false);
    logo.start();
    adminClubError.set(null);
  }

  /** Older leagues have no club id. They are matched by the name of their club. */
  function leaguesOfClub(league: League, clubId: string): readonly League[] {
    const nameOf = (one: League) => foldText(one.clubName ?? '');
    const own = availableLeagues().filter((one) =>
      clubId ? getLeagueClubId(one) === clubId : nameOf(one) === nameOf(league),
    );
    return own.length > 0 ? own : [league];
  }

  async function saveAdminClubDetails(): Promise<void> {
    const league = leagues.selectedLeague();
    const typed = adminClubName().trim();
    if (!league || saving.busy()) return;
    if (typed.length < 2 || typed.length > 120) return adminClubError.set(texts().wrongName);

    await saving.run(async () => {
      const clubId = getLeagueClubId(league) || (clubs.selectedClub()?.id ?? '');
      const club = [...clubs.availableClubs(), clubs.selectedClub()].find((one) => one?.id === clubId);
      const { url, storagePath } = await logo.store(async (file) =>
        (await files()).uploadLeagueLogo({ leagueId: league.id, file }),
      );
      const setupUpdatedAt = nowText();
      // Another admin may have renamed the club during the upload.
      const name = typedName() === undefined ? identity().name : typed;
      const [logoUrl, logoStoragePath] = [url || undefined, storagePath || undefined];
      const changes = { clubName: name, clubLogoUrl: logoUrl, clubLogoStoragePath: logoStoragePath, setupUpdatedAt };
      const changed = leaguesOfClub(league, clubId);
      const store = await data();
      if (club) await store.updateClubIdentity({ clubId, name, logoUrl, logoStoragePath, leagues: changed });
      else for (const { id } of changed) await store.changeLeague(id, changes);
      adminClubDetailsOpen.set(false);
      logo.start();
    }, explained);
  }

  return {
    adminClubDetailsOpen: adminClubDetailsOpen.asReadonly(),
    adminClubName,
    adminClubLogoUrl: logo.url,
    adminClubSaving: saving.busy,
    adminClubError: adminClubError.asReadonly(),
    canEditClub: computed(mayEdit),
    openAdminClubDetails,
    closeAdminClubDetails,
    onAdminClubNameInput: (event: Event) => {
      typedName.set(event.target instanceof HTMLInputElement ? event.target.value : '');
      adminClubError.set(null);
    },
    removeAdminClubLogo: () => {
      logo.start();
      adminClubError.set(null);
    },
    onAdminClubLogoFileSelected: (event: Event) => adminClubError.set(logo.choose(event) ?? null),
    saveAdminClubDetails,
  };
}
