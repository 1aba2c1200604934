import type { AppLanguage } from '../../../core/language/app-language';
import { translateDivisionLabel } from '../../../core/language/competition-label.rules';
import { listedName, toldApart } from '../../../core/names/alike-names.rules';
import type { KnownPerson } from '../../../core/names/person-id.rules';
import { slugOf } from '../../../core/names/text-keys';
import { parseUrl } from '../../../core/tools/urls';
import { rankLeague, type RankablePlayer } from '../../../domain/standings/league-ranking.rules';

export interface LeagueRankingPreviewItem {
  readonly playerId: string;
  readonly ranking: number;
  readonly name: string;
  readonly points: number;
}

interface PreviewedPlayer extends RankablePlayer, KnownPerson {
  readonly nickname?: string;
  readonly divisionName: string;
  readonly createdAt?: string;
}

export function previewRanking<Player extends PreviewedPlayer>(
  players: readonly Player[],
  idOf: (player: Player) => string,
  language: AppLanguage,
): LeagueRankingPreviewItem[] {
  const ranked = rankLeague(players);
  const names = toldApart(
    ranked.map(({ player }) => ({
      ...listedName(player, translateDivisionLabel(player.divisionName, language)),
      called: player.nickname ? `${player.displayName} (${player.nickname})` : player.displayName,
    })),
  );
  return ranked.map(({ player, ranking, points }, place) => ({
    playerId: idOf(player),
    ranking,
    name: names[place]!,
    points,
  }));
}

/** Builds a file name such as "ranking-liga-de-verao-2026-12-19". */
export const buildLeagueRankingExportFileName = (leagueName: string | undefined, today: string): string =>
  `ranking-${slugOf(leagueName ?? '') || 'liga'}-${today}`;

export interface RankingTable {
  readonly columns: readonly [ranking: string, name: string, points: string];
  readonly rows: readonly { readonly ranking: number; readonly name: string; readonly points: string }[];
}

const byteOrderMark = '\uFEFF';

export const escapeCsvCell = (text: string): string =>
  /[";,\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;

/** Players choose their names, and a spreadsheet reads a name that starts with one of these signs as a formula. */
const withoutFormula = (name: string): string => (/^[=+\-@\t\r]/.test(name) ? `'${name}` : name);

export function rankingSpreadsheet({ columns, rows }: RankingTable): string {
  const lines = [columns, ...rows.map(({ ranking, name, points }) => [String(ranking), withoutFormula(name), points])];
  return byteOrderMark + lines.map((cells) => cells.map(escapeCsvCell).join(';')).join('\n');
}

const entities: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#039;',
};
export const escapeHtml = (value: unknown): string =>
  String(value ?? '').replace(/[&<>"']/g, (sign) => entities[sign]!);

export interface RankingPage extends RankingTable {
  readonly windowTitle: string;
  readonly heading: string;
  readonly formula: string;
  /** Above the heading: the league's picture, or its name if there is none. */
  readonly brand?: { readonly name: string; readonly imageUrl: string };
  readonly footer?: string;
}

const isPicture = (address: string): boolean =>
  ['http:', 'https:', 'blob:'].includes(parseUrl(address)?.protocol ?? '') || address.startsWith('data:image/');

function brandBlock({ name, imageUrl }: NonNullable<RankingPage['brand']>): string {
  const shown = isPicture(imageUrl)
    ? `<img src="${escapeHtml(imageUrl)}" alt="${escapeHtml(name)}">`
    : `<h1>${escapeHtml(name)}</h1>`;
  return `<div class="brand">${shown}</div>`;
}

/** A page that prints itself after loading. All texts from users are escaped. */
export function rankingPage({ windowTitle, heading, formula, columns, rows, brand, footer }: RankingPage): string {
  const cells = (tag: string, texts: readonly (string | number)[]) =>
    `<tr>${texts.map((text) => `<${tag}>${escapeHtml(text)}</${tag}>`).join('')}</tr>`;
  return `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<title>${escapeHtml(windowTitle)}</title>
<style>
body { margin: 32px; background: #fff; color: #0b1b33; font-family: Arial, Helvetica, sans-serif; }
.brand { margin-bottom: 24px; padding-bottom: 18px; border-bottom: 1px solid #d5dde9; text-align: center; }
.brand img { max-width: 100%; max-height: 110px; object-fit: contain; }
.brand h1 { margin: 0; font-size: 34px; }
h2 { margin: 0 0 8px; font-size: 28px; }
p { margin: 0 0 20px; color: #4d5f7a; font-size: 12px; }
table { width: 100%; border-collapse: collapse; }
th { padding: 8px; background: #f2f5fa; color: #4d5f7a; font-size: 11px; text-align: left; text-transform: uppercase; }
td { padding: 8px; border-bottom: 1px solid #e1e8f2; }
th:nth-child(odd), td:nth-child(odd) { width: 110px; text-align: center; }
td:nth-child(odd) { font-weight: bold; }
footer { margin-top: 20px; color: #4d5f7a; font-size: 11px; }
@media print { body { margin: 22px; } }
</style>
</head>
<body>
${brand ? brandBlock(brand) : ''}
<h2>${escapeHtml(heading)}</h2>
<p>${escapeHtml(formula)}</p>
<table>
<thead>${cells('th', columns)}</thead>
<tbody>${rows.map(({ ranking, name, points }) => cells('td', [ranking, name, points])).join('\n')}</tbody>
</table>
${footer ? `<footer>${escapeHtml(footer)}</footer>` : ''}
<script>addEventListener('load', () => print());</script>
</body>
</html>`;
}
