import { App } from '@capacitor/app';

import { isElementVisible } from '../core/tools/visible-element';

interface NavigateEvent extends Event {
  readonly navigationType: string;
  readonly userInitiated: boolean;
}

type Browser = Window & { readonly navigation?: EventTarget };

/** Controls that close something. The first visible one is clicked. The texts are their Portuguese labels. */
const closeControls = [
  'ion-alert .alert-button-role-cancel',
  'ion-modal button[aria-label^="Fechar"]',
  'ion-modal button[aria-label^="Voltar"]',
  'ion-popover button[aria-label^="Fechar"]',
  '.admin-mobile-menu-backdrop',
  '.admin-club-edit-backdrop',
  '.admin-club-edit-close',
  '.admin-mobile-menu-toggle.open',
  '.chat-channel-detail-backdrop',
  '.chat-channel-info-backdrop',
  '.chat-channel-detail-close',
  '.chat-channel-info-close',
  'button[aria-label^="Fechar"]',
  'button[aria-label^="Voltar"]',
  'button[title^="Fechar"]',
  '.modal-close',
  '.drawer-close',
  '.close-button',
];

/** Closes the topmost layer, or else navigates back, or else leaves the app. */
export function registerNativeBackButtonHandler(): void {
  if (typeof window === 'undefined' || typeof document === 'undefined') return;
  // Browsers that let the app cancel "back" close the layer, too. In others, the layer closes with its page.
  (window as Browser).navigation?.addEventListener('navigate', (event) => {
    const { navigationType, userInitiated, cancelable } = event as NavigateEvent;
    if (navigationType === 'traverse' && userInitiated && cancelable && closeTopLayer()) event.preventDefault();
  });
  void App.addListener('backButton', ({ canGoBack }) => handleBackPress(canGoBack));
}

export function handleBackPress(canGoBack: boolean): void {
  const free = window.dispatchEvent(new CustomEvent('tovalo-app-back', { cancelable: true }));
  if (!free || closeTopLayer() || clickVisibleCloseControl()) return;
  if (canGoBack || history.length > 1) history.back();
  else void App.exitApp();
}

function clickVisibleCloseControl(): boolean {
  for (const selector of closeControls) {
    const control = lastVisible(selector);
    if (control) {
      control.click();
      return true;
    }
  }
  return false;
}

/** Sends the same event as Escape. A locked dialog stays open, and nothing below it closes. */
function closeTopLayer(): boolean {
  const layer = [...document.querySelectorAll('dialog:modal')].at(-1);
  layer?.dispatchEvent(new Event('cancel', { cancelable: true }));
  return layer !== undefined;
}

/** The last element in the document belongs to the layer that was opened last. */
const lastVisible = <T extends HTMLElement>(selector: string): T | undefined =>
  [...document.querySelectorAll<T>(selector)].reverse().find(isElementVisible);
