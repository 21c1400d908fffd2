/*
 * Puts the parts of the onboarding screens side by side with made-up data and just enough state to
 * make them respond. The two word fields and the suggestions share one array of words: typing,
 * submitting and picking a suggestion all go through setWord, while focus decides which word the
 * suggestions are for.
 */
import { useState } from 'react';
import { AutocompleteView } from '@/screens/onboarding/components/AutocompleteView';
import { MnemonicsView } from '@/screens/onboarding/components/MnemonicsView';
import { Slide } from '@/screens/onboarding/components/Slide';
import { VersionRow } from '@/screens/onboarding/components/VersionRow';
import { WordInput } from '@/screens/onboarding/components/WordInput';
import { matchesOf } from '@/screens/onboarding/data/wordsTrie';
import { DeviceProtection } from '@/security/keys/DeviceProtection';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { phrase } from '../../support/phrase';
import { Sample } from './Sample';

const address = new Address(0, new Uint8Array(32).fill(7));

export function Onboarding() {
  const [words, setWords] = useState(['hos', 'hosx']);
  // Index of the field focused last. It isn't cleared on blur, so a tap on a suggestion still
  // knows which word to replace.
  const [focused, setFocused] = useState(0);
  // The wallets below share one address, so the version alone tells them apart. Toggling the
  // chosen row sets the same version again and leaves it chosen.
  const [chosen, setChosen] = useState(WalletVersions.v5R1);
  // Copies the array with one word replaced: setWord(1, 'host') turns hos, hosx into hos, host.
  const setWord = (index: number, word: string) => setWords(words.map((other, at) => (at === index ? word : other)));
  return (
    <>
      <Sample name="Words to write down">
        <MnemonicsView mnemonics={phrase} />
      </Sample>
      <Sample name="Words to type, and what they may become">
        {words.map((word, index) => (
          <WordInput
            // biome-ignore lint/suspicious/noArrayIndexKey: a field is its number.
            key={index}
            index={index}
            value={word}
            setValue={setWord}
            onFocus={setFocused}
            onSubmit={setWord}
          />
        ))}
        <AutocompleteView suggestions={matchesOf(words[focused] ?? '')} onSelected={(word) => setWord(focused, word)} />
      </Sample>
      <Sample name="Wallets of a phrase">
        {Object.values(WalletVersions).map((version) => (
          <VersionRow
            key={version}
            wallet={{ address, version }}
            isChosen={version === chosen}
            onToggle={() => setChosen(version)}
          />
        ))}
      </Sample>
      <Sample name="A page of the welcome">
        <Slide upperNote="A note" title="Title" subtitle="Up to three lines say more." illustration="protected" />
      </Sample>
      <Sample name="What the device's protection is good for">
        <DeviceProtection encryption="face" />
      </Sample>
    </>
  );
}
