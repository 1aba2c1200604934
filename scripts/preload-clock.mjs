// Node loads this file first in every program of a test run.
import { ahead, moveClock } from './moved-clock.mjs';

moveClock(ahead);
