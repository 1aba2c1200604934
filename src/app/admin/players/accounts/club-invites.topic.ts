import { computed, inject, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { clock } from '../../../core/tools/clock';
import { leagueRefusals } from '../../../core/data/leagues/league-refusals.texts';
import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { Refusal } from '../../../core/connection/refusal';

import { appWebHost } from '../../../../config/hosts.config';
import { getEffectiveClubInviteStatus, type ClubInvite } from '../../../core/data/clubs/club-invite.record';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { newClubPlayer, type ClubPlayer } from '../../../core/data/people/club-player.record';
import { ClubInviteEmailService } from '../../../core/joining/club-invite-email.service';
import { getLeagueIdFromDivisionId } from '../../../core/names/competition-id.rules';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { nowText } from '../../../core/tools/time';
import { DialogsService } from '../../../shared/dialogs.service';
import { ActionMessagesService } from '../../shared/action-messages.service';
import { AdminAuditService } from '../../shared/admin-audit.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import { slugifyClubIdentifier } from '../club/club-leagues.rules';
import { tiePlaces } from '../club/tied-places';
import { createClubInviteEmailHash } from '../creation/new-players.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import { getRelevantPlayerMemberships } from '../people/memberships.rules';
import { failureWords, type PlayersHost } from '../players-host';
import { accountsTexts } from './accounts.texts';
import { buildClubAccounts, canBeInvited, inviteOrder, type ClubAccountSummaryItem } from './club-accounts.rules';
import {
  buildPlayerInvitationLink,
  createClubInviteShortCode,
  createIsoDateAfterDays,
  createPlayerInviteToken,
} from './club-invite.rules';
import { inviteBlockTexts } from './invite-block.texts';

const daysToAnswer = 14;
/** If another invite already has the random code, a new code is tried. This limits the number of attempts. */
const maxCodeAttempts = 5;

/** The origin of invite links. The native apps run on a local origin, which other devices can't open. */
const invitationOrigin = (): string => (Capacitor.isNativePlatform() ? `https://${appWebHost}` : location.origin);

export type ClubInvitesTopic = ReturnType<typeof clubInvitesTopic>;

/** The accounts of the club's people, and the invites for those without one. */
export function clubInvitesTopic(host: PlayersHost, club: ClubDataTopic, directory: DirectoryTopic) {
  const { labels, selectedLeague, language, isConfigured, isSaving, setMessage, setError, save } = host;
  const { currentUser } = inject(CurrentUserService);
  const emails = inject(ClubInviteEmailService);
  const audit = inject(AdminAuditService);
  const dialogs = inject(DialogsService);
  const dataService = injectDataService();
  const texts = computed(() => accountsTexts[language()]);

  const items = computed(() =>
    buildClubAccounts({
      cards: club.storedCards(),
      places: getRelevantPlayerMemberships(directory.places(), directory.competition()),
      invites: club.invites(),
      profiles: club.profiles(),
      viewer: currentUser() ?? undefined,
    }),
  );
  /** The names in the directory, by id. People who only have an invite are not there, and keep their own name. */
  const names = computed(
    () => new Map(items().map(({ id, displayName }) => [id, directory.calledOf(id) ?? displayName])),
  );
  const candidates = computed(() => items().filter(canBeInvited));
  const candidateIds = computed(() => new Set(candidates().map(({ id }) => id)));
  const chosenIds = signal<ReadonlySet<string>>(new Set());
  const chosen = computed(() => candidates().filter(({ id }) => chosenIds().has(id)));
  /** People who were just invited. Their rows keep their position, because the admin sends the email from there. */
  const justInvited = signal<ReadonlySet<string>>(new Set());
  const sending = oneAtATime(inject(ActionMessagesService).showError);
  const progress = signal<{ readonly done: number; readonly all: number } | undefined>(undefined);

  /** The pending invite of the person, if any. */
  function getClubAccountInviteForItem(item: ClubAccountSummaryItem): ClubInvite | undefined {
    const found = [item.invite, directory.accounts().findClubInviteForPlayerIdentity(item)];
    return found.find((invite) => invite && getEffectiveClubInviteStatus(invite, clock.now()) === 'pending');
  }

  const isOpen = (invite: ClubInvite): boolean =>
    ['pending', 'accepted'].includes(getEffectiveClubInviteStatus(invite, clock.now()));

  /** The card of the person, or a new one if they only have a place or an invite. */
  function cardOf(item: ClubAccountSummaryItem): ClubPlayer {
    const clubId = club.clubId();
    const known = club.cards().find(({ id }) => id === item.clubPlayerId);
    if (known) return known;
    return newClubPlayer({
      id: item.clubPlayerId || slugifyClubIdentifier(`${clubId}__player__${item.memberships[0]?.id}`),
      clubId,
      clubName: selectedLeague()?.clubName,
      displayName: item.displayName,
      nickname: item.nickname,
      activeLeagueIds: [...new Set(item.memberships.map(({ divisionId }) => getLeagueIdFromDivisionId(divisionId)))],
      legacyUserIds: item.memberships.map(({ userId }) => userId).filter(Boolean),
      source: 'admin_invite_prepare',
    });
  }

  function newInvite({ email }: ClubAccountSummaryItem, { id: playerId, clubId }: ClubPlayer) {
    const user = currentUser();
    const league = selectedLeague();
    const emailHash = createClubInviteEmailHash(email);
    const idOf = (hash: string) => slugifyClubIdentifier(`${clubId}__${hash}`);
    // The id is derived from the email address. If the invite of another person has this id, use a different one.
    const isTaken = club.invites().some((one) => one.id === idOf(emailHash) && one.playerId !== playerId);
    const id = idOf(isTaken ? createClubInviteEmailHash(`${email} ${playerId}`) : emailHash);
    const [token, shortCode, now] = [createPlayerInviteToken(), createClubInviteShortCode(), nowText()];
    return {
      id,
      clubId,
      clubName: league?.clubName,
      playerId,
      email,
      normalizedEmail: email,
      emailHash,
      shortCode,
      token,
      invitationLink: buildPlayerInvitationLink(invitationOrigin(), { token, clubInviteId: id, code: shortCode }),
      status: 'pending',
      invitedByUserId: user?.id,
      invitedByName: user?.name,
      createdAt: now,
      expiresAt: createIsoDateAfterDays(daysToAnswer),
      updatedAt: now,
      migratedFromInviteIds: [],
      source: 'admin_accounts_phase2_3',
    } satisfies ClubInvite;
  }

  const auditEntryOf = ({ displayName, userId, memberships: places }: ClubAccountSummaryItem, invite: ClubInvite) =>
    audit.entryOf({
      action: 'club_invite.created',
      entityType: 'clubInvite',
      entityId: invite.id,
      entityLabel: displayName,
      targetUserName: displayName,
      targetUserId: userId,
      after: { status: invite.status, email: invite.email, expiresAt: invite.expiresAt },
      metadata: {
        clubId: invite.clubId,
        playerId: invite.playerId,
        leagueCount: new Set(places.map(({ divisionId }) => getLeagueIdFromDivisionId(divisionId))).size,
        divisionCount: new Set(places.map(({ divisionId }) => divisionId)).size,
      },
    });

  /**
   * Stores the invite, and updates the card and the places in the active seasons. Returns the open invite of the
   * person, which may be an earlier one. If another invite has the same code, stores nothing and returns undefined.
   */
  async function storeInvite(
    item: ClubAccountSummaryItem,
    known: ClubPlayer,
    wanted: ClubInvite,
  ): Promise<ClubInvite | undefined> {
    const data = await dataService();
    return data.changeRecords(async (people) => {
      const [storedCard, earlier, codeOwner, ...places] = await Promise.all([
        people.card(known.id),
        people.invite(wanted.id),
        wanted.shortCode ? people.inviteIdOfCode(wanted.shortCode) : undefined,
        ...item.memberships.map(({ id }) => people.place(id)),
      ]);
      if (storedCard?.accountStatus === 'disabled') throw new Refusal(leagueRefusals, 'disabledThere');
      // Another admin has just invited another person with this address.
      if (earlier && earlier.playerId !== known.id) throw new Error(texts().missingCandidate);
      // Keeps an open invite, because the player may already have its link.
      const open = earlier && isOpen(earlier) ? earlier : undefined;
      if (!open && codeOwner && codeOwner !== wanted.id) return undefined;
      const invite = open ?? wanted;
      const card = storedCard ?? known;
      const userId = card.userId || invite.acceptedByUserId;
      const cardChanges: Partial<ClubPlayer> = {
        email: item.email,
        normalizedEmail: item.email,
        emailHash: card.emailHash ?? invite.emailHash,
        accountStatus: userId ? 'active' : 'invited',
        ...(userId && { userId }),
      };
      const trace = !open && auditEntryOf(item, invite);
      if (!open) people.putInvite(invite, earlier);
      if (trace) people.addAuditEntry(trace);
      if (storedCard) people.changeCard(card, cardChanges);
      else people.addCard({ ...card, ...cardChanges });
      tiePlaces(people, places, card.id);
      return invite;
    });
  }

  /** Invites the person. Returns their open invite, which may be an earlier one. */
  async function invitePlayer(item: ClubAccountSummaryItem): Promise<ClubInvite> {
    const card = cardOf(item);
    const known = club.invites().find((invite) => isOpen(invite) && invite.playerId === card.id);
    for (let attempt = 0; attempt < maxCodeAttempts; attempt++) {
      const invite = await storeInvite(item, card, known ?? newInvite(item, card));
      if (invite) return invite;
    }
    throw new Error(texts().inviteFailed);
  }

  async function createInvitesForSelectedClubPlayers(): Promise<void> {
    if (isSaving()) return;
    const wanted = chosen();
    if (wanted.length === 0) return setError(texts().missingCandidate);
    if (!isConfigured) return setError(texts().backendMissing);
    const knownIds = new Set(club.invites().map(({ id }) => id));
    const counts = { created: 0, reused: 0 };
    const failures: unknown[] = [];
    await save(
      async () => {
        for (const [done, item] of wanted.entries()) {
          progress.set({ done, all: wanted.length });
          try {
            // Another person with the same address may just have been invited.
            if (!candidateIds().has(item.id)) throw new Error(texts().missingCandidate);
            const { id } = await invitePlayer(item);
            justInvited.update((ids) => new Set([...ids, item.id]));
            counts[knownIds.has(id) ? 'reused' : 'created']++;
            knownIds.add(id);
          } catch (failure) {
            failures.push(failure);
          }
        }
        const processed = counts.created + counts.reused;
        if (processed === 0) throw failures[0];
        return texts().processed(processed, counts.created, counts.reused);
      },
      (failure) => `${texts().notCreated(failures.length)} ${failureWords(() => texts().inviteFailed)(failure)}`,
    );
    progress.set(undefined);
    chosenIds.set(new Set());
    if (failures.length > 0 && counts.created + counts.reused > 0) setError(texts().notCreated(failures.length));
  }

  async function sendClubAccountInviteEmail(item: ClubAccountSummaryItem): Promise<void> {
    const invite = getClubAccountInviteForItem(item);
    if (!invite) return;
    const send = () => emails.sendInviteEmail(invite.id);
    if (await sending.run(send, texts().emailFailed, invite.id)) setMessage(texts().emailSent(invite.email));
  }

  async function deleteClubAccountInvite(item: ClubAccountSummaryItem): Promise<void> {
    const invite = getClubAccountInviteForItem(item);
    if (!invite || isSaving()) return;
    const name = item.displayName || invite.email || 'jogador';
    const { deleteQuestion, deleted, deleteFailed } = texts();
    const isSure = await dialogs.confirm({
      heading: deleteQuestion(name),
      confirm: inviteBlockTexts[language()].delete,
      cancel: labels().getPlayerDirectoryCancelLabel,
      destructive: true,
    });
    if (!isSure) return;
    await save(
      async () => {
        const data = await dataService();
        await data.changeRecords(async (people) => {
          const [stored, card] = await Promise.all([
            people.invite(invite.id),
            people.card(item.clubPlayerId || invite.playerId),
          ]);
          // An earlier attempt or another admin may have removed the invite.
          if (stored) people.removeInvite(stored);
          // Cards that are disabled or have an account keep their status.
          const isInvited = card && !card.userId && card.accountStatus === 'invited';
          if (isInvited) people.changeCard(card, { accountStatus: 'local' });
        });
        return deleted(name);
      },
      failureWords(() => deleteFailed),
    );
  }

  /** Copies the text. Shows it in a prompt if the clipboard isn't available. */
  async function copy(text: string | undefined, done: string, promptText: string): Promise<void> {
    if (!text) return;
    try {
      await navigator.clipboard.writeText(text);
      setMessage(done);
    } catch {
      window.prompt(promptText, text);
    }
  }

  return {
    texts,
    items,
    nameOf: (id: string): string => names().get(id) ?? '',
    listed: (waited: ReadonlySet<string>) => inviteOrder(items(), justInvited(), waited),
    candidates,
    chosen,
    progress: progress.asReadonly(),
    sendingInviteId: sending.busyWith,
    getClubAccountInviteForItem,
    isClubAccountInviteSelectable: ({ id }: ClubAccountSummaryItem): boolean => candidateIds().has(id),
    isClubAccountInviteSelected: ({ id }: ClubAccountSummaryItem): boolean => chosenIds().has(id),
    toggleClubAccountInviteSelection({ id }: ClubAccountSummaryItem, isChosen: boolean): void {
      if (isSaving() || !candidateIds().has(id)) return;
      chosenIds.update((ids) => new Set(isChosen ? [...ids, id] : [...ids].filter((one) => one !== id)));
    },
    clearClubInviteSelection: (): void => chosenIds.set(new Set()),
    createInvitesForSelectedClubPlayers,
    sendClubAccountInviteEmail,
    deleteClubAccountInvite,
    copyClubAccountInviteLink: (item: ClubAccountSummaryItem): Promise<void> =>
      copy(getClubAccountInviteForItem(item)?.invitationLink, texts().linkCopied, texts().copyLink),
    copyClubAccountInviteCode: (item: ClubAccountSummaryItem): Promise<void> =>
      copy(getClubAccountInviteForItem(item)?.shortCode, texts().codeCopied, texts().copyCode),
  };
}
