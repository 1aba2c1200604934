import type { TrainingLevel } from '../../../core/data/training/training-group.record';
import type { FixedText } from '../../../i18n/static-ui/phrases';

export const durations: readonly number[] = [30, 45, 60, 90, 120];

export const levels: readonly { readonly value: TrainingLevel; readonly label: FixedText }[] = [
  { value: 'all', label: 'Todos os níveis' },
  { value: 'beginner', label: 'Iniciação' },
  { value: 'intermediate', label: 'Intermédio' },
  { value: 'advanced', label: 'Avançado' },
];

export const weekdays: readonly FixedText[] = [
  'Segunda-feira',
  'Terça-feira',
  'Quarta-feira',
  'Quinta-feira',
  'Sexta-feira',
  'Sábado',
  'Domingo',
];
