import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

/** Above what is there already: why it may be old, and another try, which a device that is back on line makes by itself. */
@Component({
  selector: 'app-read-again',
  host: { class: 'notice bad', role: 'alert', '(window:online)': 'retried.emit()' },
  template: `
    <span><ng-content /></span>
    <button type="button" class="act" (click)="retried.emit()">{{ label() }}</button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2);
    }

    .act {
      background: var(--surface);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReadAgainComponent {
  readonly label = input.required<string>();
  readonly retried = output();
}
