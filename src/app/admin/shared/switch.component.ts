import { Component, input, output } from '@angular/core';

/** A switch with a label, and optionally a hint and its state as a word. */
@Component({
  selector: 'app-switch',
  template: `
    <label>
      @if (!bare()) {
        <span class="words">
          <span class="name">{{ label() }}</span>
          @if (note(); as text) {
            <span class="hint">{{ text }}</span>
          }
        </span>
      }
      @if (state(); as word) {
        <span class="now" [class.on]="value()" aria-hidden="true">{{ word }}</span>
      }
      <input
        #control
        type="checkbox"
        role="switch"
        [attr.aria-label]="label()"
        [disabled]="disabled()"
        [checked]="value()"
        (change)="choose(control)"
      />
    </label>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }

    label {
      position: relative;
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 var(--space-3);
      min-height: var(--control-height);
      cursor: pointer;
    }

    label:has(:disabled) {
      cursor: default;
    }

    .words {
      display: grid;
      flex: 1 1 5em;
      min-width: 0;
      padding-block: var(--space-1);
      overflow-wrap: anywhere;
    }

    .name {
      font-weight: var(--weight-strong);
    }

    .now {
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-strong);
    }

    .now.on {
      color: var(--primary-deep);
    }
  `,
})
export class SwitchComponent {
  readonly label = input.required<string>();
  readonly note = input<string>();
  /** The state as a word. */
  readonly state = input<string>();
  /** Hides the label, because the text beside the switch already says it. */
  readonly bare = input(false);
  readonly value = input.required<boolean>();
  readonly disabled = input(false);
  readonly chosen = output<boolean>();

  /** Keeps showing `value` until the parent changes it: the change may fail. */
  protected choose(control: HTMLInputElement): void {
    const wanted = control.checked;
    control.checked = this.value();
    this.chosen.emit(wanted);
  }
}
