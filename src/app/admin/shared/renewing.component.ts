import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';

/** Beside the line above a title, where it moves nothing: what is shown is from before, and is being read anew. */
@Component({
  selector: 'app-renewing',
  host: { role: 'status' },
  template: `<span>&nbsp;· {{ text() }}</span>`,
  styles: `
    /* Most answers come before anybody could read it. */
    span {
      animation: shown 1ms 1s backwards;
    }

    @keyframes shown {
      from {
        visibility: hidden;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RenewingComponent {
  private readonly languages = inject(AppLanguageService);
  protected readonly text = computed(() => this.languages.translate('A atualizar', 'Updating', 'Actualizando'));
}
