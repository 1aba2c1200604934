import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject, signal } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';

const quietFor = 3000;

/** Below the places of what is still being read: says after a while why nothing has come yet. */
@Component({
  selector: 'app-slow-line',
  host: { role: 'status' },
  template: `
    @if (isLong()) {
      <span class="spinner" aria-hidden="true"></span>
      <span>{{ text() }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--space-3);
      min-height: 44px;
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-strong);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SlowLineComponent {
  private readonly languages = inject(AppLanguageService);

  protected readonly isLong = signal(false);
  protected readonly text = computed(() =>
    this.languages.translate(
      'A ligação está lenta. Espera um pouco.',
      'The connection is slow. Bear with us.',
      'La conexión va lenta. Espera un poco.',
    ),
  );

  constructor() {
    const timer = setTimeout(() => this.isLong.set(true), quietFor);
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }
}
