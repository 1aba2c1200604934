import type { InLanguages } from '../../../core/language/app-language';
import { inNumber } from '../../../core/language/plural.rules';

const ptPT = {
  noClub: 'Não foi possível identificar o clube associado a esta conta. Volta a entrar e tenta novamente.',
  namesMissing: 'Indica o nome do clube e o nome da liga.',
  structureOpen: 'Confirma a estrutura da liga antes de continuar.',
  courtsMissing: 'Adiciona pelo menos um campo disponível.',
  playersMissing: 'Importa pelo menos um jogador válido.',
  tooManyBody:
    'Para escolheres outra pessoa, cancela e escreve “suplente” no estado dela ou, numa lista sem essa coluna, “(suplente)” a seguir ao nome completo.',
  unplaced: (count: number): string => inNumber(`${count} jogador(es) sem divisão fica(m) fora da liga.`),
  divisionNames: 'Na lista, escreve as divisões como “Divisão 1”, “Divisão 2”…',
  evenOut: 'Igualar divisões',
  placeInOrder: 'Pôr em divisões pela ordem da lista',
  oddNames: 'Cada linha é só o nome de uma pessoa?',
  goOn: 'Sim, continuar',
  correct: 'Não, corrigir',
  cancel: 'Cancelar',
  playersOpen: 'Revê a importação de jogadores antes de concluir.',
  detailsOpen: 'Confirma os dados da liga e a estrutura antes de concluir.',
  created: 'Liga preparada. Agora organiza as divisões e valida a distribuição dos jogadores.',
  notCreated: 'Erro ao concluir o assistente inicial.',
};

const enGB: typeof ptPT = {
  noClub: 'The club of this account could not be found. Sign in again and try once more.',
  namesMissing: 'Enter the name of the club and the name of the league.',
  structureOpen: 'Check the structure of the league before you go on.',
  courtsMissing: 'Add at least one available court.',
  playersMissing: 'Import at least one valid player.',
  tooManyBody:
    'To choose another player, cancel and write “substitute” as their status or, in a list without this column, “(substitute)” after their full name.',
  unplaced: (count) => inNumber(`${count} player(s) without a division will stay outside the league.`),
  divisionNames: 'In the list, write divisions as “Division 1”, “Division 2”…',
  evenOut: 'Even out divisions',
  placeInOrder: 'Put into divisions in list order',
  oddNames: 'Is each line just the name of one person?',
  goOn: 'Yes, continue',
  correct: 'No, correct them',
  cancel: 'Cancel',
  playersOpen: 'Check the imported players before you finish.',
  detailsOpen: 'Check the league and its structure before you finish.',
  created: 'League ready. Now organise the divisions and check how the players are distributed.',
  notCreated: 'The setup could not be finished.',
};

const esES: typeof ptPT = {
  noClub: 'No se pudo identificar el club asociado a esta cuenta. Vuelve a entrar e inténtalo de nuevo.',
  namesMissing: 'Indica el nombre del club y el nombre de la liga.',
  structureOpen: 'Confirma la estructura de la liga antes de continuar.',
  courtsMissing: 'Añade al menos una pista disponible.',
  playersMissing: 'Importa al menos un jugador válido.',
  tooManyBody:
    'Para elegir a otra persona, cancela y escribe “suplente” en su estado o, en una lista sin esa columna, “(suplente)” después del nombre completo.',
  unplaced: (count) => inNumber(`${count} jugador(es) sin división queda(n) fuera de la liga.`),
  divisionNames: 'En la lista, escribe las divisiones como “División 1”, “División 2”…',
  evenOut: 'Igualar divisiones',
  placeInOrder: 'Poner en divisiones por orden de lista',
  oddNames: '¿Cada línea es solo el nombre de una persona?',
  goOn: 'Sí, continuar',
  correct: 'No, corregir',
  cancel: 'Cancelar',
  playersOpen: 'Revisa la importación de jugadores antes de terminar.',
  detailsOpen: 'Confirma los datos de la liga y la estructura antes de terminar.',
  created: 'Liga preparada. Ahora organiza las divisiones y valida la distribución de los jugadores.',
  notCreated: 'Error al completar el asistente inicial.',
};

/** What is missing in a step of the wizard, and the result of the last one. */
export const wizardTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
