import type { InLanguages } from '../../../core/language/app-language';
import { inNumber } from '../../../core/language/plural.rules';

const ptPT = {
  players: 'Jogadores',
  divisions: 'Divisões',
  overCapacity: (overCapacity: number): string => `+${overCapacity} acima do limite`,
  full: 'Cheia',
  freeSlots: (freeSlots: number): string => inNumber(`${freeSlots} vaga(s)`),
  found: (count: number): string =>
    count === 1 ? '1 resultado encontrado nesta divisão' : `${count} resultados encontrados nesta divisão`,
  showAll: (count: number): string => `Ver todos (${count})`,
  showLess: 'Mostrar menos',
  emptyDivision: {
    title: 'Ainda sem jogadores',
    body: 'Move jogadores para esta divisão ou adiciona novos jogadores a partir da lista de gestão.',
  },
  manage: 'Gerir',
  review: 'Rever',
  disabled: 'Desativado',
  onlyDisabled: (names: string) => ({
    title: 'Só há jogadores desativados',
    body: `A pesquisa só encontra jogadores desativados: ${names}.`,
  }),
  emptyDirectory: {
    search: {
      title: 'Nenhum jogador encontrado',
      body: 'Altera a pesquisa ou limpa o campo para voltar a ver a lista.',
    },
    active: { title: 'Nenhum jogador numa liga', body: 'Jogadores associados a pelo menos uma liga aparecem aqui.' },
    substitute: { title: 'Nenhum suplente', body: 'Jogadores marcados como suplentes em qualquer liga aparecem aqui.' },
    inactive: {
      title: 'Nenhum jogador fora das ligas',
      body: 'Utilizadores ativos e registados sem qualquer liga associada aparecem aqui.',
    },
    review: {
      title: 'Nada para rever',
      body: 'Quando existirem duplicados ou jogadores em alguma liga sem divisão, aparecem aqui.',
    },
    disabled: {
      title: 'Nenhum jogador desativado',
      body: 'Jogadores desativados aparecem aqui para possível reativação ou remoção permanente.',
    },
    no_division: {
      title: 'Todos têm divisão',
      body: 'Os jogadores do clube sem divisão na liga escolhida aparecem aqui.',
    },
    all: { title: 'Nenhum jogador encontrado', body: 'Adiciona jogadores manualmente ou usa a importação em massa.' },
  },
  emptyDivisions: {
    search: {
      title: 'Nenhuma divisão encontrada',
      body: 'Altera a pesquisa ou limpa o campo para voltar a ver as divisões.',
    },
    available: {
      title: 'Nenhuma divisão com vagas',
      body: 'Todas as divisões estão cheias, acima do limite ou não existem divisões ativas neste momento.',
    },
    full: { title: 'Nenhuma divisão cheia', body: 'Nenhuma divisão atingiu exatamente a capacidade definida.' },
    over_capacity: {
      title: 'Nenhuma divisão acima do limite',
      body: 'Não existem divisões acima do limite neste momento.',
    },
    all: { title: 'Nenhuma divisão disponível', body: 'Quando existirem divisões ativas, aparecem aqui.' },
  },
  overCapacityTitle: 'Divisão acima do limite',
  fullTitle: 'Divisão cheia',
  moveIntoOverCapacity: (division: string): string =>
    `${division} já está acima do limite. Queres mesmo mover este jogador para essa divisão?`,
  moveIntoFull: (division: string): string =>
    `${division} já está cheia. Mover este jogador vai colocar a divisão acima do limite. Queres continuar?`,
  moveAnyway: 'Mover na mesma',
  alsoHere: (name: string, league: string): string => `${name}: jogar também em ${league}?`,
  playsThere: (place: string): string =>
    `Já joga em ${place}, e continua lá. Para retirar este jogador de lá, usa “Mover” nessa liga.`,
  moved: (name: string, from: string, to: string): string => `${name} movido de ${from} para ${to}.`,
  movedToSubstitute: (name: string): string => `${name} foi movido para suplente.`,
  movedOutside: (name: string): string => `${name} foi movido para fora da liga.`,
  tooManyBody: 'Para escolheres outra pessoa, cancela e move-a na lista da divisão.',
  takesPlaceAgain: (name: string): string => `Volta: ${name}`,
  returnTitle: (name: string): string => `${name} volta ao plantel?`,
  returnBody: 'Ocupa de novo o lugar que ficou reservado, e joga os jogos em que ainda ninguém foi escolhido.',
  returned: (name: string): string => `${name} está de volta ao plantel.`,
  moveFailed: 'Não foi possível mover o jogador. Tenta de novo.',
  lockedMove: 'Os plantéis desta época estão bloqueados. Não é possível mover jogadores entre divisões.',
};
const enGB: typeof ptPT = {
  players: 'Players',
  divisions: 'Divisions',
  overCapacity: (overCapacity) => `+${overCapacity} over limit`,
  full: 'Full',
  freeSlots: (freeSlots) => inNumber(`${freeSlots} free slot(s)`),
  found: (count) => (count === 1 ? '1 result found in this division' : `${count} results found in this division`),
  showAll: (count) => `Show all (${count})`,
  showLess: 'Show less',
  emptyDivision: {
    title: 'No players yet',
    body: 'Move players into this division or add new players from the management list.',
  },
  manage: 'Manage',
  review: 'Review',
  disabled: 'Disabled',
  onlyDisabled: (names) => ({
    title: 'Only disabled players',
    body: `The search only finds disabled players: ${names}.`,
  }),
  emptyDirectory: {
    search: { title: 'No player found', body: 'Change the search or clear the field to see the list again.' },
    active: { title: 'No players in any league', body: 'Players linked to at least one league appear here.' },
    substitute: { title: 'No substitutes', body: 'Players marked as substitutes in any league appear here.' },
    inactive: {
      title: 'No players outside all leagues',
      body: 'Active registered users without any linked league appear here.',
    },
    review: {
      title: 'Nothing to review',
      body: 'Duplicates or players in any league without a division will appear here.',
    },
    disabled: {
      title: 'No disabled players',
      body: 'Disabled players appear here for possible reactivation or permanent deletion.',
    },
    no_division: {
      title: 'Everyone has a division',
      body: 'Players of the club without a division in the selected league appear here.',
    },
    all: { title: 'No player found', body: 'Add players manually or use bulk import.' },
  },
  emptyDivisions: {
    search: { title: 'No division found', body: 'Change the search or clear the field to see divisions again.' },
    available: {
      title: 'No division with free places',
      body: 'All divisions are full, over capacity, or there are no active divisions right now.',
    },
    full: { title: 'No full division', body: 'No division has reached the configured capacity exactly.' },
    over_capacity: { title: 'No division over capacity', body: 'There are no divisions over capacity right now.' },
    all: { title: 'No division available', body: 'Active divisions will appear here.' },
  },
  overCapacityTitle: 'Division over capacity',
  fullTitle: 'Division full',
  moveIntoOverCapacity: (division) =>
    `${division} is already over capacity. Are you sure you want to move this player there?`,
  moveIntoFull: (division) =>
    `${division} is already full. Moving this player will put the division over capacity. Continue?`,
  moveAnyway: 'Move anyway',
  alsoHere: (name, league) => `${name}: play in ${league}, too?`,
  playsThere: (place) =>
    `Already plays in ${place}, and stays there. To take this player out, use “Move” in that league.`,
  moved: (name, from, to) => `${name} moved from ${from} to ${to}.`,
  movedToSubstitute: (name) => `${name} was moved to the substitutes.`,
  movedOutside: (name) => `${name} was moved out of the league.`,
  tooManyBody: 'To choose another player, cancel and move them in the list of the division.',
  takesPlaceAgain: (name) => `Back: ${name}`,
  returnTitle: (name) => `Bring ${name} back?`,
  returnBody: 'The player gets back the reserved place, and plays the matches without a chosen substitute.',
  returned: (name) => `${name} is back in the roster.`,
  moveFailed: 'The player could not be moved. Try again.',
  lockedMove: 'The season rosters are locked. Players cannot move between divisions.',
};

