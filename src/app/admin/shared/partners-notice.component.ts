import { Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { repeatedPartners, type PairingSettings } from './repeated-partners.texts';

/** Warns if players keep the same partners with these rules. */
@Component({
  selector: 'app-partners-notice',
  template: `
    @if (sentence(); as sentence) {
      <p class="notice warn small" role="status">{{ sentence }}</p>
    }
  `,
  styles: `
    :host:not(:has(p)) {
      display: none;
    }
  `,
})
export class PartnersNoticeComponent {
  readonly settings = input.required<PairingSettings>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly sentence = computed(() => repeatedPartners(this.settings(), this.language()));
}
