import { computed, effect, linkedSignal, untracked, type Signal } from '@angular/core';

import type { LogoCandidate } from './league-topbar/league-topbar.rules';

const askForAddress = async (storagePath: string): Promise<string> => {
  const { addressOfFile } = await import('../core/files/stored-files');
  return addressOfFile(storagePath);
};

const isSame = (a: LogoCandidate, b: LogoCandidate): boolean => a.url === b.url && a.storagePath === b.storagePath;

/** The URL of the logo; empty for none. If only its file is known, the URL is requested once. */
export function selectedLogoTopic(candidate: Signal<LogoCandidate>, addressOf = askForAddress) {
  const wanted = computed(candidate, { equal: isSame });
  const url = linkedSignal(() => wanted().url);
  let askedFor: LogoCandidate | undefined;

  effect(() => {
    if (!wanted().url) void untracked(resolveSelectedLogoStoragePath);
  });

  async function resolveSelectedLogoStoragePath(): Promise<void> {
    const logo = wanted();
    if (!logo.storagePath || askedFor === logo) return;
    askedFor = logo;
    try {
      const address = await addressOf(logo.storagePath);
      if (wanted() === logo) url.set(address);
    } catch (error) {
      console.error('Failed to resolve selected club logo.', error);
    }
  }

  function handleSelectedLogoLoadError(): void {
    url.set('');
    void resolveSelectedLogoStoragePath();
  }

  return { url: url.asReadonly(), handleSelectedLogoLoadError };
}
