import { NavigationEnd, type Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';

import { lastAnswers } from '../data/last-answers';

/** Once the first page stands, also one that opens with what the device remembers: until then a slow phone is busy. */
export async function whenOpen(router: Router): Promise<void> {
  if (!router.navigated) await firstValueFrom(router.events.pipe(filter((event) => event instanceof NavigationEnd)));
  await lastAnswers.whenPainted();
}
