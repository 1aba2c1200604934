import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { frameTexts } from './frame.texts';

/** Keeps the place of a section whose code is on its way, or says that it did not come. */
@Component({
  selector: 'app-section-loading',
  template: `
    <section class="card state" [attr.role]="failed() ? 'alert' : 'status'">
      @if (failed()) {
        <h2 class="card-title">{{ texts().loadFailedTitle }}</h2>
        <p>{{ texts().loadFailedBody }}</p>
        <button type="button" class="button" (click)="reload()">{{ texts().tryAgain }}</button>
      } @else {
        <h2 class="card-title">{{ title() }}</h2>
        <p>A preparar a secção…</p>
      }
    </section>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SectionLoadingComponent {
  readonly title = input('');
  readonly failed = input(false);

  private readonly languages = inject(AppLanguageService);
  protected readonly texts = computed(() => this.languages.resolve(frameTexts));

  /** A browser asks for a script once; only a new start asks again. */
  protected reload(): void {
    location.reload();
  }
}
