import type { InLanguages } from '../../core/language/app-language';
import type { RefusalTexts } from '../shared/refusal-text';

type Refusals = Omit<RefusalTexts, 'other'>;

export const setupRefusals: InLanguages<Refusals> = {
  'pt-PT': {
    files:
      'O serviço de ficheiros recusou esta alteração. Confirma que tens permissões de administração neste clube ou liga e tenta novamente.',
    records:
      'A base de dados recusou esta alteração. Confirma que tens permissões de administração neste clube ou liga e tenta novamente.',
    connection: 'Não foi possível contactar o serviço. Verifica a ligação e tenta novamente.',
  },
  'en-GB': {
    files:
      'The file service refused this change. Make sure that you are an admin of this club or league and try again.',
    records: 'The database refused this change. Make sure that you are an admin of this club or league and try again.',
    connection: 'The service could not be reached. Check the connection and try again.',
  },
  'es-ES': {
    files:
      'El servicio de archivos rechazó este cambio. Confirma que tienes permisos de administración en este club o liga e inténtalo de nuevo.',
    records:
      'La base de datos rechazó este cambio. Confirma que tienes permisos de administración en este club o liga e inténtalo de nuevo.',
    connection: 'No se pudo contactar con el servicio. Comprueba la conexión e inténtalo de nuevo.',
  },
};

export const deletionRefusals: InLanguages<Refusals> = {
  'pt-PT': {
    files:
      'A liga não foi apagada porque o serviço de ficheiros recusou a limpeza dos recursos associados. Confirma as permissões de administração do clube e tenta novamente.',
    records:
      'A liga não foi apagada porque a base de dados recusou a eliminação de um dos registos associados. Confirma que és responsável ou administrador deste clube e tenta novamente.',
    connection:
      'A liga não foi apagada porque a ligação ao serviço foi interrompida. Verifica a ligação e tenta novamente.',
  },
  'en-GB': {
    files:
      'The league was not deleted because the file service refused to remove what belongs to it. Check your admin permissions in the club and try again.',
    records:
      'The league was not deleted because the database refused to delete one of its records. Make sure that you are the owner or an admin of this club and try again.',
    connection: 'The league was not deleted because the connection was lost. Check the connection and try again.',
  },
  'es-ES': {
    files:
      'La liga no se eliminó porque el servicio de archivos rechazó la limpieza de los recursos asociados. Confirma los permisos de administración del club e inténtalo de nuevo.',
    records:
      'La liga no se eliminó porque la base de datos rechazó la eliminación de uno de los registros asociados. Confirma que eres responsable o administrador de este club e inténtalo de nuevo.',
    connection:
      'La liga no se eliminó porque se interrumpió la conexión con el servicio. Comprueba la conexión e inténtalo de nuevo.',
  },
};

export const leagueHalfStored: InLanguages<(name: string) => string> = {
  'pt-PT': (name) =>
    `Uma versão anterior da app só guardou parte da liga ${name}. Os jogadores não a veem: apaga-a e cria-a de novo.`,
  'en-GB': (name) =>
    `An earlier version of the app stored only part of the league ${name}. Players cannot see it: delete it, and create it again.`,
  'es-ES': (name) =>
    `Una versión anterior de la app solo guardó una parte de la liga ${name}. Los jugadores no la ven: elimínala y créala de nuevo.`,
};

export const leagueDeleted: InLanguages<string> = {
  'pt-PT': 'Liga apagada: já ninguém a vê.',
  'en-GB': 'League deleted. Nobody can see it any more.',
  'es-ES': 'Liga eliminada: ya nadie la ve.',
};

/** For the last league that the admin sees. A league admin may not see all leagues of the club. */
export const onlyLeagueGoes: InLanguages<string> = {
  'pt-PT': 'Se for a única liga do clube, apaga também o canal geral e os jogos amigáveis.',
  'en-GB': "If it is the club's only league, this also deletes the general channel and the friendly matches.",
  'es-ES': 'Si es la única liga del club, también se eliminan el canal general y los partidos amistosos.',
};

/** The message if the season was already closed. Names the champions, because the dialog may have shown others. */
export const seasonClosedBefore: InLanguages<(champions: string) => string> = {
  'pt-PT': (champions) => `A época já tinha sido encerrada.${champions && ` Campeões: ${champions}.`}`,
  'en-GB': (champions) => `The season had already been closed.${champions && ` Champions: ${champions}.`}`,
  'es-ES': (champions) => `La temporada ya se había cerrado.${champions && ` Campeones: ${champions}.`}`,
};

