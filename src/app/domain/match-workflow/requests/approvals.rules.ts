import type { ToldStep } from '../../../core/data/chat/told-step.record';

/** Earlier messages don't say what they are about: their place among the others does. */
export const isAbout = (step: ToldStep, moment: string | undefined): boolean =>
  !step.about || !moment || step.about === moment;
