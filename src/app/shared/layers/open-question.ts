import { signal } from '@angular/core';

/** Whether the app waits for the user's answer to a question. */
export const isAsking = signal(false);
