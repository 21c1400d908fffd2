/*
 * Compares the scripts that the first screen fetches for an English and for a German browser, by
 * size and by the language tables among them.
 */
import { firstScreenScripts, kilobytes } from './shared/firstScreen';
import { row } from './shared/report';

/**
 * Matches names such as `/de-Ab12.js`. English is not in the list.
 */
const isTable = ({ url }: { url: string }) => /\/(ru|es|de|fr|it|pt|uk)-\w+\.js$/.test(url);

const english = await firstScreenScripts();
const german = await firstScreenScripts('de-DE', 'Neue Geldbörse erstellen');
row('', 'measured', 'expected');
row('Table files fetched by an English start', english.filter(isTable).length, 0);
row('Table files fetched by a German start', german.filter(isTable).length, 1);
row('Scripts of the first screen in English, KB gzipped', kilobytes(english));
row('The same in German', kilobytes(german));
