import type { ToldStep } from '../../../core/data/chat/told-step.record';

/** Older messages have no `about`: they belong to the request before them. */
export const isAbout = (step: ToldStep, moment: string | undefined): boolean =>
  !step.about || !moment || step.about === moment;
