import { z } from 'zod';
import { readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { Desk } from './Desk';
import { deviceIds } from './models';
import { switchesPage } from './page';

const deviceId = z.enum(deviceIds);
const onDevice = z.object({ id: deviceId.optional() });
const switching = onDevice.extend({
  locked: z.boolean().optional(),
  appOpen: z.boolean().optional(),
  version: z
    .string()
    .regex(/^\d{1,2}\.\d{1,2}\.\d{1,2}$/)
    .optional(),
  blindSigning: z.boolean().optional(),
  inRange: z.boolean().optional(),
  plugged: z.boolean().optional(),
});
const pressing = z.object({ approve: z.boolean() });
const radio = z.object({ state: z.string().optional(), scanError: z.string().nullable().optional() });

type DeskCall<Schema extends z.ZodType> = Call<Desk, z.input<Schema>>;

/**
 * The hardware wallets that the browser finds. On a link a binary frame is one command or one answer. The device's text
 * frames are `{productName}`, once it is open, and `{screen}`; the owner's are "approve" and "reject".
 */
export const hardware = service({
  name: 'hardware',
  host: 'service',
  state: () => new Desk(),
  routes: { 'GET /hardware': ({ state }) => switchesPage(state) },
  sockets: {
    '/hardware/search': (socket, { state }) => state.addSearch(socket),
    '/hardware/link/:id': (socket, { state, parameters, query }) => {
      const { data: id } = deviceId.safeParse(parameters.id);
      if (id) state.addLink(socket, id, query.get('by') === 'usb' ? 'usb' : 'ble');
      else socket.close();
    },
  },
  controls: {
    /** Sets switches of a device, the first unless one is named, and tells how it stands. */
    device: (call: DeskCall<typeof switching>) => {
      const { id = 'nano', ...change } = readBody(switching, call);
      call.state.set(id, change);
      return call.state.describe(id);
    },
    deviceDrop: (call: DeskCall<typeof onDevice>) => {
      const { id } = readBody(onDevice, call);
      for (const one of id ? [id] : deviceIds) call.state.drop(one);
      return {};
    },
    devicePress: (call: DeskCall<typeof pressing>) => {
      if (!call.state.press(readBody(pressing, call).approve)) throw new Refusal(409, 'No device asks anything');
      return {};
    },
    /** The commands since the last call, in hex. */
    deviceLog: ({ state }: Call<Desk, object>) => state.log.splice(0),
    bluetooth: (call: DeskCall<typeof radio>) => {
      call.state.setBluetooth(readBody(radio, call));
      return call.state.bluetooth;
    },
  },
});
