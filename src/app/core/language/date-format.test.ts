import { appLanguages } from './app-language';
import { clockText, dateFormat, dayParts, shortDateText } from './date-format';

it.each(appLanguages)('formats days and times like the browser in %s', (language) => {
  const days = dateFormat(language, dayParts);
  const clock = dateFormat(language, { hour: '2-digit', minute: '2-digit' });
  for (let day = 1; day <= 365; day += 1) {
    const time = new Date(2026, 0, day, day % 24, day % 60);
    expect([shortDateText(time, language), clockText(time)]).toEqual([days.format(time), clock.format(time)]);
  }
});
