import { Component, computed, inject, input, output } from '@angular/core';

import type { ClubPersonKnown } from '../../core/data/people/known-people.rules';
import { AppLanguageService } from '../../core/language/app-language.service';
import { besideNickname } from '../../core/names/alike-names.rules';
import { somebodyNew, type PersonMeant } from '../../core/names/people-meant.rules';
import { personMeantTexts } from './person-meant.texts';

/** Shows which player card a pasted line refers to, and lets the user choose another. */
@Component({
  selector: 'app-person-meant',
  template: `
    @let words = texts();
    <select
      #choice
      class="input"
      [class.open]="meant().isOpen"
      [attr.aria-label]="words.whoIs(name())"
      (change)="chosen.emit(choice.value)"
    >
      @if (meant().isOpen) {
        <option value="?" selected disabled>{{ words.choose }}</option>
      }
      @for (person of people(); track person.id) {
        <option [value]="person.id" [selected]="person.id === meant().person?.id">{{ person.label }}</option>
      }
      <option [value]="somebodyNew" [selected]="!meant().isOpen && !meant().person">{{ words.somebodyNew }}</option>
    </select>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
      max-width: 420px;
    }

    select {
      min-height: 44px;
      padding-block: 0;
      padding-left: 0;
      border-color: transparent;
      background-color: transparent;
      color: var(--ink-soft);
      font-size: var(--text-small);
      text-overflow: ellipsis;
    }

    select.open {
      padding-left: var(--space-3);
      border-color: var(--warn);
      color: var(--ink);
    }
  `,
})
export class PersonMeantComponent {
  readonly name = input.required<string>();
  readonly meant = input.required<PersonMeant<ClubPersonKnown>>();
  readonly chosen = output<string>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly somebodyNew = somebodyNew;
  protected readonly texts = computed(() => personMeantTexts[this.language()]);
  protected readonly people = computed(() =>
    this.meant().among.map(({ id, displayName, called = displayName, nickname, email, isDisabled }) => ({
      id,
      label: [
        this.texts().inClub(besideNickname(called, nickname)),
        nickname,
        email,
        isDisabled && this.texts().disabled,
      ]
        .filter(Boolean)
        .join(' · '),
    })),
  );
}
