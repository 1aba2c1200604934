import { rankingPage, rankingSpreadsheet, type RankingPage, type RankingTable } from './ranking-table.rules';

export function downloadRanking(table: RankingTable, fileName: string): void {
  const file = new Blob([rankingSpreadsheet(table)], { type: 'text/csv;charset=utf-8;' });
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = `${fileName}.csv`;
  link.click();
  URL.revokeObjectURL(link.href);
}

/** Answers false where the browser opens no window. */
export function printRanking(page: RankingPage): boolean {
  const printed = window.open('', '_blank');
  if (!printed) return false;
  printed.document.write(rankingPage(page));
  printed.document.close();
  return true;
}
