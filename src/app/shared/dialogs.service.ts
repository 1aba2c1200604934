import { ApplicationRef, createComponent, Injectable, Injector, inject } from '@angular/core';

import { pause } from '../core/tools/time';
import { float } from './in-sight';
import type { WrittenAnswer } from './layers/question.component';

/** Long enough to notice a line that comes by itself, and to read it on a screen in the sun. */
const shortestToastMs = 3200;
const letterMs = 60;

export interface Question {
  readonly heading: string;
  readonly message?: string;
  readonly confirm: string;
  /** Without it there is nothing to decide: the user only reads. */
  readonly cancel?: string;
  /** What is confirmed can't be taken back. */
  readonly destructive?: boolean;
  /** A class of the caller's for the alert and, with "__cancel" and "__confirm", its buttons. */
  readonly cssClass?: string;
}

/**
 * Asks. What shows a question loads with the first one; where it can't, without a connection, the browser's
 * own dialogs serve.
 */
@Injectable({ providedIn: 'root' })
export class DialogsService {
  private readonly injector = inject(Injector);
  private readonly undecided = new Set<string>();

  /** True only when the user confirms; closing it any other way is a no. */
  async confirm(question: Question): Promise<boolean> {
    const asking = this.ask(question);
    return asking
      .then((answer) => answer !== undefined)
      .catch(() => window.confirm([question.heading, question.message].filter(Boolean).join('\n\n')));
  }

  /** What the user writes, or undefined when they leave. */
  prompt(question: Question & WrittenAnswer): Promise<string | undefined> {
    return this.ask(question, { placeholder: question.placeholder, longest: question.longest });
  }

  /** The second tap on a button, before its question stands there, is no second question. */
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
    return new Promise<string | undefined>((resolve) => {
      shown.instance.answered.subscribe((answer) => {
        shown.destroy();
        resolve(answer);
      });
    });
  }

  /** A line that goes by itself, or when `isOver`: for what has no place on the page. */
  async toast(message: string, isOver: Promise<unknown> = pause(Math.max(shortestToastMs, message.length * letterMs))) {
    const line = document.createElement('p');
    line.className = 'toast-line';
    line.role = 'status';
    line.textContent = message;
    const removal = new AbortController();
    const place = () => {
      const dialog = [...document.querySelectorAll('dialog:modal')].at(-1);
      // What a modal dialog holds back is neither read out nor seen as part of it, and one that closes takes it along.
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
