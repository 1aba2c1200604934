import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  open: 'Adicionar jogador',
  saving: 'A guardar...',
  eyebrow: 'Novo jogador',
  body: 'Adicionar um jogador, com ou sem conta.',
  mainData: 'Dados principais',
  initialDivision: 'Divisão inicial',
  optionalDivision: 'Opcional para suplente/inativo',
  playerType: 'Tipo de jogador',
  noAccount: 'Sem conta',
  inviteLater: 'Para convidar',
  readyForInvite: 'Pronto para convite',
  hintTitle: 'Como será criado',
  noAccountDescription: 'Jogador que ainda não usa a app. Só precisa de nome e nickname.',
  inviteLaterDescription: 'Jogador que vai usar a app. O email permite gerar um convite ou código de acesso.',
  accessLocal: 'O estado muda automaticamente quando for adicionado um email e criado um convite.',
  accessInvite: 'Ainda não é um convite pendente. Depois de guardar, podes gerar e partilhar o convite.',
  hintInvite:
    'O jogador ficará pronto para receber um convite ou código. A conta só fica ligada depois de o jogador aceitar.',
  hintSubstitute:
    'Este jogador será criado sem conta e ficará na lista de suplentes, sem aparecer nas divisões ativas.',
  hintInactive: 'Este jogador será criado sem conta, mas ficará fora da liga ativa.',
  hintActive: 'Este jogador será criado sem conta. Pode jogar na liga sem ter a app instalada.',
  divisionRequired: 'Como a participação está definida como “Na liga”, é necessário escolher uma divisão inicial.',
  divisionOptional: 'Para suplentes ou jogadores fora da liga, a divisão inicial é opcional.',
  chooseDivisionFirst: 'Para colocar um jogador “Na liga”, escolhe primeiro uma divisão inicial.',
  missingEmail: 'O jogador precisa de ter email definido antes de gerar convite.',
  missingSeason:
    'Esta liga ainda não tem uma época ativa. Podes criar o jogador como “Fora da liga”; para o colocar numa divisão ou como suplente, prepara primeiro a época.',
  addToOverCapacity: (division: string): string =>
    `${division} já está acima do limite. Queres mesmo adicionar este jogador a essa divisão?`,
  addToFull: (division: string): string =>
    `${division} já está cheia. Adicionar este jogador vai colocar a divisão acima do limite. Queres continuar?`,
  addAnyway: 'Adicionar na mesma',
  isThere: (name: string): string => `${name} já está no clube`,
  anotherPersonQuestion: 'Queres adicionar outra pessoa com o mesmo nome?',
  anotherPerson: 'É outra pessoa',
  duplicate: 'Já existe um jogador com o mesmo nome e nickname.',
  failed: 'Erro ao adicionar jogador.',
  added: (name: string, division: string): string => `${name} adicionado a ${division}.`,
  addedToClub: (name: string): string => `${name} adicionado ao clube. Está fora das ligas e pronto para convite.`,
  missingClub: 'Não foi possível identificar o clube selecionado. Volta a escolher o clube e tenta novamente.',
  notAllowed:
    'Não foi possível guardar o jogador porque a tua conta não tem permissão para gerir jogadores neste clube. Confirma o clube selecionado e o teu cargo de administração.',
  unreachable: 'Não foi possível contactar o serviço para guardar o jogador. Verifica a ligação e tenta novamente.',
  rosterLocked:
    'A época está a decorrer e o plantel está bloqueado. Podes criar a ficha do jogador, mas ficará fora da liga e sem divisão até à próxima época.',
};
export type CreationTexts = typeof ptPT;

