import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { NewReleaseService } from '../../shared/new-release/new-release.service';
import { SlowLineComponent } from '../../shared/slow-line.component';
import { frameTexts } from './frame.texts';
import { storeSection } from './sections.topic';

/** Placeholder while the code of a section is loading. Offers a retry if that fails. */
@Component({
  selector: 'app-section-loading',
  imports: [SlowLineComponent],
  template: `
    @if (failed()) {
      <section class="card state" role="alert">
        <h2 class="card-title">{{ texts().loadFailedTitle }}</h2>
        <p>{{ texts().loadFailedBody }}</p>
        <button type="button" class="button" (click)="release.tryAgain()">{{ texts().tryAgain }}</button>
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SectionLoadingComponent {
  readonly title = input('');
  /** The section whose code failed to load. */
  readonly failed = input<string>();

  private readonly languages = inject(AppLanguageService);
  protected readonly texts = computed(() => this.languages.resolve(frameTexts));

  protected readonly release = inject(NewReleaseService);

  constructor() {
    effect(() => {
      const section = this.failed();
      if (!section) return;
      storeSection(section);
      void this.release.comeBackAt();
    });
  }
}
