import { Injectable, signal } from '@angular/core';

import { pause } from '../tools/time';

const shownAtLeast = 1500;
const shownAtMost = 10_000;
const quietFor = 3000;
const fadeOut = 360;

/** Shows the splash screen for a minimum time, and closes it if the start hangs. */
@Injectable({ providedIn: 'root' })
export class StartupSplashService {
  private readonly visibleSignal = signal(true);
  private readonly leavingSignal = signal(false);
  readonly visible = this.visibleSignal.asReadonly();
  readonly leaving = this.leavingSignal.asReadonly();

  private readonly waitingLongSignal = signal(false);
  /** Whether the work for which the splash stays has taken more than three seconds. */
  readonly waitingLong = this.waitingLongSignal.asReadonly();

  private readonly startedAt = performance.now();
  private safetyTimer = this.startSafetyTimer();
  private dismissal: Promise<void> | undefined;
  /** True while `comeBackFor` shows the splash again, so that an earlier, still pending dismissal does not hide it. */
  private hasComeBack = false;

  /** Hides the splash after its minimum time. All callers share the first dismissal, with the time of that call. */
  async dismiss(minimumDisplayTime = shownAtLeast): Promise<void> {
    if (!this.visible()) return;
    this.dismissal ??= this.fadeAway(minimumDisplayTime);
    await this.dismissal;
  }

  /**
   * While `work` runs, the splash is not closed by its timeout. The page below it is empty, or a sign-in page that the
   * user does not need.
   */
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

  /** Shows the splash again until `work` ends: the page below has lost its data. */
  async comeBackFor(work: Promise<unknown>): Promise<void> {
    this.hasComeBack = true;
    this.leavingSignal.set(false);
    this.visibleSignal.set(true);
    await this.stayFor(work).finally(() => {
      this.hasComeBack = false;
      this.dismissImmediately();
    });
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
    await pause(Math.max(0, minimumDisplayTime - (performance.now() - this.startedAt)));
    if (!this.visible() || this.hasComeBack) return;
    this.leavingSignal.set(true);
    await pause(fadeOut);
    if (!this.hasComeBack) this.dismissImmediately();
  }
}