const enGB: typeof ptPT = {
  open: 'Add player',
  saving: 'Saving...',
  eyebrow: 'New player',
  body: 'Add a player, with or without an account.',
  mainData: 'Main details',
  initialDivision: 'Initial division',
  optionalDivision: 'Optional for substitute/inactive',
  playerType: 'Player type',
  noAccount: 'No account',
  inviteLater: 'Invite later',
  readyForInvite: 'Ready for invite',
  hintTitle: 'How it will be created',
  noAccountDescription: 'A player who does not use the app yet. Only name and nickname are needed.',
  inviteLaterDescription: 'A player who will use the app. With an email, you can create an invite or access code.',
  accessLocal: 'The state changes automatically when an email and invite are added.',
  accessInvite: 'This is not a pending invite yet. After saving, you can generate and share the invite.',
  hintInvite: 'The player will be ready for an invite or code. The account is only linked after the player accepts.',
  hintSubstitute:
    'This player will be created without an account and placed on the substitute list, outside active divisions.',
  hintInactive: 'This player will be created without an account, outside the active league.',
  hintActive: 'This player will be created without an account, and can play in the league without the app.',
  divisionRequired: 'Because participation is set to “In league”, an initial division is required.',
  divisionOptional: 'For substitutes or players outside the league, the initial division is optional.',
  chooseDivisionFirst: 'To place a player “In league”, choose an initial division first.',
  missingEmail: 'The player must have an email before creating an invite.',
  missingSeason:
    'This league does not have an active season yet. You can create the player as “Outside league”; prepare the season first to assign a division or substitute status.',
  addToOverCapacity: (division) =>
    `${division} is already over capacity. Are you sure you want to add this player there?`,
  addToFull: (division) =>
    `${division} is already full. Adding this player will put the division over capacity. Continue?`,
  addAnyway: 'Add anyway',
  isThere: (name) => `${name} is already in the club`,
  anotherPersonQuestion: 'Do you want to add another person with the same name?',
  anotherPerson: 'This is another person',
  duplicate: 'A player with the same name and nickname already exists.',
  failed: 'Error adding player.',
  added: (name, division) => `${name} added to ${division}.`,
  addedToClub: (name) => `${name} added to the club. The player is outside the leagues and ready to invite.`,
  missingClub: 'The selected club could not be identified. Select the club again and retry.',
  notAllowed:
    'The player could not be saved because your account cannot manage players in this club. Check the selected club and your admin role.',
  unreachable: 'The service could not be reached to save the player. Check the connection and retry.',
  rosterLocked:
    'The season is under way and the roster is locked. You can create the player profile, but they will stay outside the league and without a division until next season.',
};

const esES: typeof ptPT = {
  open: 'Añadir jugador',
  saving: 'Guardando...',
  eyebrow: 'Nuevo jugador',
  body: 'Añadir a un jugador, con o sin cuenta.',
  mainData: 'Datos principales',
  initialDivision: 'División inicial',
  optionalDivision: 'Opcional para suplente/inactivo',
  playerType: 'Tipo de jugador',
  noAccount: 'Sin cuenta',
  inviteLater: 'Para invitar',
  readyForInvite: 'Listo para invitación',
  hintTitle: 'Cómo se creará',
  noAccountDescription: 'Jugador que todavía no usa la app. Solo necesita nombre y apodo.',
  inviteLaterDescription: 'Jugador que usará la app. El email permite generar una invitación o código de acceso.',
  accessLocal: 'El estado cambia automáticamente al añadir un email y crear una invitación.',
  accessInvite: 'Todavía no es una invitación pendiente. Después de guardar, puedes generar y compartir la invitación.',
  hintInvite:
    'El jugador quedará listo para recibir una invitación o código. La cuenta solo queda vinculada cuando el jugador acepta.',
  hintSubstitute:
    'Este jugador se creará sin cuenta y quedará en la lista de suplentes, sin aparecer en divisiones activas.',
  hintInactive: 'Este jugador se creará sin cuenta, pero quedará fuera de la liga activa.',
  hintActive: 'Este jugador se creará sin cuenta. Puede jugar en la liga sin tener la app instalada.',
  divisionRequired: 'Como la participación está definida como “En la liga”, es necesario escoger una división inicial.',
  divisionOptional: 'Para suplentes o jugadores fuera de la liga, la división inicial es opcional.',
  chooseDivisionFirst: 'Para colocar a un jugador “En la liga”, escoge primero una división inicial.',
  missingEmail: 'El jugador debe tener email definido antes de generar la invitación.',
  missingSeason:
    'Esta liga todavía no tiene una temporada activa. Puedes crear al jugador como “Fuera de la liga”; para asignarlo a una división o como suplente, prepara primero la temporada.',
  addToOverCapacity: (division) =>
    `${division} ya está por encima del límite. ¿Seguro que quieres añadir a este jugador a esa división?`,
  addToFull: (division) =>
    `${division} ya está completa. Añadir a este jugador pondrá la división por encima del límite. ¿Quieres continuar?`,
  addAnyway: 'Añadir igualmente',
  isThere: (name) => `${name} ya está en el club`,
  anotherPersonQuestion: '¿Quieres añadir a otra persona con el mismo nombre?',
  anotherPerson: 'Es otra persona',
  duplicate: 'Ya existe un jugador con el mismo nombre y nickname.',
  failed: 'Error al añadir jugador.',
  added: (name, division) => `${name} añadido a ${division}.`,
  addedToClub: (name) => `${name} añadido al club. Está fuera de las ligas y listo para invitar.`,
  missingClub: 'No se pudo identificar el club seleccionado. Vuelve a elegir el club e inténtalo de nuevo.',
  notAllowed:
    'No se pudo guardar el jugador porque tu cuenta no tiene permiso para gestionar jugadores en este club. Confirma el club seleccionado y tu rol de administración.',
  unreachable:
    'No se pudo contactar con el servicio para guardar al jugador. Comprueba la conexión e inténtalo de nuevo.',
  rosterLocked:
    'La temporada está en curso y la plantilla está bloqueada. Puedes crear la ficha del jugador, pero quedará fuera de la liga y sin división hasta la próxima temporada.',
};

export const creationTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
