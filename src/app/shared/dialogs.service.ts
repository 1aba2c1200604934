import { ApplicationRef, createComponent, Injectable, Injector, inject } from '@angular/core';

import { pause } from '../core/tools/time';
import { float } from './in-sight';
import { isAsking } from './layers/open-question';
import type { WrittenAnswer } from './layers/question.component';

/** How long a toast stays at least: long enough to notice it, and to read it in the sun. */
const shortestToastMs = 3200;
const letterMs = 60;

export interface Question {
  readonly heading: string;
  readonly message?: string;
  /** The lines of the message that are bold, such as a score. */
  readonly boldLines?: readonly string[];
  readonly confirm: string;
  /** The label of the button that cancels. Without a label, there is no such button, and the user can only confirm. */
  readonly cancel?: string;
  /** What this button does, if it does more than cancel. */
  readonly instead?: () => void;
  /** Whether the question is about an action that can't be undone. */
  readonly destructive?: boolean;
  /** A class for the alert. Its buttons get it with the suffixes "__cancel" and "__confirm". */
  readonly cssClass?: string;
}

/**
 * Asks questions and shows toasts. The component for questions is loaded on demand. If that fails, as when offline,
 * `confirm` uses the browser's own dialog, and `prompt` fails.
 */
@Injectable({ providedIn: 'root' })
export class DialogsService {
  private readonly injector = inject(Injector);
  private readonly undecided = new Set<string>();

  /** True only if the user confirms. Closing the question in any other way means no. */
  async confirm(question: Question): Promise<boolean> {
    const asking = this.ask(question);
    return asking
      .then((answer) => answer !== undefined)
      .catch(() => window.confirm([question.heading, question.message].filter(Boolean).join('\n\n')));
  }

  /** The text that the user enters; undefined if they cancel. */
  prompt(question: Question & WrittenAnswer): Promise<string | undefined> {
    return this.ask(question, question);
  }

  /** Asks a question once, also if the user taps again or holds the Enter key while it loads. */
  private async ask(question: Question, written?: WrittenAnswer): Promise<string | undefined> {
    if (!question.cancel) return this.show(question, written);
    const words = `${question.heading}\n${question.message}`;
    if (this.undecided.has(words)) return undefined;
    this.undecided.add(words);
    return this.show(question, written).finally(() => this.undecided.delete(words));
  }

  private async show(question: Question, written?: WrittenAnswer): Promise<string | undefined> {
    const { QuestionComponent } = await import('./layers/question.component');
    const app = this.injector.get(ApplicationRef);
    const shown = createComponent(QuestionComponent, { environmentInjector: app.injector });
    shown.setInput('question', question);
    shown.setInput('written', written);
    document.body.append(shown.location.nativeElement as Node);
    app.attachView(shown.hostView);
    isAsking.set(true);
    return new Promise<string | undefined>((resolve) => {
      shown.instance.answered.subscribe((answer) => {
        shown.destroy();
        isAsking.set(false);
        resolve(answer);
      });
    });
  }

  /** Shows a message until `isOver` resolves, by default for as long as it takes to read. `offer` adds a button. */
  async toast(
    message: string,
    isOver: Promise<unknown> = pause(Math.max(shortestToastMs, message.length * letterMs)),
    offer?: { readonly label: string; readonly accept: () => unknown },
  ) {
    const line = document.createElement('p');
    line.className = 'toast-line';
    line.role = 'status';
    line.textContent = message;
    if (offer) {
      const button = document.createElement('button');
      button.type = 'button';
      button.textContent = offer.label;
      button.onclick = offer.accept;
      line.append(' ', button);
    }
    const removal = new AbortController();
    const place = () => {
      const dialog = [...document.querySelectorAll('dialog:modal')].at(-1);
      // Content outside a modal dialog is inert, and a dialog that closes would hide the toast: move it along.
      (dialog ?? document.body).append(line);
      dialog?.addEventListener('close', place, { once: true, signal: removal.signal });
      float(line);
    };
    place();
    await isOver;
    removal.abort();
    line.remove();
  }
}
