import { Injectable, Injector, inject } from '@angular/core';

export interface Question {
  readonly heading: string;
  readonly message?: string;
  readonly confirm: string;
  readonly cancel: string;
  /** What is confirmed can't be taken back. */
  readonly destructive?: boolean;
  /** A class of the caller's for the alert and, with "__cancel" and "__confirm", its buttons. */
  readonly cssClass?: string;
}

/**
 * Asks and tells. The kit's overlays load when the first one is shown; where they can't, without a connection, the
 * browser's own dialogs serve.
 */
@Injectable({ providedIn: 'root' })
export class DialogsService {
  private readonly injector = inject(Injector);

  /** True only when the user confirms; closing it any other way is a no. */
  async confirm(question: Question): Promise<boolean> {
    const kit = await import('@ionic/angular/alert-controller').catch(() => undefined);
    if (!kit) return window.confirm([question.heading, question.message].filter(Boolean).join('\n\n'));
    const alert = await this.injector.get(kit.AlertController).create({
      header: question.heading,
      message: question.message,
      cssClass: question.cssClass,
      buttons: [
        { text: question.cancel, role: 'cancel', cssClass: question.cssClass && `${question.cssClass}__cancel` },
        {
          text: question.confirm,
          role: 'confirm',
          cssClass: [question.destructive && 'is-destructive', question.cssClass && `${question.cssClass}__confirm`]
            .filter(Boolean)
            .join(' '),
        },
      ],
    });
    await alert.present();
    return (await alert.onDidDismiss()).role === 'confirm';
  }

  /** What the user writes, or undefined when they leave. */
  async prompt(
    question: Question & { readonly placeholder: string; readonly longest: number },
  ): Promise<string | undefined> {
    const { AlertController } = await import('@ionic/angular/alert-controller');
    const alert = await this.injector.get(AlertController).create({
      header: question.heading,
      message: question.message,
      inputs: [
        {
          name: 'text',
          type: 'textarea',
          placeholder: question.placeholder,
          attributes: { rows: 4, maxlength: question.longest, 'aria-label': question.placeholder },
        },
      ],
      buttons: [
        { text: question.cancel, role: 'cancel' },
        { text: question.confirm, role: 'confirm', cssClass: question.destructive ? 'is-destructive' : '' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values?: { text?: string } }>();
    return role === 'confirm' ? (data?.values?.text ?? '') : undefined;
  }

  async tell(heading: string, message: string, close: string): Promise<void> {
    const kit = await import('@ionic/angular/alert-controller').catch(() => undefined);
    if (!kit) return window.alert(`${heading}\n\n${message}`);
    const alert = await this.injector
      .get(kit.AlertController)
      .create({ header: heading, message, buttons: [{ text: close, role: 'cancel' }] });
    await alert.present();
    await alert.onDidDismiss();
  }

  /** A line that goes by itself: for outcomes that have no place on the page. */
  async toast(message: string): Promise<void> {
    const kit = await import('@ionic/angular/toast-controller').catch(() => undefined);
    if (!kit) return window.alert(message);
    const toast = await this.injector
      .get(kit.ToastController)
      .create({ message, duration: 3200, position: 'top', swipeGesture: 'vertical' });
    await toast.present();
  }
}
