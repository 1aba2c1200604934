import { validateResultScore } from './match-score.rules';

const usual = { setsPerMatch: 3, tieBreakEnabled: true, allowAllSetsAfterWinner: false };
const noTieBreak = { ...usual, tieBreakEnabled: false };
const allSets = { ...usual, allowAllSetsAfterWinner: true };
const ofSets = (setsPerMatch: number) => ({ ...usual, setsPerMatch });

const read = (score: string) =>
  score
    .split(' ')
    .filter((set) => set !== '')
    .map((set) => /^(.+?)-(.+)$/.exec(set) ?? [])
    .map(([, teamA, teamB]) => ({ teamA: Number(teamA), teamB: Number(teamB) }));

describe('scores', () => {
  it.each([
    ['6-4 6-3', usual, 'teamA', '2-0'],
    ['4-6 7-6 5-7', usual, 'teamB', '1-2'],
    ['6-4 6-3 2-6', allSets, 'teamA', '2-1'],
    ['7-5 7-5', noTieBreak, 'teamA', '2-0'],
    ['6-0', ofSets(1), 'teamA', '1-0'],
    ['6-1 6-1', ofSets(0), 'teamA', '2-0'],
    ['6-4 3-6 6-2', ofSets(2), 'teamA', '2-1'],
    ['6-4 3-6 6-2 4-6 3-6', ofSets(4), 'teamB', '2-3'],
    ['x-1 6.9-4 6-2', usual, 'teamA', '2-0'],
  ])('accepts %s', (score, rules, winner, sets) => {
    const result = validateResultScore(read(score), rules);
    expect(result.error).toBeUndefined();
    expect(`${result.winningTeam} ${result.teamASetWins}-${result.teamBSetWins}`).toBe(`${winner} ${sets}`);
  });

  it.each([
    ['', usual, 'Preenche pelo menos um set do resultado.'],
    ['6-4 6-3 6-2 6-1', usual, 'Este jogo permite no máximo 3 sets.'],
    ['6-4 6-3', ofSets(1), 'Este jogo permite no máximo 1 set.'],
    [
      '6-4 6-3 6-2',
      usual,
      'O jogo já tinha vencedor antes do set 3. Remove os sets extra ou ativa a opção de jogar todos os sets em Estrutura e Regras.',
    ],
    ['6-2 3-6', ofSets(2), 'Resultado incompleto: uma equipa tem de ganhar 2 sets.'],
    ['6--1', usual, 'Set 1: o resultado não pode ter valores negativos.'],
    ['6-4 6-6', usual, 'Set 2: um set não pode terminar empatado.'],
    ['7-6', noTieBreak, 'Set 1: 7-6 só é permitido quando o tie-break está ativo na liga.'],
    ['10-5', usual, 'Set 1: resultado inválido. Usa 6-0 a 6-4, 7-5 ou 7-6.'],
    ['7-4', usual, 'Set 1: resultado inválido. Usa 6-0 a 6-4, 7-5 ou 7-6.'],
    ['6-5', usual, 'Set 1: resultado inválido. Usa 6-0 a 6-4, 7-5 ou 7-6.'],
    ['8-6', noTieBreak, 'Set 1: resultado inválido. Usa 6-0 a 6-4 ou 7-5.'],
  ])('refuses "%s": %s', (score, rules, error) => {
    expect(validateResultScore(read(score), rules).error).toBe(error);
  });

  it('counts the sets of an unfinished match', () => {
    expect(validateResultScore(read('6-2 3-6'), usual)).toMatchObject({ teamASetWins: 1, teamBSetWins: 1 });
  });
});
