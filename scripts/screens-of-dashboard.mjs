// What `scripts/screens.mjs` draws of the dashboard: a line for each screen. `section` is the one that opens.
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
const large = { seed: 'grande', who: 'olga', path: '/app/admin' };
const small = { ...large, seed: 'clube' };
const empty = { ...large, seed: 'vazio' };

const down = (page) =>
  page.evaluate(() => {
    const contents = [...document.querySelectorAll('.ion-page:not(.ion-page-hidden) ion-content')];
    return contents.at(-1)?.scrollToBottom(0);
  });

export const screensOfDashboard = sections.flatMap((section) => {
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
