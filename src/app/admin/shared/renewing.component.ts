import { Component, computed, inject } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';

/** Says beside a caption that cached data is being refreshed, without moving the layout. */
@Component({
  selector: 'app-renewing',
  host: { role: 'status' },
  template: `<span>&nbsp;· {{ text() }}</span>`,
  styles: `
    /* Hidden for the first second: most answers arrive sooner. */
    span {
      animation: shown 1ms 1s backwards;
    }

    @keyframes shown {
      from {
        visibility: hidden;
      }
    }
  `,
})
export class RenewingComponent {
  private readonly languages = inject(AppLanguageService);
  protected readonly text = computed(() => this.languages.translate('A atualizar', 'Updating', 'Actualizando'));
}
