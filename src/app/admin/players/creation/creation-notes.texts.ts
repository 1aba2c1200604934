import type { AppLanguage } from '../../../core/language/app-language';

const ptPT = {
  lockedRoster:
    'A época está a decorrer e o plantel está bloqueado. Podes criar a ficha do jogador, mas ficará fora da liga e sem divisão até à próxima época.',
  lockedImport:
    'A época está a decorrer. Nesta importação, todos os jogadores têm de ficar Fora da liga e sem divisão.',
};

const enGB: typeof ptPT = {
  lockedRoster:
    'The season is under way and the roster is locked. You can create the player profile, but they will stay outside the league and without a division until next season.',
  lockedImport:
    'The season is under way. In this import, all players must stay outside the league and without a division.',
};

const esES: typeof ptPT = {
  lockedRoster:
    'La temporada está en curso y la plantilla está bloqueada. Puedes crear la ficha del jugador, pero quedará fuera de la liga y sin división hasta la próxima temporada.',
  lockedImport:
    'La temporada está en curso. En esta importación, todos los jugadores deben quedar fuera de la liga y sin división.',
};

/** Notes about a locked season, in the language of the app. */
export const creationNotes: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
