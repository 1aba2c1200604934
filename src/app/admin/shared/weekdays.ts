/** The weekdays, Monday first. `day` is the number that the database stores. */
export const weekdays = [
  { day: 1, name: 'Seg' },
  { day: 2, name: 'Ter' },
  { day: 3, name: 'Qua' },
  { day: 4, name: 'Qui' },
  { day: 5, name: 'Sex' },
  { day: 6, name: 'Sáb' },
  { day: 0, name: 'Dom' },
] as const;

export const toggledDay = (days: readonly number[], day: number): readonly number[] =>
  days.includes(day) ? days.filter((other) => other !== day) : [...days, day].sort((a, b) => a - b);
