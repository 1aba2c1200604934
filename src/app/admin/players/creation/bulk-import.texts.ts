import type { InLanguages } from '../../../core/language/app-language';
import { inNumber } from '../../../core/language/plural.rules';

const ptPT = {
  title: 'Importar jogadores',
  body: 'Cola uma lista de jogadores, um por linha. A linha de cabeçalho é ignorada. Quem já está no clube não é importado outra vez.',
  input: 'Lista de jogadores',
  example: [
    'Nome; Nickname; Email; Estado; Divisão',
    'Jogador Teste 1; Teste1; jogador1@exemplo.test; suplente;',
    'Jogador Teste 2; Teste2; jogador2@exemplo.test; na liga; Divisão 1',
    'Jogador Teste 3;;; fora da liga;',
  ].join('\n'),
  fixFirst:
    'Corrige as linhas com erro antes de importar. Erros vermelhos também podem indicar conflitos com jogadores que já existem no roster.',
  readyWithWarnings:
    'A importação pode avançar, mas existem avisos. Confirma duplicados prováveis e capacidade das divisões antes de importar.',
  ready: 'A importação está pronta.',
  unanswered: 'Esta lista já foi enviada, mas a resposta não chegou. Importa-a outra vez: ninguém entra duas vezes.',
  tooMany: (most: number): string => `Importa até ${most} jogadores de cada vez. Cola a lista em partes.`,
  allKnown:
    'Todos os jogadores desta lista já estão no clube. Para os pôr numa divisão, toca em “Mover” ao lado de cada um, no separador Roster.',
  empty: 'Cola jogadores na caixa acima para gerar a pré-visualização.',
  preview: 'Pré-visualização',
  noNickname: 'sem nickname',
  importing: 'A importar...',
  question: 'Importar com avisos?',
  newcomers: (names: string): string => `Jogadores novos: ${names}.`,
  stillOutside: (names: string): string =>
    `Ainda fora desta liga: ${names}. Para os juntar, toca em “Mover” ao lado de cada um, no separador Roster.`,
  warnings: (count: number): string =>
    inNumber(
      `Há ${count} aviso(s), incluindo possíveis duplicados ou impacto na capacidade das divisões. Queres importar na mesma?`,
    ),
  importAnyway: 'Importar na mesma',
  imported: (count: number): string => (count === 1 ? '1 jogador importado.' : `${count} jogadores importados.`),
  missingName: 'Nome obrigatório.',
  longName: 'Demasiado comprido para um nome. Encurta a linha, ou apaga-a.',
  seasonRuns: 'A época está a decorrer: tem de ficar Fora da liga e sem divisão.',
  missingDivision: 'Jogadores “Na liga” precisam de uma divisão válida.',
  unknownDivision: (division: string): string => `Divisão não encontrada: ${division}.`,
  knownEmail: 'Email já existe e será ignorado na importação.',
  knownPlayer: 'Já está no clube e será ignorado na importação.',
  getsEmail: 'Já está no clube. Este email será acrescentado.',
  severalPeople: 'Pode já estar no clube, ou noutra linha. Diz quem é, ou apaga a linha.',
  mayBeKnown: 'Talvez já esteja no clube. Confirma quem é.',
  oddName: 'Confirma o nome. Se a linha disser mais alguma coisa, corrige-a.',
  unused: (cells: string): string => `Não conta: ${cells}.`,
  unknownStatus: (status: string): string => `Estado “${status}” desconhecido: conta como “na liga”.`,
  addressed: (count: number): string => inNumber(`${count} jogador(es) com email novo.`),
  repeatedEmail: (other: number): string =>
    `Email repetido na linha ${other}. Só a primeira pessoa é convidada; a outra joga sem conta até ter um email próprio.`,
  repeatedIdentity: (other: number): string => `Mesmo nome e nickname repetidos na linha ${other}.`,
  repeatedName: (other: number): string =>
    `Mesmo nome encontrado na linha ${other}. Como o nickname é diferente, podes continuar.`,
  repeatedNickname: (other: number): string =>
    `Mesmo nickname encontrado na linha ${other}. Como o nome é diferente, podes continuar.`,
  divisionFull: (division: string): string =>
    `${division} já está cheia ou acima do limite. Importar este jogador vai manter a divisão acima da capacidade.`,
  divisionWillExceed: (division: string, count: number, maximum: number): string =>
    `${division} vai ficar com ${count}/${maximum} jogadores depois desta importação.`,
  rosterLocked:
    'A época está a decorrer. Nesta importação, os jogadores novos têm de ficar Fora da liga e sem divisão.',
  leaveOutside: 'Deixar todos fora da liga até à próxima época',
  withoutDivision: (count: number, group: string): string =>
    inNumber(`${group && `${group}: `}${count} jogador(es) sem divisão.`),
  choosePlace: 'Escolher onde ficam',
};
export type BulkImportTexts = typeof ptPT;

