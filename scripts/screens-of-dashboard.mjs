// The dashboard's screens for `scripts/screens.mjs`. `section` is the section that opens.
const sections = [
  'overview',
  'structure',
  'setup',
  'players',
  'training',
  'roles',
  'matches',
  'chat',
  'broadcasts',
  'audit',
];
export const large = { seed: 'grande', who: 'olga', path: '/app/admin' };
export const small = { ...large, seed: 'clube' };
const empty = { ...large, seed: 'vazio' };

/** Scrolls to the end of the page, or of the open dialog. */
export const down = (page) =>
  page.evaluate(() => {
    const sheet = document.querySelector('dialog[open] .app-dialog-sheet');
    if (sheet) return sheet.scrollTo(0, sheet.scrollHeight);
    const contents = [...document.querySelectorAll('.ion-page:not(.ion-page-hidden) ion-content')];
    return contents.at(-1)?.scrollToBottom(0);
  });

/** Returns a step that clicks an element. Finds it by a selector and not by text, to work in every language. */
export const tap =
  (selector, place = 0) =>
  (page) =>
    page.locator(`:is(${selector}):visible`).nth(place).click({ timeout: 15_000 });
export const type = (selector, text) => (page) => page.locator(`${selector}:visible`).first().fill(text);
export const inTurn =
  (...steps) =>
  async (page, world) => {
    for (const step of steps) {
      await step(page, world);
      await page.waitForTimeout(400);
    }
  };

/** Makes all matches final, so that the season can be closed. */
async function playedOut(world) {
  for (const { id, data } of await world.collection('matches')) {
    if (data.status === 'final') continue;
    const score = data.score?.length
      ? data.score
      : [
          { teamA: 6, teamB: 4 },
          { teamA: 6, teamB: 3 },
        ];
    await world.write(`matches/${id}`, { ...data, score, status: 'final' });
  }
}

/** Changes a submitted result to one that the opponents have accepted and an admin has yet to validate. */
async function confirmed(world) {
  const { id, data } = (await world.collection('matches')).find((match) => match.data.status === 'submitted');
  const confirmation = { confirmedByUserId: 'gil', confirmedAt: '2026-12-23T21:10:00.000Z' };
  await world.write(`matches/${id}`, { ...data, ...confirmation, status: 'confirmed' });
}

/**
 * Gives one league a very light colour and a match without a day. Another one gets courts with long names and a locked
 * roster.
 */
async function longAndLight(world) {
  const light = await world.document('leagues/liga-de-verao');
  await world.write('leagues/liga-de-verao', { ...light, colors: { ...light.colors, primary: '#fde047' } });
  const coming = 'matches/liga-de-verao-season-1-division-1-round-3-match-1';
  await world.write(coming, { ...(await world.document(coming)), scheduledDate: '' });
  const league = await world.document('leagues/liga-noturna');
  const names = ['Campo Central Coberto', 'Campo Panorâmico Norte', 'Campo das Oliveiras', 'Campo Fernando Pessoa'];
  const courts = names.map((name, place) => ({ id: `court-${place + 1}`, name, active: true, order: place + 1 }));
  await world.write('leagues/liga-noturna', {
    ...league,
    structureSettings: { ...league.structureSettings, courts },
  });
  const season = await world.document('seasons/liga-noturna-season-1');
  const { rosterLockedAt, rosterLockedByUserId, rosterLockedByName } = await world.document(
    'seasons/liga-de-verao-season-1',
  );
  await world.write('seasons/liga-noturna-season-1', {
    ...season,
    rosterLockedAt,
    rosterLockedByUserId,
    rosterLockedByName,
  });
}

const tab = (place) => tap('app-admin-section-tabs [role=tab]', place);
export const otherLeague = tap('app-league-choice button', 1);
const goOn = tap('.app-dialog-sheet footer .button:not(.quiet)');
const goOnClosing = tap('.app-dialog-sheet .app-dialog-foot .button:not(.quiet)');
const newLeague = inTurn(
  tap('app-admin-setup-section .card-head .button, app-admin-setup-section .card-foot .button'),
  goOn,
);
const named = inTurn(newLeague, type('.pair label + label .input', 'Liga de Inverno'));
const pasted = [
  'Ana Martins; Anita; ana.martins@exemplo.pt; na liga; 1',
  'Bernardo Albuquerque e Castro; ; bernardo.albuquerque@exemplo.pt; suplente; ',
  '; ; sem.nome@exemplo.pt; na liga; 9',
].join('\n');

