// The pages that `npm run bench` opens. A page is ready when `usable` is visible. The targets are in seconds: `firstTime`
// without cached scripts, `onDevice` with the scripts on the device, as in the phone apps.
const league = { firstTime: 1.5, onDevice: 0.9 };
const others = { firstTime: 1.6, onDevice: 0.9 };

export const pages = [
  {
    name: 'sign-in',
    path: '/auth/login',
    usable: 'button[type=submit]',
    targets: { firstTime: 1.4, onDevice: 1.0, kilobytes: 250 },
  },
  { name: 'home', who: 'ana', path: '/app/home', usable: 'app-home [data-ready]', targets: league },
  { name: 'league', who: 'ana', path: '/app/league', usable: 'app-league [data-ready]', targets: league },
  { name: 'chats', who: 'ana', path: '/app/chats', usable: 'app-channel-list button.row', targets: others },
  { name: 'training', who: 'ana', path: '/app/aulas', usable: 'app-training ion-content', targets: others },
  {
    name: 'broadcasts',
    who: 'ana',
    path: '/app/transmissoes',
    usable: 'app-broadcasts ion-content .page > *',
    targets: others,
  },
  {
    name: 'dashboard',
    who: 'olga',
    path: '/app/admin',
    usable: 'app-admin-overview-section app-health-card.selected',
    targets: { firstTime: 2.0, onDevice: 1.3 },
  },
];

/** From the first sign-in on a device to home. The reads must not grow with the number of finished matches. */
export const firstSignIn = { people: ['ana', 'rita'], targets: { documents: 400, liveQueries: 40, seconds: 2.5 } };

/** Dashboard sections that list all people, from the tap on their menu entry until the list is complete. */
export const sections = {
  who: 'olga',
  targets: { first: 2.5, later: 1.5 },
  all: [
    { name: 'players', entry: 'Jogadores & Divisões', complete: 'app-directory-pane li .words' },
    { name: 'roles', entry: 'Roles', complete: 'app-admins-tab .launch button:enabled' },
  ],
};