const enGB: typeof ptPT = {
  title: 'Import players',
  body: 'Paste a list of players, one per line. The header row is ignored. Players who are already in the club are not imported again.',
  input: 'Player list',
  example: [
    'Name; Nickname; Email; Status; Division',
    'Test Player 1; Test1; player1@example.test; substitute;',
    'Test Player 2; Test2; player2@example.test; in the league; Division 1',
    'Test Player 3;;; outside;',
  ].join('\n'),
  fixFirst:
    'Fix the lines with errors before importing. Red errors can also mean conflicts with players already in the roster.',
  readyWithWarnings:
    'Import can continue, but there are warnings. Check likely duplicates and division capacity before importing.',
  ready: 'Import is ready.',
  unanswered: 'This list was sent, but no answer came. Import it again: no player is added twice.',
  tooMany: (most) => `Import up to ${most} players at a time. Paste the list in parts.`,
  allKnown:
    'All players in this list are already in the club. To place them in a division, tap “Move” beside each one, in the Roster tab.',
  empty: 'Paste players in the box above to generate the preview.',
  preview: 'Preview',
  noNickname: 'no nickname',
  importing: 'Importing...',
  question: 'Import with warnings?',
  newcomers: (names) => `New players: ${names}.`,
  stillOutside: (names) =>
    `Still outside this league: ${names}. To add them, tap “Move” beside each one, in the Roster tab.`,
  warnings: (count) =>
    inNumber(`${count} warning(s), including possible duplicates or division capacity impact. Import anyway?`),
  importAnyway: 'Import anyway',
  imported: (count) => (count === 1 ? '1 player imported.' : `${count} players imported.`),
  missingName: 'Name is required.',
  longName: 'Too long for a name. Shorten the line, or delete it.',
  seasonRuns: 'The season is under way: this player must stay outside the league and without a division.',
  missingDivision: 'Players “In league” need a valid division.',
  unknownDivision: (division) => `Division not found: ${division}.`,
  knownEmail: 'Email already exists, and will be ignored in the import.',
  knownPlayer: 'Already in the club, and will not be imported.',
  getsEmail: 'Already in the club. This email will be added.',
  severalPeople: 'May already be in the club, or on another line. Choose who it is, or delete the line.',
  mayBeKnown: 'May already be in the club. Check who it is.',
  oddName: 'Check the name. If the line says anything else, correct it.',
  unused: (cells) => `Left out: ${cells}.`,
  unknownStatus: (status) => `Unknown status “${status}”: counts as “in the league”.`,
  addressed: (count) => inNumber(`${count} player(s) with a new email.`),
  repeatedEmail: (other) =>
    `Email repeated on line ${other}. It invites the first person only; the other plays without an account until they have their own.`,
  repeatedIdentity: (other) => `Same name and nickname repeated on line ${other}.`,
  repeatedName: (other) => `Same name found on line ${other}. Since the nickname is different, you can continue.`,
  repeatedNickname: (other) => `Same nickname found on line ${other}. Since the name is different, you can continue.`,
  divisionFull: (division) =>
    `${division} is already full or over capacity. Importing this player will keep the division over capacity.`,
  divisionWillExceed: (division, count, maximum) =>
    `${division} will have ${count}/${maximum} players after this import.`,
  rosterLocked:
    'The season is under way. In this import, new players must stay outside the league and without a division.',
  leaveOutside: 'Leave them all outside until next season',
  withoutDivision: (count, group) => inNumber(`${group && `${group}: `}${count} player(s) without a division.`),
  choosePlace: 'Choose their place',
};

