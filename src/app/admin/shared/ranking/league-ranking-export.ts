import { saveFile, shareFile, sharesFiles } from '../../../core/files/share-file';
import { rankingPage, rankingSpreadsheet, type RankingPage, type RankingTable } from './ranking-table.rules';

/** "left": the user cancelled sharing the file. "blocked": the browser opened no window. */
export type ExportOutcome = 'done' | 'left' | 'blocked';

export async function downloadRanking(table: RankingTable, fileName: string): Promise<ExportOutcome> {
  const file = new File([rankingSpreadsheet(table)], `${fileName}.csv`, { type: 'text/csv;charset=utf-8;' });
  return (await saveFile(file)) ? 'done' : 'left';
}

/** Opens the window synchronously in the click handler, or browsers would block it. */
export async function printRanking(page: RankingPage, fileName: string): Promise<ExportOutcome> {
  if (sharesFiles()) return (await shareFile(`${fileName}.html`, rankingPage(page))) ? 'done' : 'left';
  const printed = window.open('', '_blank');
  if (!printed) return 'blocked';
  printed.document.write(rankingPage(page));
  printed.document.close();
  return 'done';
}
