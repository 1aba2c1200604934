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
  template: `
    <div role="tablist" [attr.aria-label]="ariaLabel()" [class.filter]="variant() === 'filter'">
      @for (tab of tabs(); track tab.id) {
        @let active = tab.id === selectedTab();
        <button
          type="button"
          role="tab"
          [class.active]="active"
          [attr.aria-selected]="active"
          [disabled]="tab.disabled ?? false"
          (click)="selectTab(tab)"
        >
          {{ tab.label }}
          @let count = getTabCount(tab);
          @if (tab.count !== undefined) {
            <!-- Keeps its place while it says nothing: what stands beside it doesn't move when it does. -->
            <span
              class="numbers"
              [class]="tab.waiting ? 'count-badge' : 'count'"
              [style.visibility]="count === undefined ? 'hidden' : null"
              >{{ count ?? 0 }}</span
            >
          }
        </button>
      }
    </div>
  `,
  styles: `
    [role='tablist'] {
      display: flex;
      /* None of them is out of sight. */
      flex-wrap: wrap;
      gap: var(--space-1);
      padding: var(--space-1);
      border-radius: var(--corner-control);
      background: #e8edf5;
    }

    button {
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
      min-width: 28px;
    }

    .count {
      padding: 1px 6px;
      box-sizing: border-box;
      border-radius: var(--corner-round);
      background: var(--primary-wash);
      color: var(--primary-deep);
      font-size: var(--text-tiny);
    }

    .filter button {
      position: relative;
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

    @media (width < 760px) {
      button,
      .filter button {
        flex: 1 0 auto;
        justify-content: center;
        gap: var(--space-1);
        position: relative;
        padding: 0 6px;
        font-size: var(--text-small);
      }

      /* At the corner: so all words find room in one line. */
      .count,
      .count-badge {
        position: absolute;
        top: -5px;
        right: 0;
        min-width: 18px;
        height: 18px;
        padding: 0 5px;
        line-height: 18px;
        text-align: center;
      }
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
