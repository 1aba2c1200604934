import { Component, computed, inject, input, output, signal } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { MenuComponent, type MenuItem } from '../../shared/layers/menu.component';
import { listReadingTexts } from './list-reading.texts';
import { readPasted } from './pasted-lines.rules';
import { leftOutPlayers, unclearNames } from './unclear-names.rules';

/**
 * Asks whether "Khan, Asif" is one player, and names what is left out of a pasted list. A tap counts it as a player. Both
 * change the text of the list.
 */
@Component({
  selector: 'app-list-reading',
  imports: [MenuComponent, PhrasePipe],
  template: `
    @if (unclear(); as names) {
      <div class="notice warn" role="status">
        <p>{{ texts().question(names.names.join(', '), names.count) }}</p>
        <button type="button" class="button quiet small" (click)="answered.emit(names.asPlayers)">
          {{ texts().twoPlayers }}
        </button>
        <button type="button" class="button quiet small" (click)="answered.emit(names.asOne)">
          {{ names.names[1] }} {{ names.names[0] }}
        </button>
        <button type="button" class="button quiet small" (click)="answered.emit(names.asFirst)">
          {{ texts().only(names.names[0]!) }}
        </button>
      </div>
    }
    @if (ignored()) {
      <div class="notice small" role="status">
        <p>{{ texts().ignored(ignored()) }}</p>
        @if (waysToCount().length > 0) {
          <button #button type="button" class="button quiet small" aria-haspopup="menu" (click)="isCounting.set(true)">
            {{ texts().count }}
          </button>
          @if (isCounting()) {
            <app-menu
              [items]="waysToCount()"
              [label]="texts().count"
              [closeLabel]="'Fechar' | phrase"
              [button]="button"
              (chosen)="isCounting.set(false); $event.run()"
              (closed)="isCounting.set(false)"
            />
          }
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
      overflow-wrap: anywhere;
    }

    div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2);
    }

    div > p {
      flex-basis: 100%;
    }
  `,
})
export class ListReadingComponent {
  readonly text = input.required<string>();
  /** Whether a line can have several players. */
  readonly hasSeveral = input(false);
  /** The text of the list, with clear names. */
  readonly answered = output<string>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => listReadingTexts[this.language()]);
  protected readonly unclear = computed(() => unclearNames(this.text(), this.hasSeveral()));
  protected readonly ignored = computed(() => readPasted(this.text(), this.hasSeveral()).ignored.join(' · '));
  protected readonly isCounting = signal(false);
  protected readonly waysToCount = computed((): readonly MenuItem[] =>
    leftOutPlayers(this.text(), this.hasSeveral()).map((player) => ({
      id: player.id,
      label: player.title,
      run: () => this.answered.emit(player.list),
    })),
  );
}