const esES: typeof ptPT = {
  players: 'Jugadores',
  divisions: 'Divisiones',
  overCapacity: (overCapacity) => `+${overCapacity} por encima del límite`,
  full: 'Completa',
  freeSlots: (freeSlots) => inNumber(`${freeSlots} plaza(s)`),
  found: (count) =>
    count === 1 ? '1 resultado encontrado en esta división' : `${count} resultados encontrados en esta división`,
  showAll: (count) => `Ver todos (${count})`,
  showLess: 'Mostrar menos',
  emptyDivision: {
    title: 'Todavía sin jugadores',
    body: 'Mueve jugadores a esta división o añade nuevos jugadores desde la lista de gestión.',
  },
  manage: 'Gestionar',
  review: 'Revisar',
  disabled: 'Desactivado',
  onlyDisabled: (names) => ({
    title: 'Solo hay jugadores desactivados',
    body: `La búsqueda solo encuentra jugadores desactivados: ${names}.`,
  }),
  emptyDirectory: {
    search: {
      title: 'No se encontró ningún jugador',
      body: 'Cambia la búsqueda o limpia el campo para volver a ver la lista.',
    },
    active: {
      title: 'Ningún jugador en alguna liga',
      body: 'Los jugadores asociados a al menos una liga aparecen aquí.',
    },
    substitute: {
      title: 'Ningún suplente',
      body: 'Los jugadores marcados como suplentes en cualquier liga aparecen aquí.',
    },
    inactive: {
      title: 'Ningún jugador fuera de las ligas',
      body: 'Los usuarios activos y registrados sin ninguna liga asociada aparecen aquí.',
    },
    review: {
      title: 'Nada que revisar',
      body: 'Cuando existan duplicados o jugadores en alguna liga sin división, aparecerán aquí.',
    },
    disabled: {
      title: 'Ningún jugador desactivado',
      body: 'Los jugadores desactivados aparecen aquí para posible reactivación o eliminación permanente.',
    },
    no_division: {
      title: 'Todos tienen división',
      body: 'Los jugadores del club sin división en la liga elegida aparecen aquí.',
    },
    all: { title: 'No se encontró ningún jugador', body: 'Añade jugadores manualmente o usa la importación masiva.' },
  },
  emptyDivisions: {
    search: {
      title: 'No se encontró ninguna división',
      body: 'Cambia la búsqueda o limpia el campo para volver a ver las divisiones.',
    },
    available: {
      title: 'Ninguna división con plazas',
      body: 'Todas las divisiones están completas, por encima del límite o no hay divisiones activas ahora mismo.',
    },
    full: { title: 'Ninguna división completa', body: 'Ninguna división alcanzó exactamente la capacidad definida.' },
    over_capacity: {
      title: 'Ninguna división por encima del límite',
      body: 'No hay divisiones por encima del límite ahora mismo.',
    },
    all: { title: 'Ninguna división disponible', body: 'Cuando existan divisiones activas, aparecerán aquí.' },
  },
  overCapacityTitle: 'División por encima del límite',
  fullTitle: 'División completa',
  moveIntoOverCapacity: (division) =>
    `${division} ya está por encima del límite. ¿Seguro que quieres mover a este jugador a esa división?`,
  moveIntoFull: (division) =>
    `${division} ya está completa. Mover a este jugador pondrá la división por encima del límite. ¿Quieres continuar?`,
  moveAnyway: 'Mover igualmente',
  alsoHere: (name, league) => `${name}: ¿jugar también en ${league}?`,
  playsThere: (place) => `Ya juega en ${place}, y sigue allí. Para sacar a este jugador, usa “Mover” en esa liga.`,
  moved: (name, from, to) => `${name} movido de ${from} a ${to}.`,
  movedToSubstitute: (name) => `${name} fue movido a suplente.`,
  movedOutside: (name) => `${name} fue movido fuera de la liga.`,
  tooManyBody: 'Para elegir a otra persona, cancela y muévela en la lista de la división.',
  takesPlaceAgain: (name) => `Vuelve: ${name}`,
  returnTitle: (name) => `¿Vuelve ${name} a la plantilla?`,
  returnBody:
    'Ocupa de nuevo la plaza que quedó reservada y juega los partidos en los que aún no se ha elegido a nadie.',
  returned: (name) => `${name} está de vuelta en la plantilla.`,
  moveFailed: 'No se pudo mover al jugador. Inténtalo de nuevo.',
  lockedMove: 'Las plantillas están bloqueadas. No se pueden mover jugadores entre divisiones.',
};

export const rosterTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
