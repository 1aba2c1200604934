import { execFileSync } from 'node:child_process';
import { cpSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { root } from './prepare.mjs';
import { finish } from './processes.mjs';
import { clockAt, defaultTime } from './test-clock.mjs';

/** Opens the same screens in another commit and in this checkout, and names those that differ. */
export async function compareScreens(commit, words, options, folder) {
  const checkout = join(mkdtempSync(join(tmpdir(), 'tovalo-')), 'before');
  const git = (...args) => execFileSync('git', args, { cwd: root });
  git('worktree', 'add', '--detach', checkout, commit);
  symlinkSync(join(root, 'node_modules'), join(checkout, 'node_modules'));
  for (const part of ['', '-of-club', '-of-dashboard', '-of-players']) {
    cpSync(join(root, `scripts/screens${part}.mjs`), join(checkout, `scripts/screens${part}.mjs`));
  }
  const sides = { before: checkout, after: root };
  let names = words;
  // On a busy machine, some pages are not complete. So open those that differ again.
  for (let tries = 0; tries < 2 && (tries === 0 || names.length > 0); tries++) {
    for (const [side, from] of Object.entries(sides)) {
      rmSync(join(folder, side), { recursive: true, force: true });
      const args = [join(from, 'scripts/screens.mjs'), ...names, ...options, `--out=${join(folder, side)}`];
      await finish('node', args, { env: clockAt(defaultTime) });
    }
    names = await differing(folder);
  }
  git('worktree', 'remove', '--force', checkout);
  console.log([`${names.length} screens differ, see ${folder}/before and after:`, ...names].join('\n'));
}

/** The names of the screens whose texts or pictures differ. */
async function differing(folder) {
  const files = readdirSync(join(folder, 'after')).filter((name) => name.endsWith('.txt'));
  const names = new Set();
  for (const file of files) {
    if (!(await isSame(folder, file))) names.add(file.replace(/-\d+(-\w\w-\w\w)?\.txt$/, ''));
  }
  return [...names];
}

async function isSame(folder, file) {
  const [before, after] = ['before', 'after'].map((side) => join(folder, side, file));
  if (!existsSync(before) || readFileSync(before, 'utf8') !== readFileSync(after, 'utf8')) return false;
  const pictures = [before, after].map((text) => sharp(text.replace(/txt$/, 'png')).raw().toBuffer());
  const [old, now] = await Promise.all(pictures);
  // The same page is drawn with small differences.
  return now.every((value, place) => Math.abs(value - old[place]) <= 16);
}
