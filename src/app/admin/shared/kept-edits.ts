import {
  computed,
  createEnvironmentInjector,
  DestroyRef,
  EnvironmentInjector,
  inject,
  Injectable,
  runInInjectionContext,
  signal,
  untracked,
  type OnDestroy,
} from '@angular/core';

interface Editor {
  readonly hasEdits: () => boolean;
}
interface Kept {
  readonly editor: Editor;
  readonly injector: EnvironmentInjector;
}

/** The unsaved edits of the sections that the dashboard has shown. */
@Injectable()
export class KeptEditsService implements OnDestroy {
  private readonly kept = signal<ReadonlyMap<string, Kept>>(new Map());
  /** The sections with unsaved edits. A key starts with the section's name. */
  readonly sections = computed(() =>
    [...this.kept()].filter(([, { editor }]) => editor.hasEdits()).map(([key]) => key.split(' ')[0]!),
  );

  readonly find = (key: string): Kept | undefined => untracked(this.kept).get(key);

  keep(key: string, kept: Kept): void {
    untracked(() => this.kept.update((all) => new Map([...all, [key, kept]])));
  }

  drop(key: string): void {
    this.find(key)?.injector.destroy();
    untracked(() => this.kept.update((all) => new Map([...all].filter(([other]) => other !== key))));
  }

  ngOnDestroy(): void {
    for (const key of this.kept().keys()) this.drop(key);
  }
}

/** Creates the topics that edit the settings of a section. If they still have unsaved edits, returns the same ones. */
export function keptEdits<T extends Editor>(key: string, create: () => T): T {
  const edits = inject(KeptEditsService);
  inject(DestroyRef).onDestroy(() => {
    if (!edits.find(key)?.editor.hasEdits()) edits.drop(key);
  });
  const known = edits.find(key);
  if (known) return known.editor as T;
  const injector = createEnvironmentInjector([], inject(EnvironmentInjector));
  const editor = runInInjectionContext(injector, create);
  edits.keep(key, { editor, injector });
  return editor;
}
