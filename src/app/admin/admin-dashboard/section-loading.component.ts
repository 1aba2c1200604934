import { Component, computed, effect, inject, input, linkedSignal, untracked } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { NewReleaseService } from '../../shared/new-release/new-release.service';
import { SlowLineComponent } from '../../shared/slow-line.component';
import { frameTexts } from './frame.texts';
import type { ShownSection } from './navigation.rules';
import { loadCode } from './section-code';

/** Loads the code of a section, and takes its place until then. Offers a retry if that fails. */
@Component({
  selector: 'app-section-loading',
  imports: [SlowLineComponent],
  template: `
    @if (hasFailed()) {
      <section class="card state" role="alert">
        <h2 class="card-title">{{ texts().loadFailedTitle }}</h2>
        <p>{{ texts().loadFailedBody }}</p>
        <button type="button" class="button" (click)="load(section()!, true)">{{ texts().tryAgain }}</button>
      </section>
    } @else {
      <section class="card">
        <div role="status">
          <h2 class="card-title">{{ title() }}</h2>
          <p class="soft">A preparar a secção…</p>
        </div>
        @for (place of [1, 2, 3, 4, 5]; track place) {
          <span class="skeleton"></span>
        }
        <app-slow-line />
      </section>
    }
  `,
  styles: `
    .skeleton {
      height: 72px;
    }
  `,
})
export class SectionLoadingComponent {
  readonly title = input('');
  /** Undefined while the section may not open yet. */
  readonly section = input<ShownSection>();

  private readonly languages = inject(AppLanguageService);
  private readonly release = inject(NewReleaseService);
  protected readonly texts = computed(() => this.languages.resolve(frameTexts));
  protected readonly hasFailed = linkedSignal({ source: this.section, computation: () => false });

  constructor() {
    effect(() => {
      const section = this.section();
      if (section) untracked(() => void this.load(section));
    });
  }

  protected async load(section: ShownSection, isRetry = false): Promise<void> {
    try {
      await loadCode(section);
    } catch {
      if (this.section() !== section) return;
      this.hasFailed.set(true);
      if (!(await this.release.comeBackAt()) && isRetry) await this.release.restart();
    }
  }
}
