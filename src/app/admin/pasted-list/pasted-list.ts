/**
 * How a pasted text becomes players:
 * 1. `pasted-text` splits it into lines, without what says nothing about players, such as phone numbers.
 * 2. `pasted-parts` splits a line into parts: names, addresses, and what is said about players.
 * 3. `pasted-columns` decides what stands in each column, and behind each separator: "Ana - Rui" are two people if most
 *    lines have people behind the dash. Titles above the columns take precedence.
 * 4. `pasted-people` turns the parts of a line into people.
 * 5. `pasted-neighbours` completes them from other lines, for example with an address below the name.
 * 6. `pasted-titles` tells the list from titles, greetings and signatures.
 * 7. `pasted-lines` puts all of this together, and `pasted-players` adds the warnings.
 *
 * `pasted-rows` takes steps 2 to 4 for all lines. `pasted-format` reads those in the format of this app. `pasted-words` has
 * all words that the reader knows, and `first-names` the names.
 */
export { importHeader, lineWith, recipientsIn } from './pasted-cells.rules';
export * from './pasted-players.rules';
export { listReadingTexts } from './list-reading.texts';
export { unclearNames, withLeftOut } from './unclear-names.rules';
