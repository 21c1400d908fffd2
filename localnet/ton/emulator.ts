import { createRequire } from 'node:module';
import { crc16 } from '@/ton/address';
import { utf8 } from '@/ton/bytes';

const load = createRequire(import.meta.url);
const dist = '@ton/sandbox/dist/';

interface Wasm {
  _create_emulator(config: number, verbosity: number): number;
  _emulate_with_emulator(emulator: number, libraries: number, account: number, message: number, params: number): number;
  _run_get_method(params: number, stack: number, config: number): number;
  _malloc(size: number): number;
  _free(at: number): void;
  lengthBytesUTF8(text: string): number;
  stringToUTF8(text: string, at: number, size: number): void;
  UTF8ToString(at: number): string;
}

/** The node's own transaction executor. Cells are Base64 bags throughout; `./oneAccount.ts` has the same with cells. */
export interface Emulator {
  /** Runs one message against one account. It does not compare the account with the message's destination. */
  transact(request: {
    account: string;
    message: string;
    /** Unix seconds; not before the account's last storage payment. */
    time: number;
    /** A lower bound: the true logical time stands in the transaction. */
    lt: bigint;
  }): Transacted | Refused;
  get(request: {
    code: string;
    data: string;
    /** '0:hex' */
    address: string;
    method: string;
    stack: string;
    time: number;
    balance: bigint;
    /** The configuration that the contract sees, if not the emulator's own. */
    config?: string;
  }): { exitCode: number; stack: string };
}

export interface Transacted {
  accepted: true;
  transaction: string;
  account: string;
}

/** Nothing ran, nothing was paid. The exit code is null if the contract was not even asked. */
export interface Refused {
  accepted: false;
  exitCode: number | null;
  error: string;
}

/** Configuration parameters 0 to 31 of the main network, as Base64. */
export const networkConfig: string = load(`${dist}config/slimConfig.js`).slimConfig;

const methodId = (name: string): number => crc16(utf8.encode(name)) | 0x10000;

let compiled: WebAssembly.Module | undefined;

function instantiate(): Wasm {
  compiled ??= new WebAssembly.Module(
    Buffer.from(load(`${dist}executor/emulator-emscripten.wasm.js`).EmulatorEmscriptenWasm, 'base64'),
  );
  const module = compiled;
  const wasm = {
    print() {},
    printErr() {},
    // Synchronous, so that a crashed module can be replaced in the middle of a block.
    instantiateWasm(imports: WebAssembly.Imports, done: (instance: WebAssembly.Instance) => void) {
      const instance = new WebAssembly.Instance(module, imports);
      done(instance);
      return instance.exports;
    },
  };
  load(`${dist}executor/emulator-emscripten.js`)(wasm);
  return wasm as unknown as Wasm;
}

let shared: Emulator | undefined;

/** One for all chains of the process: it keeps nothing between two calls. */
export const theEmulator = (): Emulator => {
  shared ??= createEmulator(networkConfig);
  return shared;
};

function createEmulator(config: string): Emulator {
  let wasm = instantiate();
  let executor = 0;
  /** The configuration is long and nearly always the same text: it stays in the module's memory. */
  let kept = { text: '', at: 0 };

  const write = (text: string): number => {
    const size = wasm.lengthBytesUTF8(text) + 1;
    const at = wasm._malloc(size);
    wasm.stringToUTF8(text, at, size);
    return at;
  };

  const writeConfig = (text: string): number => {
    if (kept.text !== text) {
      if (kept.at) wasm._free(kept.at);
      kept = { text, at: write(text) };
    }
    return kept.at;
  };

  const call = (texts: string[], run: (at: number[]) => number) => {
    try {
      const at = texts.map(write);
      const answer = run(at);
      const text = wasm.UTF8ToString(answer);
      for (const one of [...at, answer]) wasm._free(one);
      const { fail, message, output } = JSON.parse(text);
      if (!fail) return output;
      // This failure has destroyed the executor; it would go on answering nonsense.
      if (/set params/.test(message)) executor = 0;
      throw new Error(`The emulator can't run this: ${message}`);
    } catch (error) {
      if (error instanceof WebAssembly.RuntimeError) {
        wasm = instantiate();
        executor = 0;
        kept = { text: '', at: 0 };
      }
      throw error;
    }
  };

  return {
    transact({ account, message, time, lt }) {
      if (!executor) {
        const at = write(config);
        executor = wasm._create_emulator(at, 0);
        wasm._free(at);
        if (!executor) throw new Error('The emulator refuses this configuration');
      }
      const params = { utime: time, lt: `${lt}`, rand_seed: '', ignore_chksig: false, debug_enabled: false };
      const output = call([account, message, JSON.stringify(params)], ([accountAt, messageAt, paramsAt]) =>
        wasm._emulate_with_emulator(executor, 0, accountAt!, messageAt!, paramsAt!),
      );
      return output.success
        ? { accepted: true, transaction: output.transaction, account: output.shard_account }
        : { accepted: false, exitCode: output.vm_exit_code ?? null, error: output.error };
    },

    get({ code, data, address, method, stack, time, balance, config: seen = config }) {
      const params = {
        code,
        data,
        verbosity: 0,
        libs: '',
        address,
        unixtime: time,
        balance: `${balance}`,
        rand_seed: '0'.repeat(64),
        gas_limit: '1000000',
        method_id: methodId(method),
        debug_enabled: false,
      };
      const output = call([JSON.stringify(params), stack], ([paramsAt, stackAt]) =>
        wasm._run_get_method(paramsAt!, stackAt!, writeConfig(seen)),
      );
      if (!output.success) throw new Error(`The emulator can't run ${method}: ${output.error}`);
      return { exitCode: output.vm_exit_code, stack: output.stack };
    },
  };
}
