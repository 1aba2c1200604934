import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../../testing/backend-hooks';
import {
  divisionId,
  leagueId,
  openDevice,
  roundId,
  storedFields,
  storedMessages,
  type Device,
} from '../../../../testing/match-people';
import { refusal, refusals } from '../../../../testing/refusals';
import { fieldNamed, openDialog, press, shown, typeInto } from '../../../../testing/touch';
import { openWorld } from '../../../../testing/open-world';
import { requireAuth } from '../../../core/connection/accounts';
import { DocumentStore } from '../../../core/data/document-store';
import { FirebaseDataService } from '../../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { Match } from '../../../core/data/matches/match.record';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { ChatsPage } from '../chats.page';

openWorld();

interface Step {
  readonly by: string;
  /** What Bruno does before this step. */
  readonly after?: (bruno: Device, match: Match) => Promise<unknown>;
  /** An item in the menu of the match. Otherwise, `message` is a button below a message. */
  readonly menu?: string;
  readonly message?: string;
  readonly typed?: Readonly<Record<string, string>>;
  readonly chosen?: string;
  /** The button of the dialog. Without a dialog, a retry uses the menu or message again. */
  readonly send?: string;
  /** Whether a retry doesn't ask for confirmation again. */
  readonly asksOnce?: boolean;
  readonly stores: object;
  readonly messageKind: string;
}

const twoSets = {
  'Set 1 · Ana / Bruno': '6',
  'Set 1 · Carla / Duarte': '2',
  'Set 2 · Ana / Bruno': '6',
  'Set 2 · Carla / Duarte': '1',
};
const steps: Readonly<Record<string, Step>> = {
  'a result': {
    by: 'ana',
    menu: 'Submeter resultado',
    typed: twoSets,
    send: 'Submeter resultado',
    stores: { status: 'submitted' },
    messageKind: 'submitted',
  },
  'an acceptance': {
    by: 'ana',
    after: (bruno, match) => bruno.submit(match, 2),
    message: 'Concordar com resultado',
    stores: { workflowMeta: { approvedByUserIds: ['ana'] } },
    messageKind: 'approved',
  },
  'a validation': {
    by: 'rita',
    after: (bruno, match) => bruno.submit(match, 2),
    menu: 'Validar resultado',
    asksOnce: true,
    stores: { status: 'final' },
    messageKind: 'final',
  },
  'another date': {
    by: 'ana',
    menu: 'Alterar data',
    typed: { Data: '2031-01-01', Hora: '20:00' },
    send: 'Submeter alteração',
    stores: { rescheduleMeta: { requestedByUserId: 'ana' } },
    messageKind: 'schedule-requested',
  },
  'a request for a substitute': {
    by: 'ana',
    menu: 'Pedir substituto',
    stores: { substitutions: [{ replacedPlayerName: 'Ana Reis', status: 'requested' }] },
    messageKind: 'substitute-requested',
  },
  'a substitute': {
    by: 'ana',
    after: (bruno, match) => bruno.askForSubstitute(match),
    message: 'Adicionar substituto',
    chosen: 'Gil Nunes',
    send: 'Adicionar',
    stores: { substitutions: [{ replacedPlayerName: 'Bruno Sá', substitutePlayerName: 'Gil Nunes' }] },
    messageKind: 'substitute-assigned',
  },
  'a withdrawn request': {
    by: 'bruno',
    after: (bruno, match) => bruno.askForSubstitute(match),
    message: 'Retirar pedido',
    stores: { substitutions: [{ replacedPlayerName: 'Bruno Sá', status: 'cancelled' }] },
    messageKind: 'substitute-withdrawn',
  },
};

async function openChannel(userId: string, channelId: string): Promise<HTMLElement> {
  TestBed.configureTestingModule({ imports: [ChatsPage], providers: [provideIonicAngular(), provideRouter([])] });
  await TestBed.compileComponents();
  const { user } = await signInWithEmailAndPassword(requireAuth(), `${userId}@clube.test`, 'Padel2026');
  TestBed.inject(CurrentUserService).setCurrentUserFromFirebaseUser(user);
  const read = TestBed.inject(FirebaseReadService);
  TestBed.inject(ClubContextService).setAvailableClubs(await read.getAccessibleClubAccounts(userId));
  const leagues = TestBed.inject(LeagueContextService);
  leagues.setAvailableLeagues(await read.getAccessibleLeagues(userId));
  leagues.selectLeague(leagues.getLeagueById(leagueId)!);
  await TestBed.inject(LeagueDataSyncService).ensureLeagueFresh(leagueId);
  const { componentInstance: page, nativeElement } = TestBed.createComponent(ChatsPage);
  page.ionViewWillEnter();
  page.chats.requests.onGlobalChatNotificationOpen(new CustomEvent('', { detail: { channelId } }));
  await shown(() => page.chats.selection.activeChannel()?.id === channelId);
  return nativeElement as HTMLElement;
}

