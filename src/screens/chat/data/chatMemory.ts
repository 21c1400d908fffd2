import { z } from 'zod';
import { readJson, storage } from '@/core/stores/storage';
import { type AIChatMessage, messageSchema } from './events';

type Kind = 'session' | 'history' | 'pending';

/** A chat works without its store. */
function quietly<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}

/** What the device remembers of a user's conversation: its session, its messages and the last sent text. */
export function chatMemory(userId: string, isOn: boolean) {
  const keyOf = (kind: Kind) => `ai_chat_${kind}_${userId}`;
  const whileOn = <T>(use: () => T) => (isOn ? quietly(use) : undefined);
  return {
    text: (kind: 'session' | 'pending') => whileOn(() => storage.getString(keyOf(kind))),
    history: () => whileOn(() => readJson(storage, keyOf('history'), z.array(messageSchema))),
    keep: (kind: Kind, value: string | readonly AIChatMessage[]) =>
      whileOn(() => storage.set(keyOf(kind), typeof value === 'string' ? value : JSON.stringify(value))),
    forget: (kind: Kind) => quietly(() => storage.delete(keyOf(kind))),
  };
}
