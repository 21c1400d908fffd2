import { recorder } from './outside/calls';

const record = recorder('minimizer');

/** A page can't put its browser away. */
export const Minimizer = { goBack: (): void => record('goBack') };
