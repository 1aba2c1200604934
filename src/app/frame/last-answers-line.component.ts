import { Component, computed, effect, inject, signal } from '@angular/core';

import { showsLastAnswers } from '../core/data/until-answered';
import { AppLanguageService } from '../core/language/app-language.service';

/** After this time without an answer, the app counts as offline, as in the Firestore SDK. */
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
    /* Covers the lower edge of the top bar, where no page has text. In the page, it would move buttons before a tap. */
    :host {
      position: absolute;
      top: calc(var(--ion-safe-area-top, 0px) + 60px);
      right: 0;
      left: 0;
      z-index: 11;
      display: grid;
      justify-items: center;
      pointer-events: none;
    }

    p {
      margin: 0;
      padding: 1px var(--space-3);
      border-radius: var(--corner-round);
      background: var(--ink);
      color: var(--surface);
      font-size: 12px;
      line-height: 16px;
      text-align: center;
    }

    /* Without a top bar, the space above the title is free. */
    @media (width > 760px) {
      :host(.on-dashboard) {
        top: 4px;
      }
    }
  `,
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
    // If the app starts offline, the line is there from the start.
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
