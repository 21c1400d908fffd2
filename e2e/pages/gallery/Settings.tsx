/*
 * Shows pieces of the settings screens: a warning, selectable choices, contacts and an empty-list
 * introduction. Just the choices respond to a press; the contacts share one made-up address and a
 * handler that does nothing.
 */
import { useState } from 'react';
import { t } from '@/i18n/t';
import { AttentionCard } from '@/screens/settings/components/AttentionCard';
import { ChooserRow } from '@/screens/settings/components/ChooserRow';
import { Introduction } from '@/screens/settings/components/Introduction';
import { PartyRow } from '@/screens/settings/contacts/components/PartyRow';
import { Address } from '@/ton/address';
import { Sample } from './Sample';

const address = new Address(0, new Uint8Array(32).fill(7));
const nothing = () => {};

export function Settings() {
  // One boolean stands for two exclusive choices, so exactly one row is selected at a time.
  // Pressing the selected row sets the same value and changes nothing.
  const [isFirst, setFirst] = useState(true);
  return (
    <>
      <Sample name="Attention">
        <AttentionCard message={t('logout.logoutDescription')} />
      </Sample>
      <Sample name="Choices">
        <ChooserRow title="USD ($)" subtitle="U.S. Dollar" selected={isFirst} onPress={() => setFirst(true)} />
        <ChooserRow title="English" selected={!isFirst} onPress={() => setFirst(false)} fades />
      </Sample>
      <Sample name="Somebody in a list">
        <PartyRow address={address} title="Anna" subtitle="EQAH...B6DT" onPress={nothing} />
        <PartyRow address={address} title="EQAH...B6DT" isSpam onPress={nothing} />
      </Sample>
      <Sample name="Introduction">
        <Introduction scene="spam" sceneSize={140} title="Nothing here" text="And how something gets here" />
      </Sample>
    </>
  );
}
