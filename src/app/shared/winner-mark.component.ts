import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { trophy } from 'ionicons/icons';

import { AppLanguageService } from '../core/language/app-language.service';
import { winnersTexts } from './winners.texts';

/** Marks the winners of a match, in the same way on all screens. Place it beside their names. */
@Component({
  selector: 'app-winner-mark',
  imports: [IonIcon],
  host: { '[class]': "iconOnly() ? '' : 'pill good'" },
  template: `
    <ion-icon [icon]="trophy" aria-hidden="true" />
    <span [class.visually-hidden]="iconOnly()">{{ label() }}</span>
  `,
  styles: `
    ion-icon {
      flex: none;
      color: var(--good);
      vertical-align: -0.1em;
    }
  `,
})
export class WinnerMarkComponent {
  private readonly appLanguage = inject(AppLanguageService).language;

  /** Replaces the word, if the names are not beside the mark. */
  readonly text = input('');
  readonly iconOnly = input(false);

  protected readonly trophy = trophy;
  protected readonly label = computed(() => this.text() || winnersTexts[this.appLanguage()]);
}
