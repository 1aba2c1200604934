import { slugOf } from '../names/text-keys';

const longestBase = 80;

/** Returns a file name that is safe in a URL: "Relatório Final.PDF" becomes "relatorio-final.pdf". */
export function buildSafeFileName(name: string): string {
  const dot = name.lastIndexOf('.');
  const base = slugOf(dot < 0 ? name : name.slice(0, dot)).slice(0, longestBase) || 'ficheiro';
  const extension =
    dot < 0
      ? ''
      : name
          .slice(dot)
          .toLowerCase()
          .replace(/[^a-z0-9]/g, '');
  return extension ? `${base}.${extension}` : base;
}

const kilobyte = 1024;
const megabyte = kilobyte * kilobyte;

export function formatFileSize(bytes: number): string {
  if (!Number.isFinite(bytes) || bytes <= 0) return '';
  const megabytes = bytes / megabyte;
  if (megabytes >= 1) return `${megabytes.toFixed(megabytes < 10 ? 1 : 0)} MB`;
  return `${Math.max(1, Math.round(bytes / kilobyte))} KB`;
}
