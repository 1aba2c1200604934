import type { AppLanguage } from './app-language';
import { foldText } from '../names/text-keys';

/** The days of the week, from Sunday to Saturday. */
export const weekdayNames: Record<AppLanguage, readonly string[]> = {
  'pt-PT': ['domingo', 'segunda-feira', 'terça-feira', 'quarta-feira', 'quinta-feira', 'sexta-feira', 'sábado'],
  'en-GB': ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'],
  'es-ES': ['domingo', 'lunes', 'martes', 'miércoles', 'jueves', 'viernes', 'sábado'],
};

/** Normalizes the name of a weekday, because users leave out accents and the hyphen of "segunda-feira". */
const keyOf = (name: string): string => foldText(name).replace('-', ' ');

const weekdayOfName = new Map(
  Object.values(weekdayNames).flatMap((names) => names.map((name, weekday) => [keyOf(name), weekday] as const)),
);

/** Translates the weekday at the start of a label: "Terça-feira · 19:00" becomes "Tuesday · 19:00". */
export function translateWeekdayLabel(label: string, language: AppLanguage): string {
  const text = label.trim();
  const separator = text.search(/\s+[·|—-]\s+/);
  const head = separator < 0 ? text : text.slice(0, separator);
  const weekday = weekdayOfName.get(keyOf(head));
  return weekday === undefined ? text : `${weekdayNames[language][weekday]}${text.slice(head.length)}`;
}
