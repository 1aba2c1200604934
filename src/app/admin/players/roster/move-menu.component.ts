import { Component, computed, input, signal } from '@angular/core';

import { MenuComponent, type MenuItem } from '../../../shared/layers/menu.component';
import type { PlayersHost } from '../players-host';

/** A button with the places to which a player can move. */
@Component({
  selector: 'app-move-menu',
  imports: [MenuComponent],
  template: `
    <button
      #button
      type="button"
      class="act"
      aria-haspopup="menu"
      [attr.aria-expanded]="isOpen()"
      [attr.aria-label]="label()"
      [disabled]="disabled()"
      (click)="isOpen.set(true)"
    >
      {{ labels().getDivisionPlayerMovePlaceholderLabel }}
    </button>
    @if (isOpen()) {
      <app-menu
        [items]="places()"
        [label]="label()"
        [closeLabel]="labels().getPlayerDetailsCloseLabel"
        [button]="button"
        (chosen)="move($event)"
        (closed)="isOpen.set(false)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
    }

    /* With an arrow. */
    .act {
      padding-right: 26px;
      background-image: url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' width='10' height='7' fill='none' stroke='%234d5f7a' stroke-width='1.8' stroke-linecap='round' stroke-linejoin='round'%3E%3Cpath d='m1 1 4 4 4-4'/%3E%3C/svg%3E");
      background-position: right 10px center;
      background-repeat: no-repeat;
    }
  `,
})
export class MoveMenuComponent {
  readonly host = input.required<PlayersHost>();
  readonly called = input.required<string>();
  readonly places = input.required<readonly MenuItem[]>();
  readonly disabled = input.required<boolean>();

  protected readonly isOpen = signal(false);
  protected readonly labels = computed(() => this.host().labels());
  protected readonly label = computed(() => `${this.labels().getDivisionPlayerMovePlaceholderLabel}: ${this.called()}`);

  protected move(place: MenuItem): void {
    this.isOpen.set(false);
    place.run();
  }
}
