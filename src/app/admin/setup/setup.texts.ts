import { leagueUnfinished } from '../../core/data/leagues/unfinished-league';
import type { RefusalTexts } from '../shared/refusal-text';

type Refusals = Omit<RefusalTexts, 'other'>;

export const setupRefusals: Refusals = {
  files:
    'O serviço de ficheiros recusou esta alteração. Confirma que tens permissões de administração neste clube ou liga e tenta novamente.',
  records:
    'A base de dados recusou esta alteração. Confirma que tens permissões de administração neste clube ou liga e tenta novamente.',
  connection: 'Não foi possível contactar o serviço. Verifica a ligação e tenta novamente.',
};

export const deletionRefusals: Refusals = {
  files:
    'A liga não foi apagada porque o serviço de ficheiros recusou a limpeza dos recursos associados. Confirma as permissões de administração do clube e tenta novamente.',
  records:
    'A liga não foi apagada porque a base de dados recusou a eliminação de um dos registos associados. Confirma que és responsável ou administrador deste clube e tenta novamente.',
  connection:
    'A liga não foi apagada porque a ligação ao serviço foi interrompida. Verifica a ligação e tenta novamente.',
};

export const leagueRefusals = {
  nameTaken: (name: string) => `Já existe uma liga com o nome ${name}. Escolhe outro nome.`,
  unfinished: leagueUnfinished,
  disabled: (name: string) => `O clube desativou ${name}. Reativa o jogador ou tira-o da lista.`,
  takenOver: (name: string) => `Outra pessoa continuou a preparação da liga ${name}. Vê em Ligas do clube como ficou.`,
};

/** What the "i" beside a field of the wizard explains. */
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
    body: 'Dias da semana preferenciais para marcar jogos. Usa números de 0 a 6: 0 domingo, 1 segunda, 2 terça, 3 quarta, 4 quinta, 5 sexta, 6 sábado.',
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
