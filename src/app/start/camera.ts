import type { Injector } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { DialogsService } from '../shared/dialogs.service';
import { cameraTexts } from './camera.texts';

/**
 * Lets users of the Android app take a picture wherever they can choose one. Its web view opens only the files, or with
 * `capture` only the camera. Browsers and the iPhone app offer both themselves.
 */
export function offerCamera(injector: Injector): void {
  let isAnswered = false;

  /** The web view reads these attributes when it opens, and the camera needs exactly this type. */
  function open(field: HTMLInputElement, change: Readonly<Record<string, string>> = {}): void {
    const before = Object.keys(change).map((name) => [name, field.getAttribute(name)] as const);
    for (const [name, value] of Object.entries(change)) field.setAttribute(name, value);
    isAnswered = true;
    field.click();
    isAnswered = false;
    for (const [name, value] of before) {
      if (value === null) field.removeAttribute(name);
      else field.setAttribute(name, value);
    }
  }

  async function ask(field: HTMLInputElement): Promise<void> {
    const { picture, take, choose } = injector.get(AppLanguageService).resolve(cameraTexts);
    const instead = () => open(field);
    const isTaken = await injector
      .get(DialogsService)
      .confirm({ heading: picture, confirm: take, cancel: choose, instead });
    if (isTaken) open(field, { accept: 'image/*', capture: 'environment' });
  }

  document.addEventListener(
    'click',
    (event) => {
      const field = event.target;
      const isForPicture =
        field instanceof HTMLInputElement && field.type === 'file' && field.accept.includes('image/');
      if (!isForPicture || isAnswered) return;
      event.preventDefault();
      void ask(field);
    },
    { capture: true },
  );
}
