import { DOCUMENT, inject, Injectable } from '@angular/core';
import { Router, type NavigationError } from '@angular/router';

import { DialogsService } from '../../shared/dialogs.service';
import { judgeFailure } from '../connection/failure.rules';
import { failureText } from '../connection/failure-text';
import { AppLanguageService } from '../language/app-language.service';
import { sessionKeep } from '../tools/storage';
import { newReleaseTexts } from './new-release.texts';

/** The release for which this tab has started anew: if that did not help, doing it again won't either. */
const startedForKey = 'tovalo-started-for-release';
const pauseBetweenLooks = 60_000;
const longestLook = 5000;

const typedText = 'data-typed';
/** What stands in a field with `data-kept` is there again after a new start. */
const textFields = 'textarea:not([data-kept]), input:not([type=checkbox], [type=radio], [type=search])';

/**
 * A release takes away the files that an open app has not loaded yet. The app then starts anew, at the address that
 * was asked for: by itself when it comes back into sight, or at the latest when a page does not load.
 */
@Injectable({ providedIn: 'root' })
export class NewReleaseService {
  private readonly page = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogsService);
  private readonly texts = () => this.language.resolve(newReleaseTexts);
  private readonly language = inject(AppLanguageService);
  private lookedAt = Date.now();

  follow(): void {
    this.page.addEventListener('input', ({ target }) => {
      if (!(target instanceof Element) || !target.matches(textFields)) return;
      target.setAttribute(typedText, '');
      if (this.isTyping()) void this.dialogs.prepare();
    });
    this.page.addEventListener('visibilitychange', () => void this.lookAgain());
  }

  /** Pages load when they are first opened: a tap on one that doesn't come would otherwise do nothing at all. */
  async recover({ error, url }: NavigationError): Promise<void> {
    if (judgeFailure(error).kind !== 'download' || (await this.comeBackAt(url))) return;
    if (this.router.navigated) {
      await this.dialogs.toast(failureText(error));
    } else {
      // There is nothing on the screen yet.
      await this.dialogs.confirm({ heading: failureText(error), confirm: this.texts().retry });
      this.startAnew(url);
    }
  }

  /** For whatever did not load. Answers whether a release is the reason, which then needs no other word. */
  async comeBackAt(url = this.router.url): Promise<boolean> {
    const release = await this.findNewRelease();
    if (!release) return false;
    if (!this.isTyping() || (await this.dialogs.confirm(this.texts()))) this.startAnew(url, release);
    return true;
  }

  private async lookAgain(): Promise<void> {
    if (this.page.hidden || Date.now() - this.lookedAt < pauseBetweenLooks) return;
    this.lookedAt = Date.now();
    const release = await this.findNewRelease();
    const isBusy = this.isTyping() || this.page.querySelector('dialog[open]') !== null;
    if (release && !isBusy) this.startAnew(this.router.url, release);
  }

  private startAnew(url: string, release?: string): void {
    if (release) sessionKeep.keep(startedForKey, release);
    const { location } = this.page;
    if (new URL(url, location.href).href === location.href) location.reload();
    else location.assign(url);
  }

  /** The main script that the host names by now, if it is not the one that runs here. */
  private async findNewRelease(): Promise<string | undefined> {
    const mainScript = /\bmain-[\w-]+\.js\b/;
    const running = [...this.page.scripts].map(({ src }) => mainScript.exec(src)?.[0]).find(Boolean);
    if (!running) return undefined;
    try {
      const answer = await fetch(this.page.baseURI, { cache: 'no-store', signal: AbortSignal.timeout(longestLook) });
      const named = answer.ok ? mainScript.exec(await answer.text())?.[0] : undefined;
      return named === running || named === sessionKeep.read(startedForKey) ? undefined : named;
    } catch {
      return undefined;
    }
  }

  private isTyping(): boolean {
    // Whoever has just signed in has no use for what the form still holds.
    if (this.router.url.startsWith('/auth/login')) return false;
    return [...this.page.querySelectorAll<HTMLInputElement>(`[${typedText}]`)].some(({ value }) => value !== '');
  }
}
