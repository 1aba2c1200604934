/** Said to whom the club has disabled. Pages show both in the reader's language, as all refusals. */
export const disabledHere = 'O clube desativou a tua conta. Fala com quem gere o clube.';

/** Said to whoever gives something to somebody whom the club has disabled. */
export const disabledThere = 'A conta desta pessoa está desativada no clube. Reativa-a primeiro.';
