import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  gender: 'Género',
  createdAt: 'Data de criação',
  leagues: 'Ligas do clube',
  leaguesInfo:
    'A conta pertence ao clube independentemente destas associações. Sem liga, o jogador mantém acesso à Home, ao Perfil e aos canais partilhados com todos.',
  removed: 'Não pertence',
  substitute: 'Suplente',
  division: 'Divisão',
  chooseDivision: 'Escolher divisão',
  openDivision: 'Divisão por escolher',
  locked: 'Plantel bloqueado nesta época.',
  participation: 'Participação',
  participationIn: 'Participação em',
  divisionIn: 'Divisão em',
  unknownPerson: 'Não foi possível resolver a identidade deste jogador no clube.',
  noSeasonYet: (league: string): string => `${league} ainda não tem uma época preparada para receber jogadores.`,
  saved: 'Jogador e associações às ligas atualizados.',
  inviteEnded: (name: string): string =>
    `Guardado. O convite que ${name} recebeu no email anterior já não funciona: cria outro em “Contas & Convites”.`,
};
export type PlayerDetailTexts = typeof ptPT;

const enGB: typeof ptPT = {
  gender: 'Gender',
  createdAt: 'Created on',
  leagues: 'Club leagues',
  leaguesInfo:
    'The account belongs to the club regardless of these associations. Without a league, the player retains access to Home, Profile and channels shared with everyone.',
  removed: 'Not a member',
  substitute: 'Substitute',
  division: 'Division',
  chooseDivision: 'Choose division',
  openDivision: 'No division chosen yet',
  locked: 'Roster locked for this season.',
  participation: 'Participation',
  participationIn: 'Participation in',
  divisionIn: 'Division in',
  unknownPerson: 'This player could not be identified in the club.',
  noSeasonYet: (league) => `${league} does not have a season ready for players yet.`,
  saved: 'Player and leagues updated.',
  inviteEnded: (name) =>
    `Saved. The invitation sent to the previous email of ${name} no longer works: create a new one in “Accounts & Invites”.`,
};

const esES: typeof ptPT = {
  gender: 'Género',
  createdAt: 'Fecha de creación',
  leagues: 'Ligas del club',
  leaguesInfo:
    'La cuenta pertenece al club independientemente de estas asociaciones. Sin liga, el jugador conserva el acceso a Inicio, Perfil y los canales compartidos con todos.',
  removed: 'No pertenece',
  substitute: 'Suplente',
  division: 'División',
  chooseDivision: 'Elegir división',
  openDivision: 'División por elegir',
  locked: 'Plantilla bloqueada esta temporada.',
  participation: 'Participación',
  participationIn: 'Participación en',
  divisionIn: 'División en',
  unknownPerson: 'No se pudo identificar a este jugador en el club.',
  noSeasonYet: (league) => `${league} todavía no tiene una temporada preparada para recibir jugadores.`,
  saved: 'Jugador y ligas actualizados.',
  inviteEnded: (name) =>
    `Guardado. La invitación que ${name} recibió en el email anterior ya no funciona: crea otra en “Cuentas e invitaciones”.`,
};

export const playerDetailTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
