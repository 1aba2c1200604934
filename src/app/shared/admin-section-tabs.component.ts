import { PhrasePipe } from '../i18n/static-ui/phrase.pipe';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

export interface AdminSectionTab {
  readonly id: string;
  readonly label: string;
  readonly count?: number;
  readonly disabled?: boolean;
  /** Its count is of what waits for somebody. */
  readonly waiting?: boolean;
  /** Its count says something also where there is none. */
  readonly counted?: boolean;
}

/** The strip of tabs at the top of an admin section, or, more compact, a filter inside one. */
@Component({
  selector: 'app-admin-section-tabs',
  imports: [PhrasePipe],
  template: `
    <div role="tablist" [attr.aria-label]="ariaLabel()" [class.filter]="variant() === 'filter'">
      @for (tab of tabs(); track tab.id) {
        @let active = tab.id === selectedTab();
        <button
          type="button"
          role="tab"
          [class.active]="active"
          [style.--share]="tab.label.length"
          [attr.aria-selected]="active"
          [disabled]="tab.disabled ?? false"
          (click)="selectTab(tab)"
        >
          {{ tab.label | phrase }}
          @let count = getTabCount(tab);
          @if (count !== undefined) {
            <span class="numbers" [class]="tab.waiting ? 'count-badge' : 'count'">{{ count }}</span>
          }
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      width: fit-content;
      min-width: 0;
      max-width: 100%;
    }

    [role='tablist'] {
      display: flex;
      /* None of them is out of sight. */
      flex-wrap: wrap;
      gap: var(--space-1);
      box-sizing: border-box;
      width: fit-content;
      max-width: 100%;
      padding: var(--space-1);
      border-radius: var(--corner-control);
      background: var(--track);
    }

    button {
      position: relative;
      display: inline-flex;
      align-items: center;
      gap: var(--space-2);
      flex: none;
      min-height: 44px;
      padding: 0 var(--space-4);
      border: 0;
      border-radius: var(--corner-small);
      background: transparent;
      color: var(--ink-soft);
      font-weight: var(--weight-strong);
    }

    button.active {
      background: var(--surface);
      color: var(--ink);
      box-shadow: 0 1px 3px rgb(11 27 51 / 14%);
    }

    button:disabled {
      opacity: 0.5;
      cursor: default;
    }

    .count,
    .count-badge {
      flex: none;
      box-sizing: border-box;
      min-width: 1.5em;
      height: 1.5em;
      padding: 0 0.4em;
      border-radius: var(--corner-round);
      font-size: var(--text-tiny);
      line-height: 1.5em;
      text-align: center;
    }

    .count {
      background: var(--primary-wash);
      color: var(--primary-deep);
      box-shadow: inset 0 0 0 1px color-mix(in srgb, var(--primary-line) 25%, transparent);
    }

    .filter button {
      min-height: 36px;
      padding: 0 var(--space-3);
      font-size: var(--text-small);
    }

    /* Takes a thumb all the same. */
    .filter button::after {
      content: '';
      position: absolute;
      inset: -4px 0;
    }

    .filter button.active {
      background: var(--ink);
      color: var(--surface);
    }

    /* One row, of which each takes by its words; where that is not enough, they break before the row does. */
    @media (width < 760px) {
      :host,
      [role='tablist'] {
        width: 100%;
      }

      button,
      .filter button {
        flex: var(--share) 1 0;
        justify-content: center;
        gap: var(--space-1);
        min-width: min-content;
        padding: 0 6px;
        font-size: var(--text-small);
        line-height: 1.2;
      }
    }

    /* Five are often two rows: both are filled, and no word breaks. */
    :has(> :nth-child(5)) > button {
      flex: 1 0 auto;
      justify-content: center;
      white-space: nowrap;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminSectionTabsComponent {
  readonly tabs = input<readonly AdminSectionTab[]>([]);
  readonly selectedTab = input('');
  readonly ariaLabel = input('Admin section tabs');
  readonly variant = input<'default' | 'filter'>('default');
  readonly selectedTabChange = output<string>();

  selectTab(tab: AdminSectionTab): void {
    if (!tab.disabled && tab.id !== this.selectedTab()) this.selectedTabChange.emit(tab.id);
  }

  /** Only a count that says something is shown. */
  getTabCount({ count, counted }: AdminSectionTab): number | undefined {
    return typeof count === 'number' && (count > 0 || counted) ? count : undefined;
  }
}
