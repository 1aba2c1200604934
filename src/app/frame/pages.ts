import { withTranslations } from '../i18n/static-ui/translations';

/** The pages behind the tabs, by the first part of their path. */
export const pages = {
  admin: () =>
    withTranslations(
      import('../admin/admin-dashboard/admin-dashboard.page').then(({ AdminDashboardPage }) => AdminDashboardPage),
    ),
  home: () => import('../league/home/home.page').then(({ HomePage }) => HomePage),
  aulas: () => import('../activities/training/training.page').then(({ TrainingPage }) => TrainingPage),
  transmissoes: () => import('../activities/broadcasts/broadcasts.page').then(({ BroadcastsPage }) => BroadcastsPage),
  league: () => import('../league/league/league.page').then(({ LeaguePage }) => LeaguePage),
  chats: () => import('../chat/chats/chats.page').then(({ ChatsPage }) => ChatsPage),
  profile: () => import('../profile/profile.page').then(({ ProfilePage }) => ProfilePage),
};