const failedDivisions = 'failed divisions';
const matchNames = [...Object.keys(steps), failedDivisions];
const matchIdOf = (name: string) => `${roundId}-match-${matchNames.indexOf(name) + 2}`;
let bruno: Device;

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const match = await storedFields(`matches/${roundId}-match-1`);
  // Copy the teams of a match in which Ana and Bruno play together.
  const { teamA, teamB } = await storedFields(`matches/${divisionId}-round-1-match-1`);
  for (const id of matchNames.map(matchIdOf)) {
    // Only past matches can have a result.
    const scheduledDate = id === matchIdOf('a result') ? '2020-01-01' : '2030-01-01';
    await hook('PUT', `documents/matches/${id}`, { ...match, teamA, teamB, id, scheduledDate });
  }
  bruno = await openDevice('bruno');
});

it.each(Object.entries(steps))('retries %s in the chat after the server has refused it', async (name, step) => {
  const id = matchIdOf(name);
  const channelId = `${leagueId}__match__${id}`;
  await bruno.begin(bruno.see(id));
  await step.after?.(bruno, bruno.see(id));

  const view = await openChannel(step.by, channelId);
  let isConfirmed = false;
  const start = async () => {
    if (!step.menu) return press(view, step.message!);
    await press(view, 'Ações do jogo');
    await press(view, step.menu);
    // Steps without a dialog ask for confirmation.
    if (step.send || (isConfirmed && step.asksOnce)) return;
    await press(await shown(() => document.querySelector('[role=alertdialog]')), step.menu);
    isConfirmed = true;
  };
  if (step.send) await start();
  const container = step.send ? await openDialog() : view;
  const send = () => (step.send ? press(container, step.send) : start());
  if (step.chosen) await press(container, step.chosen);
  for (const [field, value] of Object.entries(step.typed ?? {})) await typeInto(container, field, value);

  const before = await storedFields(`matches/${id}`);
  const change = vi.spyOn(TestBed.inject(FirebaseDataService), 'changeMatch');
  for (const { code, reason } of refusals) {
    // All other failures pass: the device keeps the result and sends it later.
    if (step.messageKind === 'submitted' && code !== 'permission-denied') continue;
    // Signed-in users get a text of the app for this code.
    const text = code === 'permission-denied' ? 'não tem acesso' : reason;
    change.mockRejectedValueOnce(refusal(code));
    await send();
    await expect.poll(() => container.querySelector('[role=alert]')?.textContent, { message: code }).toContain(text);
    const kept = Object.keys(step.typed ?? {}).map((field) => [field, fieldNamed(container, field)?.value]);
    expect(Object.fromEntries(kept), code).toEqual(step.typed ?? {});
  }
  expect(await storedFields(`matches/${id}`)).toEqual(before);
  await send();
  await expect.poll(() => storedFields(`matches/${id}`)).toMatchObject(step.stores);
  const messages = (await storedMessages()).filter((message) =>
    message.id.startsWith(`${channelId}__${step.messageKind}__`),
  );
  expect(messages).toHaveLength(1);
});

it('does not report a lack of substitutes if a division could not be read', async () => {
  const id = matchIdOf(failedDivisions);
  await bruno.begin(bruno.see(id));
  await bruno.askForSubstitute(bruno.see(id));
  const view = await openChannel('ana', `${leagueId}__match__${id}`);
  await expect.poll(() => view.textContent).toContain('Adicionar substituto');
  const listen = vi.spyOn(TestBed.inject(DocumentStore), 'listen').mockImplementation((_query, _found, failed) => {
    failed(refusal('internal'));
    return () => undefined;
  });
  await press(view, 'Adicionar substituto');
  const dialog = await openDialog();
  await expect.poll(() => dialog.querySelector('[role=alert]')?.textContent).toContain('O servidor está ocupado');
  expect(dialog.textContent).not.toContain('Não há jogadores elegíveis');

  listen.mockRestore();
  await press(dialog, 'Tentar novamente');
  await expect.poll(() => dialog.textContent).toContain('Gil Nunes');
  expect(dialog.querySelector('[role=alert]')).toBeNull();
});
