import { Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { BrandWordmarkComponent } from '../shared/brand-wordmark.component';

@Component({
  selector: 'app-startup-splash',
  imports: [BrandWordmarkComponent],
  template: `
    <div
      class="startup-splash"
      [class.startup-splash--leaving]="leaving()"
      role="status"
      aria-live="polite"
      [attr.aria-label]="loadingLabel()"
    >
      <app-brand-wordmark showLoadingBalls />
      @if (waitingLong()) {
        <p>{{ waitingText() }}</p>
      }
    </div>
  `,
  styles: `
    .startup-splash {
      --app-brand-font-size: clamp(3rem, 14vw, 4.6rem);
      position: fixed;
      z-index: 100000;
      inset: 0;
      display: grid;
      place-content: center;
      justify-items: center;
      background: var(--surface);
      transition: opacity 0.3s;
    }

    p {
      position: absolute;
      inset: auto 0 max(15vh, 6rem);
      max-width: 22rem;
      margin: 0 auto;
      padding: 0 24px;
      color: var(--ink-soft);
      text-align: center;
    }

    .startup-splash--leaving {
      opacity: 0;
      pointer-events: none;
    }

    @media (prefers-reduced-motion: reduce) {
      .startup-splash {
        transition: none;
      }
    }
  `,
})
export class StartupSplashComponent {
  readonly leaving = input(false);
  readonly waitingLong = input(false);

  private readonly language = inject(AppLanguageService);
  protected readonly waitingText = computed(() =>
    this.language.resolve({
      'pt-PT': 'A ligação está lenta. Espera um pouco: a app abre assim que houver resposta.',
      'en-GB': 'The connection is slow. Bear with us: the app opens as soon as there is an answer.',
      'es-ES': 'La conexión va lenta. Espera un poco: la app se abre en cuanto haya respuesta.',
    }),
  );
  protected readonly loadingLabel = computed(() =>
    this.language.resolve({
      'pt-PT': 'Tovalo a carregar',
      'en-GB': 'Tovalo is loading',
      'es-ES': 'Tovalo se está cargando',
    }),
  );
}
