import {
  translateCourtLabel,
  translateDivisionLabel,
  translateNumberedParts,
  translateRoundAndDivisionLabels,
  translateRoundLabel,
} from './competition-label.rules';
import { translateWeekdayLabel } from './weekday-label.rules';

describe('labels stored in another language', () => {
  it.each([
    [translateWeekdayLabel, 'Terça-feira · 19:00', 'en-GB', 'Tuesday · 19:00'],
    [translateWeekdayLabel, 'SABADO - manhã', 'pt-PT', 'sábado - manhã'],
    [translateWeekdayLabel, ' quarta feira | Campo 2 ', 'es-ES', 'miércoles | Campo 2'],
    [translateWeekdayLabel, 'segunda-feira', 'en-GB', 'Monday'],
    [translateWeekdayLabel, 'Treino de sexta', 'en-GB', 'Treino de sexta'],
    [translateRoundLabel, ' Round 12 ', 'pt-PT', 'Jornada 12'],
    [translateRoundLabel, 'Jornada 3 · Divisão 2', 'en-GB', 'Jornada 3 · Divisão 2'],
    [translateDivisionLabel, 'Divisao 1ª', 'en-GB', 'Division 1ª'],
    [translateDivisionLabel, 'DIVISÃO 2b', 'es-ES', 'División 2b'],
    [translateDivisionLabel, 'Divisão A', 'en-GB', 'Divisão A'],
    [translateCourtLabel, 'Campo 2', 'es-ES', 'Pista 2'],
    [translateCourtLabel, ' Campo Central ', 'en-GB', 'Campo Central'],
    [translateRoundAndDivisionLabels, 'Jornada 3 · Divisão 2', 'en-GB', 'Round 3 · Division 2'],
    [translateRoundAndDivisionLabels, 'Subdivisão 2, divisão 1ª', 'en-GB', 'Subdivisão 2, Division 1ª'],
    [translateNumberedParts, 'Ana Reis (Liga Azul · Divisão 1)', 'en-GB', 'Ana Reis (Liga Azul · Division 1)'],
    [translateNumberedParts, 'Treino no Campo 2', 'en-GB', 'Treino no Campo 2'],
  ] as const)('%o of "%s" in %s is "%s"', (translate, label, language, expected) => {
    expect(translate(label, language)).toBe(expected);
  });
});
