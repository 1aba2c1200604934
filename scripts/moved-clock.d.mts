import type { BrowserContext } from 'playwright';

/** Offset of the clock, in milliseconds. */
export declare const ahead: number;
export declare function moveClock(ahead: number): void;
export declare function moveClockOf(context: BrowserContext): Promise<void>;
