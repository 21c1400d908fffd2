import { z } from 'zod';
import { keep, readBody } from '../requests';
import { Reply, service } from '../service';

const report = z.looseObject({ message: z.string(), platform: z.string(), appVersion: z.string() });

/** Errors that the app's developer tools upload. Tests read them with the control `received`, as "error". */
export const errorReports = service({
  name: 'errorReports',
  host: 'service',
  state: () => null,
  routes: {
    'POST /client-error/report': (call) => {
      keep(call.world, 'error', readBody(report, call));
      return new Reply(204, '');
    },
  },
});
