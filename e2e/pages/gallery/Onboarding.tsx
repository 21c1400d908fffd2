import { MnemonicsView } from '@/screens/onboarding/components/MnemonicsView';
import { Slide } from '@/screens/onboarding/components/Slide';
import { DeviceProtection } from '@/security/DeviceProtection';
import { phrase } from '../../device';
import { Sample } from './Sample';

export function Onboarding() {
  return (
    <>
      <Sample name="Words to write down">
        <MnemonicsView mnemonics={phrase} />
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
