import { Component, computed, input } from '@angular/core';

import type { AppLanguage } from '../core/language/app-language';
import { supportBannerTexts } from './support-banner.texts';
import type { SupportTopic } from './support.topic';

/** Reminds a platform admin that a support session is open. */
@Component({
  selector: 'app-support-banner',
  host: { role: 'region', '[attr.aria-label]': 'texts().supportMode' },
  template: `
    @if (support().supportSession(); as session) {
      <div role="status">
        <p class="name">{{ texts().supportMode }} · {{ session.clubName }}</p>
        <p class="one-line small">{{ session.reason }}</p>
        @if (support().supportError(); as error) {
          <p class="one-line small error">{{ error }}</p>
        }
      </div>
      <button type="button" class="button small" [disabled]="support().endingSupport()" (click)="end()">
        {{ support().endingSupport() ? texts().ending : texts().end }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      gap: var(--space-3);
      box-sizing: border-box;
      padding: calc(env(safe-area-inset-top) + var(--space-2)) var(--page-side) var(--space-2);
      background: var(--ink);
      color: var(--surface);
    }

    .name {
      font-weight: var(--weight-card);
    }

    .error {
      color: var(--ball);
    }

    .button {
      background: var(--surface);
      color: var(--ink);
    }
  `,
})
export class SupportBannerComponent {
  readonly support = input.required<SupportTopic>();
  readonly language = input.required<AppLanguage>();

  protected readonly texts = computed(() => supportBannerTexts[this.language()]);

  protected end(): void {
    void this.support().endSupportSession();
  }
}
