// What `npm run bench` opens: a line for each page.
// `usable` shows when people can begin; `marks` are seconds, the first time on a device that has signed in and with the
// scripts on the device, as in the phone apps.
const league = { firstTime: 1.2, onDevice: 0.9 };
const others = { firstTime: 1.3, onDevice: 0.9 };

export const pages = [
  {
    name: 'sign-in',
    path: '/auth/login',
    usable: 'button[type=submit]',
    marks: { firstTime: 1.4, onDevice: 1.0, kilobytes: 200 },
  },
  { name: 'home', who: 'ana', path: '/app/home', usable: 'app-home [data-ready]', marks: league },
  { name: 'league', who: 'ana', path: '/app/league', usable: 'app-league [data-ready]', marks: league },
  { name: 'chats', who: 'ana', path: '/app/chats', usable: 'app-chats [data-ready]', marks: others },
  { name: 'training', who: 'ana', path: '/app/aulas', usable: 'app-training ion-content', marks: others },
  {
    name: 'broadcasts',
    who: 'ana',
    path: '/app/transmissoes',
    usable: 'app-broadcasts ion-content .page > *',
    marks: others,
  },
  {
    name: 'dashboard',
    who: 'olga',
    path: '/app/admin',
    usable: 'app-admin-overview-section app-health-card.selected',
    marks: { firstTime: 2.0, onDevice: 1.3 },
  },
];

/** From the first sign-in on a device to home; what is read may not grow with the matches that are over. */
export const firstSignIn = { people: ['ana', 'rita'], marks: { documents: 400, liveQueries: 40, seconds: 2.5 } };

/** Sections of the dashboard that list everybody, from the tap on their name until all are there. */
export const sections = {
  who: 'olga',
  mark: 1.5,
  all: [
    { name: 'players', entry: 'Jogadores & Divisões', complete: 'app-directory-pane li .words' },
    { name: 'roles', entry: 'Roles', complete: 'app-admins-tab .launch button:enabled' },
  ],
};
