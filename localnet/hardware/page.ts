/*
 * Renders a page of switches from the state of the desk and sends each change back to it. Fields
 * and buttons post JSON to the control they name under /_control/, and the reply's error or list
 * of commands goes into the pre element. The names of fields must therefore equal the keys that
 * the control reads. The state is read once, while rendering, so a change made elsewhere shows
 * only after a reload.
 */
import { htmlPage } from '../pages/htmlPage';
import type { Reply } from '../service';
import type { Desk } from './Desk';
import { type DeviceId, deviceIds, models } from './models';

const toggles = [
  ['inRange', 'In Bluetooth range'],
  ['plugged', 'Plugged in by USB'],
  ['locked', 'Locked'],
  ['appOpen', 'TON app open'],
  ['blindSigning', 'Blind signing'],
] as const;

const versions = ['2.4.0', '2.4.1', '2.8.0', '2.8.1'];
const adapterStates = ['PoweredOn', 'PoweredOff', 'Unauthorized'];
const scanErrors = ['', 'LocationServicesDisabled', 'LocationServicesUnauthorized', 'BluetoothScanStartFailed'];

/** The present value is only compared, never written: a control may have set it to any text. */
function choice(label: string, name: string, values: string[], present: string | null): string {
  // If the present value is not among the options, none is marked and the browser shows the first.
  // A scanError of null relies on this, so the entry labelled None must stay first.
  const options = values.map(
    (value) => `<option value="${value}"${value === present ? ' selected' : ''}>${value || 'None'}</option>`,
  );
  return `<label>${label}<select name="${name}">${options.join('')}</select></label>`;
}

/**
 * The attribute stands in single quotes because the JSON brings double ones. A body with an
 * apostrophe would end the attribute early.
 */
const button = (label: string, control: string, body: object) =>
  `<button type="button" onclick='call("${control}", ${JSON.stringify(body)})'>${label}</button>`;

/**
 * One onchange on the section serves all its fields, as change events bubble up to it. Ticking
 * Locked for the second device posts {"id":"flex","locked":true} to the device control.
 */
function deviceSection(desk: Desk, id: DeviceId): string {
  const switches = desk.describe(id);
  const boxes = toggles.map(
    ([name, label]) =>
      `<label>${label}<input type="checkbox" name="${name}"${switches[name] ? ' checked' : ''}></label>`,
  );
  return `<section aria-label="${models[id].name}" onchange="change('device', event.target, '${id}')">
    <h2>${models[id].name}</h2>${boxes.join('')}${choice('Version of the TON app', 'version', versions, switches.version)}
    ${button('Drop the link', 'deviceDrop', { id })}</section>`;
}

/** A switch for each control of the devices. */
export const switchesPage = (desk: Desk): Reply =>
  htmlPage({
    title: 'Hardware wallets',
    body: `<style>
      label { display: flex; justify-content: space-between; align-items: center; gap: 16px; min-height: 40px }
      input { width: 20px; height: 20px }
      button, select { font: inherit; padding: 4px 12px }
      select { max-width: 55% }
      pre { white-space: pre-wrap; overflow-wrap: anywhere; font-size: 13px }
    </style>
    ${deviceIds.map((id) => deviceSection(desk, id)).join('')}
    <section onchange="change('bluetooth', event.target)"><h2>The phone's Bluetooth</h2>
      ${choice('Adapter', 'state', adapterStates, desk.bluetooth.state)}
      ${choice('A search fails with', 'scanError', scanErrors, desk.bluetooth.scanError)}</section>
    <h2>The owner</h2>
    ${button('Approve', 'devicePress', { approve: true })} ${button('Reject', 'devicePress', { approve: false })}
    ${button('Show the commands', 'deviceLog', {})}<pre role="status"></pre>
    <script>
      async function call(control, body) {
        const response = await fetch('/_control/' + control, { method: 'POST', body: JSON.stringify(body) });
        const answer = await response.json();
        const commands = Array.isArray(answer) ? answer.map((one) => one.id + ' ' + one.command) : [];
        document.querySelector('pre').textContent = answer.error ?? commands.join('\\n');
      }
      const change = (control, input, id) =>
        call(control, { id, [input.name]: input.type === 'checkbox' ? input.checked : input.value || null });
    </script>`,
  });
