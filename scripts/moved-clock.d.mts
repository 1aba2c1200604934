import type { BrowserContext } from 'playwright';

/** In milliseconds. */
export declare const ahead: number;
export declare function moveClock(ahead: number): void;
export declare function moveClockOf(context: BrowserContext): Promise<void>;