const esES: typeof ptPT = {
  title: 'Importar jugadores',
  body: 'Pega una lista de jugadores, uno por línea. La línea de cabecera se ignora. Quien ya está en el club no se importa otra vez.',
  input: 'Lista de jugadores',
  example: [
    'Nombre; Apodo; Email; Estado; División',
    'Jugador Prueba 1; Prueba1; jugador1@ejemplo.test; suplente;',
    'Jugador Prueba 2; Prueba2; jugador2@ejemplo.test; en la liga; División 1',
    'Jugador Prueba 3;;; fuera de la liga;',
  ].join('\n'),
  fixFirst:
    'Corrige las líneas con error antes de importar. Los errores rojos también pueden indicar conflictos con jugadores ya existentes en el roster.',
  readyWithWarnings:
    'La importación puede avanzar, pero hay avisos. Confirma duplicados probables y capacidad de las divisiones antes de importar.',
  ready: 'La importación está lista.',
  unanswered: 'Esta lista ya se envió, pero no llegó la respuesta. Impórtala otra vez: nadie entra dos veces.',
  tooMany: (most) => `Importa hasta ${most} jugadores cada vez. Pega la lista por partes.`,
  allKnown:
    'Todos los jugadores de esta lista ya están en el club. Para ponerlos en una división, toca “Mover” junto a cada uno, en la pestaña Roster.',
  empty: 'Pega jugadores en la caja superior para generar la vista previa.',
  preview: 'Vista previa',
  noNickname: 'sin nickname',
  importing: 'Importando...',
  question: '¿Importar con avisos?',
  newcomers: (names) => `Jugadores nuevos: ${names}.`,
  stillOutside: (names) =>
    `Todavía fuera de esta liga: ${names}. Para añadirlos, toca “Mover” junto a cada uno, en la pestaña Roster.`,
  warnings: (count) =>
    inNumber(
      `Hay ${count} aviso(s), incluyendo posibles duplicados o impacto en la capacidad de las divisiones. ¿Quieres importar igualmente?`,
    ),
  importAnyway: 'Importar igualmente',
  imported: (count) => (count === 1 ? '1 jugador importado.' : `${count} jugadores importados.`),
  missingName: 'Nombre obligatorio.',
  longName: 'Demasiado largo para un nombre. Acorta la línea, o bórrala.',
  seasonRuns: 'La temporada está en curso: debe quedar fuera de la liga y sin división.',
  missingDivision: 'Jugadores “En la liga” necesitan una división válida.',
  unknownDivision: (division) => `División no encontrada: ${division}.`,
  knownEmail: 'El email ya existe y se ignorará en la importación.',
  knownPlayer: 'Ya está en el club y no se importará.',
  getsEmail: 'Ya está en el club. Se añadirá este email.',
  severalPeople: 'Puede que ya esté en el club, o en otra línea. Di quién es, o borra la línea.',
  mayBeKnown: 'Quizá ya esté en el club. Confirma quién es.',
  oddName: 'Comprueba el nombre. Si la línea dice algo más, corrígela.',
  unused: (cells) => `No cuenta: ${cells}.`,
  unknownStatus: (status) => `Estado “${status}” desconocido: cuenta como “en la liga”.`,
  addressed: (count) => inNumber(`${count} jugador(es) con email nuevo.`),
  repeatedEmail: (other) =>
    `Email repetido en la línea ${other}. Solo se invita a la primera persona; la otra juega sin cuenta hasta tener un email propio.`,
  repeatedIdentity: (other) => `Mismo nombre y nickname repetidos en la línea ${other}.`,
  repeatedName: (other) =>
    `Mismo nombre encontrado en la línea ${other}. Como el nickname es diferente, puedes continuar.`,
  repeatedNickname: (other) =>
    `Mismo nickname encontrado en la línea ${other}. Como el nombre es diferente, puedes continuar.`,
  divisionFull: (division) =>
    `${division} ya está completa o por encima del límite. Importar a este jugador mantendrá la división por encima de la capacidad.`,
  divisionWillExceed: (division, count, maximum) =>
    `${division} quedará con ${count}/${maximum} jugadores después de esta importación.`,
  rosterLocked:
    'La temporada está en curso. En esta importación, los jugadores nuevos deben quedar fuera de la liga y sin división.',
  leaveOutside: 'Dejar fuera hasta la próxima temporada',
  withoutDivision: (count, group) => inNumber(`${group && `${group}: `}${count} jugador(es) sin división.`),
  choosePlace: 'Elegir su lugar',
};

export const bulkImportTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
