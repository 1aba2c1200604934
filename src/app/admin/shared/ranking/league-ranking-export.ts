import { shareFile, sharesFiles } from '../../../core/files/share-file';
import { rankingPage, rankingSpreadsheet, type RankingPage, type RankingTable } from './ranking-table.rules';

/** What became of a file or a page: in the phone apps people may turn away, and browsers may open no window. */
export type ExportOutcome = 'done' | 'left' | 'blocked';

export async function downloadRanking(table: RankingTable, fileName: string): Promise<ExportOutcome> {
  const text = rankingSpreadsheet(table);
  if (sharesFiles()) return (await shareFile(`${fileName}.csv`, text)) ? 'done' : 'left';
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([text], { type: 'text/csv;charset=utf-8;' }));
  link.download = `${fileName}.csv`;
  link.click();
  URL.revokeObjectURL(link.href);
  return 'done';
}

/** The window opens within the tap itself: later, browsers would block it. */
export async function printRanking(page: RankingPage, fileName: string): Promise<ExportOutcome> {
  if (sharesFiles()) return (await shareFile(`${fileName}.html`, rankingPage(page))) ? 'done' : 'left';
  const printed = window.open('', '_blank');
  if (!printed) return 'blocked';
  printed.document.write(rankingPage(page));
  printed.document.close();
  return 'done';
}