export const finalTables: InLanguages<string> = {
  'pt-PT':
    'A página da liga mostra logo a nova época, e as tabelas finais deixam de se ver. Para as guardares, abre antes essa página num computador: imprime a tabela de cada divisão, ou copia-a para uma folha de cálculo.',
  'en-GB':
    'The league page then shows the new season, and the final tables can no longer be seen. To keep them, first open that page on a computer: print the table of each division, or copy it into a spreadsheet.',
  'es-ES':
    'La página de la liga muestra enseguida la nueva temporada, y las clasificaciones finales dejan de verse. Para guardarlas, abre antes esa página en un ordenador: imprime la clasificación de cada división, o cópiala en una hoja de cálculo.',
};

export const playersReturn: InLanguages<(names: string) => string> = {
  'pt-PT': (names) => `Voltam ao plantel os jogadores que tinham saído: ${names}.`,
  'en-GB': (names) => `Players who had left return to the rosters: ${names}.`,
  'es-ES': (names) => `Vuelven a la plantilla los jugadores que habían salido: ${names}.`,
};

export const gamesCancelled: InLanguages<(count: number) => string> = {
  'pt-PT': (count) =>
    `${count === 1 ? 'O jogo amigável marcado no canal de uma divisão será cancelado' : `Os ${count} jogos amigáveis marcados nos canais das divisões serão cancelados`}, e os jogadores serão avisados.`,
  'en-GB': (count) =>
    `${count === 1 ? 'The friendly match announced in the channel of a division' : `The ${count} friendly matches announced in the channels of divisions`} will be cancelled, and the players will be notified.`,
  'es-ES': (count) =>
    `${count === 1 ? 'El partido amistoso anunciado en el canal de una división se cancelará' : `Los ${count} partidos amistosos anunciados en los canales de las divisiones se cancelarán`}, y se avisará a los jugadores.`,
};

const ptPT = {
  tooManyPlayers: (most: number): string =>
    `Uma liga pode começar com até ${most} jogadores. Tira alguns da lista e importa-os depois em Jogadores & Divisões.`,
  nameTooLong: (start: string): string =>
    `Esta linha da lista é demasiado comprida para ser um nome: “${start}…”. Apaga-a ou encurta-a.`,
  unanswered:
    'A liga já foi enviada, mas a resposta ainda não chegou. Tenta outra vez: não são criadas duas. Até lá, não podes mudar nada.',
  severalPeople: (name: string): string =>
    `Na lista há nomes que podem ser de pessoas do clube, ou que se repetem, como ${name}. Diz, no passo dos jogadores, quem é cada uma, ou apaga as linhas repetidas.`,
};

const enGB: typeof ptPT = {
  tooManyPlayers: (most) =>
    `A league can start with up to ${most} players. Take some off the list, and import them later in Players & Divisions.`,
  nameTooLong: (start) => `This line of the list is too long for a name: “${start}…”. Delete or shorten it.`,
  unanswered:
    'The league has been sent, but there is no answer yet. Try again: this does not create a second one. Until then, you cannot change anything.',
  severalPeople: (name) =>
    `Some names on the list may mean people in the club, or appear twice, such as ${name}. In the players step, choose who they are, or delete the repeated lines.`,
};

const esES: typeof ptPT = {
  tooManyPlayers: (most) =>
    `Una liga puede empezar con hasta ${most} jugadores. Quita algunos de la lista e impórtalos después en Jugadores y Divisiones.`,
  nameTooLong: (start) =>
    `Esta línea de la lista es demasiado larga para ser un nombre: “${start}…”. Elimínala o acórtala.`,
  unanswered:
    'La liga ya se ha enviado, pero todavía no hay respuesta. Inténtalo otra vez: no se crean dos. Hasta entonces no puedes cambiar nada.',
  severalPeople: (name) =>
    `En la lista hay nombres que pueden ser de personas del club, o que se repiten, como ${name}. Di, en el paso de los jugadores, quién es cada una, o borra las líneas repetidas.`,
};

export const newLeagueRefusals: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

/** The texts behind the "i" buttons of the wizard. */
export const setupHelp = {
  defaultStartTime: {
    title: 'Hora base',
    body: 'Hora inicial usada como referência para criar os primeiros slots dos jogos. Depois podes ajustar jogos específicos.',
  },
  gapBetweenRoundsDays: {
    title: 'Intervalo entre jornadas',
    body: 'Número de dias entre uma jornada e a seguinte. Exemplo: 7 cria uma jornada por semana.',
  },
  preferredDays: {
    title: 'Dias preferenciais',
    body: 'Dias da semana preferenciais para marcar jogos.',
  },
  tieBreak: {
    title: 'Tie-break',
    body: 'Quando ativo, um set empatado a 6-6 pode terminar em 7-6 com tie-break. Esta é a regra internacional mais comum.',
  },
  allowAllSets: {
    title: 'Jogar todos os sets',
    body: 'Quando ativo, a liga permite registar todos os sets configurados, mesmo que uma equipa já tenha ganho os dois primeiros.',
  },
} as const;
export type SetupInfoKey = keyof typeof setupHelp;
