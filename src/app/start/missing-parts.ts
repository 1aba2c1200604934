import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';

import { NewReleaseService } from '../shared/new-release/new-release.service';

/** Angular's error code for a `@defer` block that failed to load. */
const partIsMissing = -750;

/** Reloads the app if a `@defer` block needs a script that a new release has removed. The block would stay empty. */
@Injectable()
export class MissingPartsHandler extends ErrorHandler {
  private readonly injector = inject(Injector);

  override handleError(error: unknown): void {
    super.handleError(error);
    if ((error as { code?: unknown } | undefined)?.code !== partIsMissing) return;
    void this.injector.get(NewReleaseService).comeBackAt();
  }
}
