import { DOCUMENT, inject, Injectable } from '@angular/core';
import { Router, type NavigationError } from '@angular/router';

import { DialogsService } from '../dialogs.service';
import { openedAuth } from '../../core/connection/backend-connection';
import { storedWithin } from '../../core/connection/being-stored';
import { CodedError, judgeFailure } from '../../core/connection/failure.rules';
import { askAboutReleases } from '../../core/connection/needed-part';
import { failureText } from '../../core/connection/failure-text';
import { AppLanguageService } from '../../core/language/app-language.service';
import { clock } from '../../core/tools/clock';
import { quietStart } from '../../core/tools/fetch-later';
import { safeSessionStorage } from '../../core/tools/storage';
import { pause } from '../../core/tools/time';
import { newReleaseTexts } from './new-release.texts';
import { isShown } from '../focus/place';
import { fetchSavingScripts } from './saving-scripts';
import { whenOpen } from '../../core/start/when-open';

/** Storage key of the release for which this tab was reloaded. If one reload didn't help, another one won't either. */
const reloadedForKey = 'tovalo-started-for-release';
const checkIntervalMs = 60_000;
const fetchTimeoutMs = 5000;
/** How long a reload waits for pending writes. While offline, they would never end. */
const storingTimeoutMs = 3000;

const enteredMark = 'data-entered';
/**
 * Matches fields whose text a reload would lose. Fields and forms with `data-kept` restore their text. Outside a dialog,
 * selects and switches only filter, or are saved at once.
 */
const entryFields =
  'textarea:not([data-kept]), input:not([type=checkbox], [type=radio], [type=search]), ' +
  'dialog :is(select, input:not([type=search]))';

/**
 * A release removes scripts that an open app has not loaded yet, so the app must reload. It does that when the user
 * returns to it, or at the latest when a page fails to load.
 */
@Injectable({ providedIn: 'root' })
export class NewReleaseService {
  private readonly page = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogsService);
  private readonly texts = () => this.language.resolve(newReleaseTexts);
  private readonly language = inject(AppLanguageService);
  private checkedAt = clock.now().getTime();

  follow(): void {
    askAboutReleases(async () => (await this.findNewRelease()) !== undefined);
    this.page.addEventListener('input', ({ target }) => {
      if (!(target instanceof Element) || !target.matches(entryFields)) return;
      target.setAttribute(enteredMark, '');
      fetchSavingScripts();
    });
    this.page.addEventListener('visibilitychange', () => void this.checkForRelease());
    void whenOpen(this.router)
      .then(() => pause(quietStart))
      .then(fetchSavingScripts);
  }

  /** Handles a page or dialog whose script failed to load: the tap would otherwise do nothing. */
  async recover({ error, url = this.router.url }: Partial<NavigationError>): Promise<void> {
    if (!['download', 'late'].includes(judgeFailure(error).kind) || (await this.comeBackAt(url))) return;
    if (this.router.navigated) {
      await this.dialogs.toast(failureText(error));
    } else {
      // There is nothing on the screen yet, so ask until it works.
      do await this.dialogs.confirm({ heading: failureText(error), confirm: this.texts().retry });
      while (!(await this.fetchIndexPage()));
      await this.reloadAt(url);
    }
  }

  /**
   * Returns whether a new release caused the failed download. If so, it reloads the app, but asks first if the user
   * would lose text. The caller needs no message of its own then.
   */
  async comeBackAt(url = this.router.url): Promise<boolean> {
    const release = await this.findNewRelease();
    if (!release) return false;
    if (await this.mayReload(this.texts().heading)) await this.reloadAt(url, release);
    return true;
  }

  /**
   * Reloads the app after a script failed to load twice, because some browsers don't request it again. Asks first if the
   * user would lose text, and returns false if they want to save it. While offline, a reload would replace the app with
   * the browser's error page.
   */
  async restart(): Promise<boolean> {
    if (!(await this.fetchIndexPage())) await this.dialogs.toast(failureText(new CodedError('unavailable')));
    else if (await this.mayReload(this.texts().restartHeading)) await this.reloadAt(this.router.url);
    else return false;
    return true;
  }

  private async mayReload(heading: string): Promise<boolean> {
    if (!this.hasEntries()) return true;
    const { message, confirm, cancel } = this.texts();
    return this.dialogs.confirm({ heading, message, confirm, cancel });
  }

  private async checkForRelease(): Promise<void> {
    if (this.page.hidden || clock.now().getTime() - this.checkedAt < checkIntervalMs) return;
    this.checkedAt = clock.now().getTime();
    const release = await this.findNewRelease();
    const isBusy = this.hasEntries() || this.page.querySelector('dialog[open]') !== null || this.isWriting();
    if (release && !isBusy) await this.reloadAt(this.router.url, release);
  }

  /**
   * Whether a chat or an edited form is open. A reload would keep the text, but show the list of chats, or the first tab
   * of the form.
   */
  private isWriting(): boolean {
    return [...this.page.querySelectorAll('textarea[data-kept], [data-kept=true]')].some(isShown);
  }

  private async reloadAt(url: string, release?: string): Promise<void> {
    await storedWithin(storingTimeoutMs);
    if (release) safeSessionStorage.write(reloadedForKey, release);
    const { location } = this.page;
    if (new URL(url, location.href).href === location.href) location.reload();
    else location.assign(url);
  }

  /** The main script of the current release, if it isn't the running one. */
  private async findNewRelease(): Promise<string | undefined> {
    const mainScript = /\bmain-[\w-]+\.js\b/;
    const running = [...this.page.scripts].map(({ src }) => mainScript.exec(src)?.[0]).find(Boolean);
    if (!running) return undefined;
    const named = mainScript.exec((await this.fetchIndexPage()) ?? '')?.[0];
    return named === running || named === safeSessionStorage.read(reloadedForKey) ? undefined : named;
  }

  private async fetchIndexPage(): Promise<string | undefined> {
    try {
      const answer = await fetch(this.page.baseURI, { cache: 'no-store', signal: AbortSignal.timeout(fetchTimeoutMs) });
      return answer.ok ? await answer.text() : undefined;
    } catch {
      return undefined;
    }
  }

  /** Whether a reload would lose typed text. A form can override this with `data-unsaved`. */
  private hasEntries(): boolean {
    // After the sign-in, the text in its form isn't needed any more.
    if (/^\/(auth|platform)\/login\b/.test(this.router.url) && openedAuth()?.currentUser) return false;
    if (this.page.querySelector('[data-unsaved=true]')) return true;
    const entered = this.page.querySelectorAll<HTMLInputElement>(
      `[${enteredMark}]:not([data-unsaved] *, [data-kept] *)`,
    );
    return [...entered].some(({ value }) => value !== '');
  }
}
