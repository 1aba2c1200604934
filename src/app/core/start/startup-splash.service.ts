import { Injectable, signal } from '@angular/core';

import { pause } from '../tools/time';

const shownAtLeast = 1500;
const shownAtMost = 10_000;
const quietFor = 3000;
const fadeOut = 360;

/** When the splash goes: not before it was seen, and never later than a stuck start allows. */
@Injectable({ providedIn: 'root' })
export class StartupSplashService {
  private readonly visibleSignal = signal(true);
  private readonly leavingSignal = signal(false);
  readonly visible = this.visibleSignal.asReadonly();
  readonly leaving = this.leavingSignal.asReadonly();

  private readonly waitingLongSignal = signal(false);
  /** Somebody who is signed in waits for a slow line, or for none. */
  readonly waitingLong = this.waitingLongSignal.asReadonly();

  private readonly startedAt = Date.now();
  private safetyTimer = this.startSafetyTimer();
  private dismissal: Promise<void> | undefined;

  /** All callers share one dismissal: the first one's minimum holds. */
  async dismiss(minimumDisplayTime = shownAtLeast): Promise<void> {
    if (!this.visible()) return;
    this.dismissal ??= this.fadeAway(minimumDisplayTime);
    await this.dismissal;
  }

  /** Stays as long as `work` takes: below it lies nothing yet, or a sign-in page that nobody needs. */
  async stayFor<T>(work: Promise<T>): Promise<T> {
    clearTimeout(this.safetyTimer);
    const timer = setTimeout(() => this.waitingLongSignal.set(true), quietFor);
    try {
      return await work;
    } finally {
      clearTimeout(timer);
      this.waitingLongSignal.set(false);
      clearTimeout(this.safetyTimer);
      if (this.visible()) this.safetyTimer = this.startSafetyTimer();
    }
  }

  /** Lies over a page that has lost what it was about. */
  async comeBackFor(work: Promise<unknown>): Promise<void> {
    this.visibleSignal.set(true);
    await this.stayFor(work).finally(() => this.dismissImmediately());
  }

  dismissImmediately(): void {
    clearTimeout(this.safetyTimer);
    this.leavingSignal.set(false);
    this.visibleSignal.set(false);
  }

  private startSafetyTimer(): ReturnType<typeof setTimeout> {
    return setTimeout(() => void this.dismiss(0), shownAtMost);
  }

  private async fadeAway(minimumDisplayTime: number): Promise<void> {
    await pause(Math.max(0, minimumDisplayTime - (Date.now() - this.startedAt)));
    if (!this.visible()) return;
    this.leavingSignal.set(true);
    await pause(fadeOut);
    this.dismissImmediately();
  }
}
