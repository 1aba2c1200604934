import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

let groups = 0;

/** Something that is on or off, as two choices of which one holds. */
@Component({
  selector: 'app-on-off',
  template: `
    <div class="words">
      <span class="label">{{ label() }}</span>
      @if (note(); as text) {
        <span class="hint">{{ text }}</span>
      }
    </div>
    <div class="choice" role="radiogroup" [attr.aria-label]="groupLabel() ?? label()">
      <label [class.chosen]="value()">
        <input type="radio" [name]="name" [disabled]="disabled()" [checked]="value()" (change)="chosen.emit(true)" />
        <span>On</span>
      </label>
      <label [class.chosen]="!value()">
        <input type="radio" [name]="name" [disabled]="disabled()" [checked]="!value()" (change)="chosen.emit(false)" />
        <span>Off</span>
      </label>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-4);
      min-height: 64px;
      border-top: 1px solid var(--line);
    }

    .words {
      display: grid;
      min-width: 0;
      padding: var(--space-2) 0;
    }

    .label {
      font-weight: var(--weight-strong);
    }

    .choice {
      display: flex;
      flex: none;
      padding: var(--space-1);
      border-radius: var(--corner-control);
      background: #e8edf5;
    }

    .choice label {
      position: relative;
      display: grid;
      place-items: center;
      min-width: 48px;
      min-height: 40px;
      border-radius: var(--corner-small);
      color: var(--ink-soft);
      font-weight: var(--weight-strong);
      cursor: pointer;
    }

    .choice .chosen {
      background: var(--surface);
      color: var(--ink);
      box-shadow: 0 1px 3px rgb(11 27 51 / 14%);
    }

    .choice label:has(:focus-visible) {
      outline: 3px solid var(--primary-fill);
      outline-offset: 1px;
    }

    .choice label:has(:disabled) {
      cursor: default;
    }

    input {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      opacity: 0;
      cursor: inherit;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OnOffComponent {
  readonly label = input.required<string>();
  /** Where the choice has another name than what stands beside it. */
  readonly groupLabel = input<string>();
  readonly note = input<string>();
  readonly value = input.required<boolean>();
  readonly disabled = input(false);
  readonly chosen = output<boolean>();
  protected readonly name = `on-off-${++groups}`;
}