/** Dialogs, menus and tabs of the sections about leagues: overview, seasons, rules and matches. */
const aroundLeagues = [
  { name: 'frame-menu', ...large, section: 'overview', show: tap('.mobile-bar .menu, aside .club') },
  { name: 'frame-club', ...large, section: 'overview', show: tap('.club') },
  {
    name: 'frame-toast',
    ...large,
    section: 'matches',
    show: inTurn(
      tap('app-queue-panel [role=tab]', 1),
      tap('app-result-card .button:not(.quiet)'),
      tap('[role=alertdialog] .button:not(.quiet)'),
      (page) => page.locator('app-action-toast').waitFor(),
    ),
  },
  { name: 'overview-publish', ...large, section: 'overview', show: tap('app-next-matches-panel app-match-row button') },
  { name: 'overview-light', ...small, section: 'overview', after: longAndLight },

  { name: 'structure-courts', ...large, section: 'structure', show: tab(1) },
  { name: 'structure-adjustments', ...large, section: 'structure', show: tab(2) },
  { name: 'structure-tables', ...large, section: 'structure', show: tab(3) },
  { name: 'structure-scheduling', ...large, section: 'structure', show: tab(4) },
  { name: 'structure-scheduling-end', ...large, section: 'structure', show: inTurn(tab(4), down) },
  { name: 'structure-ranking', ...large, section: 'structure', show: inTurn(tab(3), tap('app-tables-tab .button')) },
  {
    name: 'structure-later',
    ...large,
    section: 'structure',
    show: inTurn(type('app-format-tab input', '10'), tap('app-admin-structure-section .card-foot .button')),
  },
  { name: 'structure-light', ...small, section: 'structure', after: longAndLight, show: tab(3) },

  { name: 'setup-wizard-1', ...small, section: 'setup', show: named },
  { name: 'setup-wizard-2', ...small, section: 'setup', show: inTurn(named, goOn) },
  { name: 'setup-wizard-help', ...small, section: 'setup', show: inTurn(named, goOn, tap('.help')) },
  { name: 'setup-wizard-3', ...small, section: 'setup', show: inTurn(named, goOn, goOn) },
  {
    name: 'setup-wizard-4',
    ...small,
    section: 'setup',
    show: inTurn(named, goOn, goOn, goOn, type('.app-dialog-sheet textarea', pasted)),
  },
  { name: 'setup-wizard-5', ...small, section: 'setup', show: inTurn(named, goOn, goOn, goOn, goOn) },
  { name: 'setup-details', ...small, section: 'setup', show: tap('app-league-row .act', 0) },
  { name: 'setup-reset', ...small, section: 'setup', show: tap('app-league-row .act', 1) },
  { name: 'setup-delete', ...small, section: 'setup', show: tap('app-league-row .act', 2) },
  { name: 'setup-close', ...small, section: 'setup', after: playedOut, show: tap('app-league-row .actions .button') },
  {
    name: 'setup-closed',
    ...small,
    section: 'setup',
    after: playedOut,
    settle: 3000,
    show: inTurn(tap('app-league-row .actions .button'), goOnClosing, tap('app-season-summary summary')),
  },
  { name: 'setup-light', ...small, section: 'setup', after: longAndLight },

  { name: 'matches-conflicts', ...large, section: 'matches', show: tap('app-queue-panel [role=tab]', 2) },
  { name: 'matches-overdue', ...large, section: 'matches', show: tap('app-queue-panel [role=tab]', 3) },
  {
    name: 'matches-accept',
    ...large,
    section: 'matches',
    show: inTurn(tap('app-queue-panel [role=tab]', 2), tap('app-result-card .button.small')),
  },
  {
    name: 'matches-reject',
    ...large,
    section: 'matches',
    show: inTurn(tap('app-queue-panel [role=tab]', 1), tap('app-result-card button.act')),
  },
  {
    name: 'matches-publish',
    ...large,
    section: 'matches',
    show: tap('app-upcoming-panel .button.small'),
  },
  {
    name: 'matches-detail',
    ...small,
    section: 'matches',
    after: confirmed,
    show: inTurn(tap('app-queue-panel [role=tab]', 0), tap('app-result-card button.act')),
  },
  { name: 'matches-closed', ...large, section: 'matches', show: tap('app-communication-card [role=tab]', 1) },
  {
    name: 'matches-closed-detail',
    ...large,
    section: 'matches',
    show: inTurn(tap('app-communication-card [role=tab]', 1), tap('app-finalized-panel button.act')),
  },
  { name: 'matches-not-ready', ...small, section: 'matches', show: otherLeague },
  { name: 'matches-ready', ...small, section: 'matches', after: longAndLight, show: otherLeague },
  {
    name: 'matches-calendar',
    ...small,
    section: 'matches',
    after: longAndLight,
    show: inTurn(otherLeague, tap('app-calendar-start-card .card > .button')),
  },
  {
    name: 'matches-calendar-end',
    ...small,
    section: 'matches',
    after: longAndLight,
    show: inTurn(otherLeague, tap('app-calendar-start-card .card > .button'), (page) =>
      page.locator('.app-dialog-sheet:visible').evaluate((sheet) => sheet.scrollTo(0, sheet.scrollHeight)),
    ),
  },
  { name: 'matches-light', ...small, section: 'matches', after: longAndLight },
].map((screen) => ({ ...screen, name: `dashboard-${screen.name}` }));

const asTheyOpen = sections.flatMap((section) => {
  const name = `dashboard-${section}`;
  return [
    { name: `${name}-full`, ...large, section, settle: 4000 },
    { name: `${name}-full-end`, ...large, section, settle: 4000, show: down },
    { name: `${name}-small`, ...small, section },
    { name: `${name}-empty`, ...empty, section },
    { name: `${name}-loading`, ...large, section, line: 'silent', isNew: true, settle: 2500 },
    { name: `${name}-failed`, ...large, section, line: 'broken', isNew: true, settle: 16_000 },
  ];
});

export const screensOfDashboard = [...asTheyOpen, ...aroundLeagues];
