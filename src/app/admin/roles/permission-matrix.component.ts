import { Component, input, output } from '@angular/core';

import { SwitchComponent } from '../shared/switch.component';
import type { RolesTexts } from './roles.texts';

export interface PermissionRow<Key extends string = string> {
  readonly key: Key;
  readonly title: string;
  readonly body: string;
  readonly isOn: boolean;
  /** Says which permission must be enabled first; "" if none. */
  readonly needs?: string;
}

/** Permissions of each role, one per row. Only the column of league admins is editable. */
@Component({
  selector: 'app-permission-matrix',
  imports: [SwitchComponent],
  template: `
    @let words = texts();
    <div role="table" [attr.aria-label]="heading()">
      <div role="row" class="row head">
        <span role="columnheader">{{ heading() }}</span>
        <span role="columnheader" class="super">Super Admin</span>
        <span role="columnheader">Liga Admin</span>
        <span role="columnheader">{{ words.playerColumn }}</span>
      </div>
      @for (row of rows(); track row.key) {
        <div role="row" class="row">
          <div role="rowheader">
            <strong>{{ row.title }}</strong>
            <p class="soft small">{{ row.body }}</p>
            @if (row.needs; as needs) {
              <p class="needs small">{{ needs }}</p>
            }
          </div>
          <div role="cell" class="super">
            <span class="pill">{{ words.full }}</span>
          </div>
          <div role="cell">
            <span class="column" aria-hidden="true">Liga Admin</span>
            <app-switch
              [bare]="true"
              [label]="row.title"
              [state]="row.isOn ? words.allowed : words.blocked"
              [value]="row.isOn"
              (chosen)="toggled.emit(row.key)"
            />
          </div>
          <div role="cell">
            <span class="column" aria-hidden="true">{{ words.playerColumn }}</span>
            <span class="pill plain">{{ words.none }}</span>
          </div>
        </div>
      }
    </div>
  `,
  styleUrl: './permission-matrix.component.css',
})
export class PermissionMatrixComponent {
  readonly heading = input.required<string>();
  readonly texts = input.required<RolesTexts>();
  readonly rows = input.required<readonly PermissionRow[]>();
  readonly toggled = output<string>();
}
