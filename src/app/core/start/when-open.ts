import { NavigationEnd, type Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';

import { lastAnswers } from '../data/last-answers';

/** Resolves after the first page is drawn, even from cached data. A slow phone is busy until then. */
export async function whenOpen(router: Router): Promise<void> {
  if (!router.navigated) await firstValueFrom(router.events.pipe(filter((event) => event instanceof NavigationEnd)));
  await lastAnswers.whenPainted();
}
