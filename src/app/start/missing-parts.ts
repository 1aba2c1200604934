import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';

import { NewReleaseService } from '../shared/new-release/new-release.service';

/** The framework's word for a part of a page that did not load. */
const partIsMissing = -750;

/** A part whose code is gone since a release would never come, and nobody would be told. */
@Injectable()
export class MissingPartsHandler extends ErrorHandler {
  private readonly injector = inject(Injector);

  override handleError(error: unknown): void {
    super.handleError(error);
    if ((error as { code?: unknown } | undefined)?.code !== partIsMissing) return;
    void this.injector.get(NewReleaseService).comeBackAt();
  }
}
