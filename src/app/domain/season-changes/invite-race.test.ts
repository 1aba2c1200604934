import { inject } from 'vitest';

import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { randomFrom } from '../../../testing/random';
import { slowLines } from '../../../testing/slow-lines';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { inParts } from '../../core/tools/lists';
import { leagueRefusals } from '../../core/data/leagues/league-refusals.texts';

const orders = inject('matchOrders');
const longestDelayMs = 500;
const seed = inject('raceSeed');
const random = randomFrom(seed);

openWorld();

interface Stored {
  readonly data: Record<string, unknown>;
}

/** Creates a club with a league, and a player who is invited to both. */
async function createInvitedPlayer(order: number) {
  const clubId = `clube-corrida-${order}`;
  const invitedLeagueId = `${clubId}--liga`;
  const seasonId = `${invitedLeagueId}-season-1`;
  const [divisionId, cardId] = [`${seasonId}-division-1`, `${clubId}__player__nuno`];
  const [placeId, inviteId] = [`${divisionId}-nuno`, `${clubId}-0123456789abcdef`];
  const nuno = { email: 'nuno@clube.test', normalizedEmail: 'nuno@clube.test' };
  const documents = {
    [`clubAccounts/${clubId}`]: { name: clubId, ownerUserId: 'olga', status: 'active' },
    [`clubAccounts/${clubId}/members/olga`]: { userId: 'olga', role: 'club_owner', status: 'active' },
    [`leagues/${invitedLeagueId}`]: { clubAccountId: clubId, name: 'Liga', setupStatus: 'active' },
    [`seasons/${seasonId}`]: { leagueId: invitedLeagueId, status: 'active', name: 'Época 1' },
    [`clubPlayers/${cardId}`]: {
      ...nuno,
      clubId,
      displayName: 'Nuno Lima',
      accountStatus: 'invited',
      activeLeagueIds: [invitedLeagueId],
    },
    [`divisionMembers/${placeId}`]: {
      ...nuno,
      divisionId,
      clubPlayerId: cardId,
      userId: 'email-nuno',
      displayName: 'Nuno Lima',
      accountStatus: 'invited',
    },
    [`clubInvites/${inviteId}`]: { ...nuno, clubId, playerId: cardId, status: 'pending', token: inviteId },
  };
  for (const [path, fields] of Object.entries(documents)) await hook('PUT', `documents/${path}`, fields);
  return { clubId, leagueId: invitedLeagueId, seasonId, cardId, placeId, inviteId };
}

type Invited = Awaited<ReturnType<typeof createInvitedPlayer>>;

it(
  `an invitation can be accepted while an admin disables or removes the player, in ${orders} random orders (TOVALO_RACE_SEED=${seed})`,
  async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const [olga, nuno] = await Promise.all(['olga', 'nuno'].map((userId) => openPlayer(userId)));
    const created = await Promise.all(Array.from({ length: orders }, (_, order) => createInvitedPlayer(order)));
    slowLines(longestDelayMs, random);
    vi.spyOn(console, 'warn').mockReturnValue();
    const soon = () => new Promise((resolve) => setTimeout(resolve, random() * longestDelayMs));

    const play = async ({ clubId, leagueId: id, seasonId, cardId, placeId, inviteId }: Invited, order: number) => {
      const isDisabling = order % 2 === 0;
      const seen = (await olga!.get(FirebaseReadService).getClubPlayerById(cardId))!;
      const invite = (await nuno!.get(FirebaseReadService).getClubInviteById(inviteId))!;
      const accept = async () => {
        const clubPlayer = (await nuno!.get(FirebaseReadService).getClubPlayerById(cardId))!;
        const account = { userId: 'nuno', email: 'nuno@clube.test' };
        await nuno!.get(FirebaseDataService).acceptClubInvite({ invite, clubPlayer, ...account });
      };
      const end = () => {
        const data = olga!.get(FirebaseDataService);
        const place = { clubId, clubPlayerId: cardId, leagueId: id, seasonId } as const;
        if (isDisabling) {
          const memberships: never[] = [];
          return data.setClubPlayerAccountEnabled({
            clubPlayer: seen,
            memberships,

            enabled: false,
          });
        }
        const membership = { ...place, status: 'removed' } as const;
        return data.removeClubPlayerLeagueMembership({ membership, clubPlayer: seen, leftPlaceIds: [placeId] });
      };
      const [accepted] = await Promise.all([
        soon()
          .then(accept)
          .then(
            () => 'accepted',
            (error: Error) => error.message,
          ),
        soon().then(async () => void (await end())),
      ]);
      const documentOf = async (path: string) =>
        (await hook<Stored | undefined>('GET', `documents/${path}`).catch(() => undefined))?.data;
      const [card, row, rights] = await Promise.all(
        [`clubPlayers/${cardId}`, `leagueMembers/${id}__nuno`, 'rights/nuno'].map(documentOf),
      );
      const details = JSON.stringify([order, accepted, card, row]);
      // The admin's change wins, whether it comes before or after the player accepts.
      expect(row?.['status'], details).not.toBe('active');
      expect(rights?.['leagueIds'], details).not.toContain(id);
      if (isDisabling) expect(card, details).toMatchObject({ accountStatus: 'disabled' });
      else expect(card, details).toMatchObject({ activeLeagueIds: [], accountStatus: 'active', userId: 'nuno' });
      expect(['accepted', ...(isDisabling ? [leagueRefusals['pt-PT'].disabledHere] : [])], details).toContain(accepted);
      return accepted;
    };
    // Run only a few at once, because all players share the connections of one browser.
    const outcomes: string[] = [];
    for (const some of inParts([...created.entries()], 5)) {
      outcomes.push(...(await Promise.all(some.map(([order, invited]) => play(invited, order)))));
    }
    expect(outcomes.filter((outcome) => outcome === 'accepted').length).toBeGreaterThanOrEqual(orders / 2);
  },
  300_000 + orders * 10_000,
);
