import { computed, DestroyRef, inject, signal } from '@angular/core';

import type { StoredFileRef } from '../../core/files/firebase-storage.service';
import type { InLanguages } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';

const logoTypes: readonly string[] = ['image/png', 'image/jpeg', 'image/webp'];
const largestLogo = 512 * 1024;

const logoProblem: InLanguages<string> = {
  'pt-PT': 'Escolhe uma imagem PNG, JPG ou WebP até 512 KB.',
  'en-GB': 'Choose a PNG, JPG or WebP image of up to 512 KB.',
  'es-ES': 'Elige una imagen PNG, JPG o WebP de hasta 512 KB.',
};

const isAllowedLogoFile = ({ type, size }: Pick<File, 'type' | 'size'>): boolean =>
  logoTypes.includes(type) && size <= largestLogo;

interface StoredLogo {
  readonly url: string;
  readonly storagePath: string;
}

const none: StoredLogo = { url: '', storagePath: '' };

/** The logo in an editor: the stored one, a chosen file, or none. */
export function logoChoiceTopic() {
  const { language } = inject(AppLanguageService);
  /**
   * Contains a function that reads the stored logo, because another admin may change the logo while the editor is open.
   */
  const stored = signal(() => none);
  const file = signal<{ readonly file: File; readonly preview: string } | null>(null);

  function dropFile(): void {
    const chosen = file();
    if (chosen) URL.revokeObjectURL(chosen.preview);
    file.set(null);
  }

  function start(logo = () => none): void {
    dropFile();
    stored.set(logo);
  }

  /** Returns why the file is refused. Resets the picker, so that the user can choose the same file again. */
  function choose(event: Event): string | undefined {
    const picker = event.target;
    const chosen = picker instanceof HTMLInputElement ? picker.files?.[0] : undefined;
    if (!chosen) return undefined;
    (picker as HTMLInputElement).value = '';
    if (!isAllowedLogoFile(chosen)) return logoProblem[language()];
    dropFile();
    file.set({ file: chosen, preview: URL.createObjectURL(chosen) });
    return undefined;
  }

  /** Uploads a chosen file, and returns the logo to store with the record. */
  async function store(upload: (file: File) => Promise<StoredFileRef>): Promise<StoredLogo> {
    const chosen = file();
    if (!chosen) return stored()();
    const { url, storagePath } = await upload(chosen.file);
    return { url, storagePath };
  }

  inject(DestroyRef).onDestroy(dropFile);

  return {
    url: computed(() => file()?.preview ?? stored()().url),
    hasFile: computed(() => file() !== null),
    start,
    choose,
    store,
  };
}
