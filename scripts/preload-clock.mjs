// Loaded by Node before anything else in each process of a test run.
import { ahead, moveClock } from './moved-clock.mjs';

moveClock(ahead);
