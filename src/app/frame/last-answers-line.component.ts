import { ChangeDetectionStrategy, Component, computed, effect, inject, signal } from '@angular/core';

import { showsLastAnswers } from '../core/data/until-answered';
import { AppLanguageService } from '../core/language/app-language.service';

/** After this time without an answer, the app counts as offline, as in the Firestore SDK. The line moves the page. */
const quietFor = 10_000;

/** Says that the pages show data from the device, because it is offline or the server can't be reached. */
@Component({
  selector: 'app-last-answers-line',
  host: { role: 'status', '(window:online)': 'isOffline.set(false)', '(window:offline)': 'isOffline.set(true)' },
  template: `
    @if (isShown()) {
      <p>{{ text() }}</p>
    }
  `,
  styles: `
    p {
      margin: 0;
      padding: calc(env(safe-area-inset-top) + var(--space-2)) var(--page-side) var(--space-2);
      color: var(--ink-soft);
      font-size: var(--text-small);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LastAnswersLineComponent {
  private readonly languages = inject(AppLanguageService);

  protected readonly isOffline = signal(!navigator.onLine);
  private readonly isOutdated = computed(() => this.isOffline() || showsLastAnswers());
  protected readonly isShown = signal(false);
  protected readonly text = computed(() =>
    this.languages.translate(
      'Sem ligação. Estás a ver os últimos dados guardados.',
      'No connection. These are the last saved data.',
      'Sin conexión. Estás viendo los últimos datos guardados.',
    ),
  );

  constructor() {
    // If the app starts offline, the line is there from the start and moves nothing.
    let patience = navigator.onLine ? quietFor : 0;
    effect((onCleanup) => {
      this.isShown.set(false);
      if (!this.isOutdated()) return;
      const timer = setTimeout(() => this.isShown.set(true), patience);
      patience = quietFor;
      onCleanup(() => clearTimeout(timer));
    });
  }
}
