import type { Address } from '@/ton/address';

/** Reads each address once, however often it is asked about. */
export function onceEach<Answer>(read: (address: Address) => Promise<Answer>) {
  const answers = new Map<string, Promise<Answer>>();
  return (address: Address): Promise<Answer> => {
    const key = address.toRawString();
    const answer = answers.get(key) ?? read(address);
    answers.set(key, answer);
    return answer;
  };
}
