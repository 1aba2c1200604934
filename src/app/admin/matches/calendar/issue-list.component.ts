/*
 * Renders each issue's text and, if the issue names a section that `canOpen` accepts, a button
 * styled like a link. A click only emits the section, so opening it is up to whoever listens to
 * `sectionWanted`.
 */
import { Component, input, output } from '@angular/core';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import type { CalendarIssue } from './calendar-issues.rules';

/**
 * Button labels, looked up by an issue's `section`. A new section value needs a key here, or its
 * button has no label. The texts go through the phrase pipe before they are shown.
 */
const wayThere = {
  players: 'Jogadores & Divisões',
  setup: 'Configuração da Liga',
  structure: 'Estrutura & Regras',
} as const;

/** Issues that prevent a calendar, each with a button to the section where it can be fixed. */
@Component({
  selector: 'app-issue-list',
  imports: [PhrasePipe],
  template: `
    <ul>
      @for (issue of issues(); track issue.id) {
        <li>
          <span>{{ issue.body }}</span>
          @if (issue.section; as section) {
            @if (canOpen()(section)) {
              <button type="button" (click)="sectionWanted.emit(section)">{{ wayThere[section] | phrase }}</button>
            }
          }
        </li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: block;
    }

    ul {
      display: grid;
      gap: var(--space-1);
    }

    li {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 0 var(--space-4);
    }

    span {
      flex: 1 1 240px;
    }

    button {
      min-height: 44px;
      padding: 0;
      border: 0;
      background: none;
      color: var(--primary-deep);
      font-size: var(--text-small);
      font-weight: var(--weight-card);
      text-decoration: underline;
      text-underline-offset: 3px;
    }
  `,
})
export class IssueListComponent {
  readonly issues = input.required<readonly CalendarIssue[]>();
  /** Hides links to sections that the user must not open. */
  readonly canOpen = input<(section: string) => boolean>(() => true);
  readonly sectionWanted = output<string>();

  /**
   * Templates can read only members of the component, so the constant is repeated as a field.
   */
  protected readonly wayThere = wayThere;
}
