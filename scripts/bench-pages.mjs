// What `npm run bench` opens: a line for each page.
// `usable` shows when people can begin; `marks` are seconds, the first time on a device that has signed in and with the
// scripts on the device, as in the phone apps.
const opening = { firstTime: 2.4, onDevice: 1.0 };

export const pages = [
  { name: 'sign-in', path: '/auth/login', usable: 'button[type=submit]' },
  { name: 'home', who: 'ana', path: '/app/home', usable: 'app-home [data-ready]', marks: opening },
  { name: 'league', who: 'ana', path: '/app/league', usable: 'app-league [data-ready]', marks: opening },
  { name: 'chats', who: 'ana', path: '/app/chats', usable: 'app-chats [data-ready]' },
  { name: 'training', who: 'ana', path: '/app/aulas', usable: 'app-training ion-content' },
  { name: 'broadcasts', who: 'ana', path: '/app/transmissoes', usable: 'app-broadcasts ion-content .page > *' },
  { name: 'dashboard', who: 'olga', path: '/app/admin', usable: 'app-admin-overview-section app-health-card.selected' },
];

/** From the first sign-in on a device to home; neither may grow with the matches that are over. */
export const firstSignIn = { people: ['ana', 'rita'], marks: { documents: 400, liveQueries: 12 } };
