import { faults } from '../faults';
import { steering } from '../steering';
import { tonControls } from '../ton/controls';
import { blockStream } from './blockStream';
import { tonApi } from './tonApi';

/** Every outside party of the local network. */
export const services = [steering, faults, tonControls, tonApi, blockStream] as const;
