import { Component, computed, input } from '@angular/core';

import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { DiscardEditsComponent } from '../shared/discard-edits.component';
import { ListLoadingComponent } from '../shared/list-loading.component';
import { PermissionMatrixComponent } from './permission-matrix.component';
import type { PermissionsTopic } from './permissions.topic';
import type { RolesTexts } from './roles.texts';

const keysOf = <Key extends string>(record: Readonly<Record<Key, unknown>>): Key[] => Object.keys(record) as Key[];

@Component({
  selector: 'app-permissions-tab',
  imports: [
    DiscardEditsComponent,
    FeedbackLinesComponent,
    ListLoadingComponent,
    LoadFailedComponent,
    PermissionMatrixComponent,
  ],
  host: { '[attr.data-kept]': 'permissions().hasEdits()' },
  template: `
    @let words = texts();
    @if (!permissions().isRead()) {
      @if (permissions().error(); as reason) {
        <app-load-failed [reason]="reason" (retried)="permissions().readLeagueAdminPermissions()" />
      } @else {
        <app-list-loading [label]="words.readingPermissions" />
      }
    } @else {
      <fieldset role="none" [disabled]="permissions().saving()">
        <app-permission-matrix
          [heading]="words.sectionColumn"
          [texts]="words"
          [rows]="sectionPermissionRows()"
          (toggled)="permissions().toggleLeagueAdminPermission($event)"
        />
        <header>
          <p class="eyebrow">{{ words.actionsEyebrow }}</p>
          <h2 class="card-title">{{ words.actionsTitle }}</h2>
          <p class="soft">{{ words.actionsBody }}</p>
        </header>
        <app-permission-matrix
          [heading]="words.actionColumn"
          [texts]="words"
          [rows]="actionPermissionRows()"
          (toggled)="permissions().onLeagueAdminActionPermissionClick($event)"
        />
        <app-feedback-lines [error]="permissions().error()" />
        <footer class="card-foot" [class.resting]="!permissions().hasEdits()">
          <span class="soft small" role="status">{{ permissions().hasEdits() ? '' : words.hint }}</span>
          <app-discard-edits [hasEdits]="permissions().hasEdits()" (discarded)="permissions().discard()" />
          <button
            type="button"
            class="button"
            [class.quiet]="!permissions().hasEdits()"
            [disabled]="!permissions().canSavePermissions()"
            (click)="permissions().saveLeagueAdminPermissions()"
          >
            {{ permissions().saving() ? words.saving : words.save }}
          </button>
        </footer>
      </fieldset>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-4);
    }

    /* Removes the gap beside an empty hint, so that the button doesn't move. */
    footer > :empty {
      margin-right: calc(-1 * var(--space-3));
    }

    header {
      padding-top: var(--space-4);
      border-top: 1px solid var(--line);
    }
  `,
})
export class PermissionsTabComponent {
  readonly permissions = input.required<PermissionsTopic>();
  readonly texts = input.required<RolesTexts>();

  protected readonly sectionPermissionRows = computed(() => {
    const { sections } = this.permissions().draft();
    return keysOf(this.texts().sections).map((key) => ({ key, ...this.texts().sections[key], isOn: sections[key] }));
  });
  protected readonly actionPermissionRows = computed(() => {
    const { actions } = this.permissions().draft();
    return keysOf(this.texts().actions).map((key) => ({
      key,
      ...this.texts().actions[key],
      isOn: actions[key],
      needs: this.permissions().getDashboardActionPermissionDependencyLabel(key),
    }));
  });
}
