import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../language/app-language.service';
import { BrandWordmarkComponent } from '../../shared/brand-wordmark.component';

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
    </div>
  `,
  styles: `
    .startup-splash {
      --app-brand-font-size: clamp(3rem, 14vw, 4.6rem);
      position: fixed;
      z-index: 100000;
      inset: 0;
      display: grid;
      place-items: center;
      background: var(--surface);
      transition: opacity 0.3s;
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StartupSplashComponent {
  readonly leaving = input(false);

  private readonly language = inject(AppLanguageService);
  protected readonly loadingLabel = computed(() =>
    this.language.resolve({
      'pt-PT': 'Tovalo a carregar',
      'en-GB': 'Tovalo is loading',
      'es-ES': 'Tovalo se está cargando',
    }),
  );
}
