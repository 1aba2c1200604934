import { Component, input, output } from '@angular/core';

/** A warning about the entered data, with a link to the conflicting player if there is one. */
@Component({
  selector: 'app-conflict-notice',
  host: { class: 'notice', '[class.bad]': 'blocks()', '[class.warn]': '!blocks()', role: 'alert' },
  template: `
    <span>{{ message() }}</span>
    @if (action(); as label) {
      <button type="button" class="act" (click)="opened.emit()">{{ label }}</button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2);
      font-size: var(--text-small);
      overflow-wrap: anywhere;
    }

    span {
      flex: 1 1 200px;
    }

    .act {
      background: var(--surface);
      color: var(--ink);
    }
  `,
})
export class ConflictNoticeComponent {
  readonly message = input.required<string>();
  readonly action = input<string>();
  readonly blocks = input(true);
  readonly opened = output();
}
