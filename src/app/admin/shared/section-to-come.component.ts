import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';

import type { AppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';

const texts: Readonly<Record<AppLanguage, { readonly title: string; readonly body: string }>> = {
  'pt-PT': { title: 'Ainda não está pronta', body: 'Estamos a preparar esta secção.' },
  'en-GB': { title: 'Not ready yet', body: 'We are working on this section.' },
  'es-ES': { title: 'Todavía no está lista', body: 'Estamos preparando esta sección.' },
};

/** A section that has its place in the dashboard, and says that there is nothing else yet. */
@Component({
  selector: 'app-section-to-come',
  template: `
    <section class="card state">
      <h2 class="card-title">{{ words().title }}</h2>
      <p>{{ words().body }}</p>
    </section>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SectionToComeComponent {
  private readonly languages = inject(AppLanguageService);
  protected readonly words = computed(() => this.languages.resolve(texts));
}
