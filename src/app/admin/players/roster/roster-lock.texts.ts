import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  titleStarted: 'Plantéis bloqueados para esta época',
  titleConfirmed: 'Plantéis confirmados',
  titleOpen: 'Plantéis ainda editáveis',
  lockedIncomplete: (readiness: string): string =>
    `Os plantéis foram confirmados incompletos (${readiness}). Repõe a época e completa todas as divisões antes de continuares.`,
  openIncomplete: (readiness: string): string =>
    `Completa todas as divisões para continuares. Neste momento: ${readiness}.`,
  lockedByPlay:
    'O primeiro jogo já começou. Só podes retirar um jogador para suplente ou para fora da liga, preservando o histórico.',
  lockedByHand:
    'Durante a competição não é possível mover jogadores entre divisões. As saídas ficam registadas e os jogos futuros recebem um lugar Sub.',
  fixed: 'Os jogadores já estão fixos. Continua para rever as datas e iniciar o calendário.',
  ready: 'Organiza os jogadores livremente. Quando estiver tudo pronto, inicia a época para fixar os plantéis.',
  noDivisions: 'sem divisões configuradas',
  continue: 'Continuar para o calendário',
  confirmAndContinue: 'Confirmar plantéis e continuar',
  incomplete: 'Completa todas as divisões antes de confirmares os plantéis.',
  question: 'Confirmar os plantéis?',
  consequences:
    'Depois deste passo deixa de ser possível mover jogadores entre divisões. A seguir vais rever as datas e iniciar a calendarização da época.',
  noNewPlayers: 'Até à próxima época, também não podes adicionar jogadores nem suplentes à liga.',
  noSubstitutes: 'Ainda não há suplentes: se alguém se lesionar, pode não haver quem jogue no seu lugar.',
  confirm: 'Confirmar e continuar',
  confirmed: 'Plantéis confirmados. Falta apenas iniciar a calendarização.',
  notConfirmed: 'Não foi possível confirmar os plantéis. Tenta de novo.',
  /** For admins who may not start the calendar. */
  withoutCalendar: {
    confirm: 'Confirmar plantéis',
    consequences:
      'Depois deste passo deixa de ser possível mover jogadores entre divisões. A seguir, quem gere os jogos inicia o calendário.',
    fixed: 'Os jogadores já estão fixos. Falta o calendário: inicia-o quem gere os jogos.',
    confirmed: 'Plantéis confirmados. Falta o calendário: inicia-o quem gere os jogos.',
  },
  placementRefused:
    'O plantel desta época está bloqueado. Não é possível adicionar jogadores à liga nem alterar a sua divisão. Para retirar um jogador já inscrito, usa Suplente ou Fora da liga no card da divisão.',
};
const enGB: typeof ptPT = {
  titleStarted: 'Rosters locked for this season',
  titleConfirmed: 'Rosters confirmed',
  titleOpen: 'Rosters are still editable',
  lockedIncomplete: (readiness) =>
    `The rosters were confirmed incomplete (${readiness}). Reset the season and complete every division before continuing.`,
  openIncomplete: (readiness) => `Complete every division before continuing. Current status: ${readiness}.`,
  lockedByPlay: 'The first match has started. Players may only leave for the substitute pool or outside the league.',
  lockedByHand: 'Players cannot move between divisions during the competition.',
  fixed: 'Players are now fixed. Continue to review the dates and start the calendar.',
  ready: 'Arrange players freely. When ready, start the season to lock the rosters.',
  noDivisions: 'no divisions configured',
  continue: 'Continue to calendar',
  confirmAndContinue: 'Confirm rosters and continue',
  incomplete: 'Complete every division before confirming the rosters.',
  question: 'Confirm the rosters?',
  consequences:
    'After this step, players can no longer move between divisions. Next you will review the dates and start the season calendar.',
  noNewPlayers: 'You also can’t add players or substitutes to the league until the next season.',
  noSubstitutes: 'There are no substitutes yet: if a player is injured, there may be no one to play instead.',
  confirm: 'Confirm and continue',
  confirmed: 'Rosters confirmed. The calendar is the final step.',
  notConfirmed: 'The rosters could not be confirmed. Try again.',
  withoutCalendar: {
    confirm: 'Confirm rosters',
    consequences:
      'After this step, players can no longer move between divisions. Next, an admin who manages matches starts the calendar.',
    fixed: 'Players are now fixed. An admin who manages matches can start the calendar.',
    confirmed: 'Rosters confirmed. An admin who manages matches can now start the calendar.',
  },
  placementRefused:
    'The season roster is locked. Players cannot be added to the league or moved to another division. To remove a registered player, use Substitute or Outside league on the division card.',
};

const esES: typeof ptPT = {
  titleStarted: 'Plantillas bloqueadas para esta temporada',
  titleConfirmed: 'Plantillas confirmadas',
  titleOpen: 'Plantillas todavía editables',
  lockedIncomplete: (readiness) =>
    `Las plantillas se confirmaron incompletas (${readiness}). Restablece la temporada y completa todas las divisiones antes de continuar.`,
  openIncomplete: (readiness) => `Completa todas las divisiones para continuar. En este momento: ${readiness}.`,
  lockedByPlay: 'El primer partido ya ha comenzado. Solo puedes retirar a un jugador como suplente o fuera de la liga.',
  lockedByHand: 'Durante la competición no se pueden mover jugadores entre divisiones.',
  fixed: 'Los jugadores ya están fijados. Continúa para revisar las fechas e iniciar el calendario.',
  ready: 'Organiza libremente a los jugadores. Cuando esté todo listo, inicia la temporada para fijar las plantillas.',
  noDivisions: 'sin divisiones configuradas',
  continue: 'Continuar al calendario',
  confirmAndContinue: 'Confirmar plantillas y continuar',
  incomplete: 'Completa todas las divisiones antes de confirmar las plantillas.',
  question: '¿Confirmar las plantillas?',
  consequences:
    'Después de este paso ya no será posible mover jugadores entre divisiones. A continuación revisarás las fechas e iniciarás el calendario.',
  noNewPlayers: 'Hasta la próxima temporada, tampoco podrás añadir jugadores ni suplentes a la liga.',
  noSubstitutes: 'Todavía no hay suplentes: si alguien se lesiona, puede que nadie pueda jugar en su lugar.',
  confirm: 'Confirmar y continuar',
  confirmed: 'Plantillas confirmadas. Solo falta iniciar el calendario.',
  notConfirmed: 'No se pudieron confirmar las plantillas. Inténtalo de nuevo.',
  withoutCalendar: {
    confirm: 'Confirmar plantillas',
    consequences:
      'Después de este paso ya no será posible mover jugadores entre divisiones. A continuación, quien gestiona los partidos inicia el calendario.',
    fixed: 'Los jugadores ya están fijados. Falta el calendario: lo inicia quien gestiona los partidos.',
    confirmed: 'Plantillas confirmadas. Falta el calendario: lo inicia quien gestiona los partidos.',
  },
  placementRefused:
    'La plantilla está bloqueada. No se pueden añadir jugadores a la liga ni cambiar su división. Para retirar a un jugador inscrito, usa Suplente o Fuera de la liga en la tarjeta de la división.',
};

export const rosterLockTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
