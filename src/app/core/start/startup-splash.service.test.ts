import { TestBed } from '@angular/core/testing';

import { StartupSplashService } from './startup-splash.service';

describe('startup splash', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  const state = ({ visible, leaving }: StartupSplashService) =>
    (visible() && (leaving() ? 'leaving' : 'visible')) || 'gone';

  it('stays for its minimum time, then fades', async () => {
    const splash = TestBed.inject(StartupSplashService);
    const gone = splash.dismiss();
    await vi.advanceTimersByTimeAsync(200);
    void splash.dismiss(0);
    await vi.advanceTimersByTimeAsync(1299);
    expect(state(splash)).toBe('visible');
    await vi.advanceTimersByTimeAsync(1);
    expect(state(splash)).toBe('leaving');
    await vi.advanceTimersByTimeAsync(360);
    expect(state(splash)).toBe('gone');
    await gone;
    expect(vi.getTimerCount()).toBe(0);
  });

  it('closes after a timeout if the start hangs', async () => {
    const splash = TestBed.inject(StartupSplashService);
    await vi.advanceTimersByTimeAsync(9999);
    expect(state(splash)).toBe('visible');
    await vi.advanceTimersByTimeAsync(370);
    expect(state(splash)).toBe('gone');
  });

  it('stays while a signed-in user waits, and shows a hint after three seconds', async () => {
    const splash = TestBed.inject(StartupSplashService);
    let end: () => void = () => undefined;
    const waiting = splash.stayFor(new Promise<void>((resolve) => (end = resolve)));
    await vi.advanceTimersByTimeAsync(2999);
    expect(splash.waitingLong()).toBe(false);
    await vi.advanceTimersByTimeAsync(17_001);
    expect([state(splash), splash.waitingLong()]).toEqual(['visible', true]);
    end();
    await waiting;
    expect(splash.waitingLong()).toBe(false);
    await vi.advanceTimersByTimeAsync(10_370);
    expect(state(splash)).toBe('gone');
  });

  it('comes back for as long as work needs, even if a dismissal is pending', async () => {
    const splash = TestBed.inject(StartupSplashService);
    void splash.dismiss();
    let end: () => void = () => undefined;
    const back = splash.comeBackFor(new Promise<void>((resolve) => (end = resolve)));
    await vi.advanceTimersByTimeAsync(5000);
    expect(state(splash)).toBe('visible');
    end();
    await back;
    expect(state(splash)).toBe('gone');
  });

  it('can be closed at once, even while it fades', async () => {
    const splash = TestBed.inject(StartupSplashService);
    void splash.dismiss(0);
    await vi.advanceTimersByTimeAsync(10);
    expect(state(splash)).toBe('leaving');
    splash.dismissImmediately();
    expect(state(splash)).toBe('gone');
    await vi.runAllTimersAsync();
    expect(state(splash)).toBe('gone');
  });
});
