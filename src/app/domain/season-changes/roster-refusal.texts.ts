import type { InLanguages } from '../../core/language/app-language';
import { capacityProblems } from './roster-capacity.texts';

const ptPT = {
  somebody: 'outra pessoa',
  places: { substitute: 'suplente', outside: 'fora da liga' },
  moved: (by: string, name: string, where: string): string => `Entretanto, ${by} passou ${name} para ${where}.`,
  left: (by: string, name: string): string => `Entretanto, ${by} retirou ${name} do plantel.`,
  justAdded: (by: string, name: string): string =>
    `Entretanto, ${by} adicionou ${name}. Vê a lista de novo antes de continuares.`,
  gone: (name: string): string => `${name} já não está nesta época.`,
  disabled: (name: string): string => `${name} foi desativado entretanto. Reativa primeiro o jogador.`,
  locked: (by: string): string =>
    `Os plantéis desta época estão bloqueados. Foram confirmados por ${by}: já não é possível mover jogadores.`,
  begun: 'Os plantéis desta época estão bloqueados: os jogos já começaram.',
  full: (division: string): string => `Entretanto, ${division} ficou sem vagas. Vê como está agora e tenta de novo.`,
  closed: 'Esta época terminou entretanto.',
  divisionGone: 'Entretanto, a liga ficou com menos divisões. Vê como está agora e tenta de novo.',
  sizeChanged: 'O número de divisões mudou entretanto. Vê como está agora e tenta de novo.',
  hasMatches: 'Esta época já tem jogos: as regras só podem mudar para a próxima.',
  rostersChanged: 'Os plantéis mudaram entretanto. Vê como estão agora e tenta de novo.',
  noDivisions: 'Cria pelo menos uma divisão antes de confirmares os plantéis.',
  notFull: (missing: number, excess: number): string =>
    `Completa todas as divisões antes de continuares: ${capacityProblems('pt-PT', missing, excess).join(' e ')}.`,
  openPlace: 'O lugar Sub não pode ser retirado como se fosse um jogador.',
  leftAlready: 'Este jogador já foi retirado do plantel desta época.',
  hasPlayed: 'A substituição direta só é permitida enquanto o jogador não tiver participado em nenhum jogo.',
  noRealPlayer: 'Escolhe um jogador, e não um lugar por ocupar.',
  playsAlready: 'O jogador substituto tem de estar fora das divisões desta época.',
};

const enGB: typeof ptPT = {
  somebody: 'someone else',
  places: { substitute: 'the substitutes', outside: 'the players outside the league' },
  moved: (by, name, where) => `In the meantime, ${by} has moved ${name} to ${where}.`,
  left: (by, name) => `In the meantime, ${by} has removed ${name} from the roster.`,
  justAdded: (by, name) => `In the meantime, ${by} has added ${name}. Check the list again before you go on.`,
  gone: (name) => `${name} is no longer in this season.`,
  disabled: (name) => `${name} has been disabled in the meantime. Reactivate the player first.`,
  locked: (by) => `The season rosters are locked. They were confirmed by ${by}: players can no longer be moved.`,
  begun: 'The season rosters are locked: the matches have begun.',
  full: (division) => `${division} is now full. Check the current roster and try again.`,
  closed: 'This season has ended in the meantime.',
  divisionGone: 'The league now has fewer divisions. Check the current divisions and try again.',
  sizeChanged: 'The number of divisions has changed in the meantime. Check the current divisions and try again.',
  hasMatches: 'This season already has matches: the rules can only change for the next one.',
  rostersChanged: 'The rosters have changed in the meantime. Check them and try again.',
  noDivisions: 'Create at least one division before you confirm the rosters.',
  notFull: (missing, excess) =>
    `Complete all divisions before you go on: ${capacityProblems('en-GB', missing, excess).join(' and ')}.`,
  openPlace: 'This is an open place, not a player: nobody can be taken out of it.',
  leftAlready: 'This player has already been removed from this season’s roster.',
  hasPlayed: 'Players can only be replaced directly until their first match.',
  noRealPlayer: 'Choose a player, not an open place.',
  playsAlready: 'Choose a player who is not in a division this season.',
};

const esES: typeof ptPT = {
  somebody: 'otra persona',
  places: { substitute: 'suplente', outside: 'fuera de la liga' },
  moved: (by, name, where) => `Mientras tanto, ${by} ha cambiado a ${name} de sitio: ${where}.`,
  left: (by, name) => `Mientras tanto, ${by} retiró a ${name} de la plantilla.`,
  justAdded: (by, name) => `Mientras tanto, ${by} ha añadido a ${name}. Revisa la lista antes de continuar.`,
  gone: (name) => `${name} ya no está en esta temporada.`,
  disabled: (name) => `${name} fue desactivado mientras tanto. Reactiva primero al jugador.`,
  locked: (by) =>
    `Las plantillas de esta temporada están bloqueadas. Las confirmó ${by}: ya no se pueden mover jugadores.`,
  begun: 'Las plantillas de esta temporada están bloqueadas: los partidos ya han empezado.',
  full: (division) => `Mientras tanto, ${division} se quedó sin plazas. Mira cómo está ahora e inténtalo de nuevo.`,
  closed: 'Esta temporada terminó mientras tanto.',
  divisionGone: 'La liga tiene ahora menos divisiones. Mira cómo está ahora e inténtalo de nuevo.',
  sizeChanged: 'El número de divisiones ha cambiado mientras tanto. Mira cómo está ahora e inténtalo de nuevo.',
  hasMatches: 'Esta temporada ya tiene partidos: las reglas solo pueden cambiar para la próxima.',
  rostersChanged: 'Las plantillas cambiaron mientras tanto. Mira cómo están ahora e inténtalo de nuevo.',
  noDivisions: 'Crea al menos una división antes de confirmar las plantillas.',
  notFull: (missing, excess) =>
    `Completa todas las divisiones antes de continuar: ${capacityProblems('es-ES', missing, excess).join(' y ')}.`,
  openPlace: 'Es una plaza libre, no un jugador: no se puede retirar a nadie de ella.',
  leftAlready: 'Este jugador ya fue retirado de la plantilla de esta temporada.',
  hasPlayed: 'La sustitución directa solo es posible hasta el primer partido del jugador.',
  noRealPlayer: 'Elige a un jugador, no una plaza libre.',
  playsAlready: 'Elige a alguien que no juegue en ninguna división esta temporada.',
};

/** Errors for a step on a roster that another user has changed in the meantime. */
export const rosterRefusals: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
