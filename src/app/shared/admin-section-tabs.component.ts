import { afterRenderEffect, Component, ElementRef, input, output, viewChild } from '@angular/core';

import { showInRow } from './in-sight';

export interface AdminSectionTab {
  readonly id: string;
  readonly label: string;
  readonly count?: number;
  /** There are more than `count`, which are not loaded yet. */
  readonly hasMore?: boolean;
  readonly disabled?: boolean;
  /** The count is of open tasks, so it is highlighted. */
  readonly waiting?: boolean;
  /** The count loads later: reserves its space, to avoid a layout shift. */
  readonly keepsPlace?: boolean;
  /** Also shows a count of 0. */
  readonly counted?: boolean;
}

/** The tabs at the top of an admin section, or a smaller filter inside one. */
@Component({
  selector: 'app-admin-section-tabs',
  template: `
    <div #strip role="tablist" [attr.aria-label]="ariaLabel()" [class.filter]="variant() === 'filter'">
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
          @if (count !== undefined || tab.keepsPlace) {
            <span
              class="numbers"
              [class]="tab.waiting ? 'count-badge' : 'count'"
              [style.visibility]="count === undefined ? 'hidden' : null"
              >{{ count ?? 0 }}{{ tab.hasMore ? '+' : '' }}</span
            >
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
      overflow-x: auto;
      overscroll-behavior-x: contain;
      scrollbar-width: none;
      gap: var(--space-1);
      box-sizing: border-box;
      width: fit-content;
      max-width: 100%;
      padding: var(--space-1);
      border-radius: var(--corner-control);
      background: var(--track);
      --fading: linear-gradient(90deg, transparent, #000 28px calc(100% - 28px), transparent);
    }

    /* Tabs fade where they go on behind the edge. Without an overflow, the animation has no effect. */
    @supports (animation-timeline: scroll()) {
      [role='tablist'] {
        animation: cut linear both;
        animation-timeline: scroll(self inline);
      }
    }

    @keyframes cut {
      from {
        mask: var(--fading) -28px 0 / calc(100% + 28px) no-repeat;
      }

      to {
        mask: var(--fading) 0 0 / calc(100% + 28px) no-repeat;
      }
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
      min-width: 2em;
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

    /* Makes the touch area larger than the button. */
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
      [role='tablist'] {
        width: auto;
        min-width: 100%;
      }

      button,
      .filter button {
        /* Equal widths, so that a late count moves no tab. */
        flex: 1 0 0;
        min-width: max-content;
        justify-content: center;
        padding: 0 var(--space-3);
        font-size: var(--text-small);
      }
    }
  `,
})
export class AdminSectionTabsComponent {
  readonly tabs = input<readonly AdminSectionTab[]>([]);
  readonly selectedTab = input('');
  readonly ariaLabel = input('Admin section tabs');
  readonly variant = input<'default' | 'filter'>('default');
  readonly selectedTabChange = output<string>();
  private readonly strip = viewChild.required<ElementRef<HTMLElement>>('strip');

  constructor() {
    afterRenderEffect(() => {
      const place = this.tabs().findIndex(({ id }) => id === this.selectedTab());
      const tab = this.strip().nativeElement.children[place];
      if (tab) showInRow(tab);
    });
  }

  selectTab(tab: AdminSectionTab): void {
    if (!tab.disabled && tab.id !== this.selectedTab()) this.selectedTabChange.emit(tab.id);
  }

  /** Hides a count of 0 by default. */
  getTabCount({ count, counted }: AdminSectionTab): number | undefined {
    return typeof count === 'number' && (count > 0 || counted) ? count : undefined;
  }
}
