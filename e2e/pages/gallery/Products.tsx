/*
 * Shows the product row and the connection request parts in their variants: with and without a
 * picture, with text or an amount as value, chosen, loading and disabled. It holds no state and
 * the handlers do nothing, so a press changes no data here.
 */
import { ButtonPair } from '@/screens/tonconnect/components/ButtonPair';
import { ConnectPictures } from '@/screens/tonconnect/components/ConnectPictures';
import { DappRequestButton } from '@/screens/tonconnect/components/DappRequestButton';
import { ProductButton } from '@/ui/assets/ProductButton';
import { Icon } from '@/ui/icons/Icon';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

/**
 * Fits Icon to the icon prop of ProductButton by turning a width into a size. The iconProps below
 * bring just the width, 24, and leave the colour to ProductButton.
 */
const Tick = ({ width, color }: { width: number; color: string }) => <Icon name="check" size={width} color={color} />;

/**
 * Amounts are bigints in the smallest unit: -2_500_000n with 6 decimals stands for -2.5 BEAN. The
 * reward names no decimals and so relies on the component's default.
 */
export function Products() {
  return (
    <>
      <Sample name="ProductButton">
        <ProductButton name="Coffee Club" subtitle="Beans for every morning" image={samplePicture} extension known />
        <ProductButton name="A reward with a very long name" subtitle="Today" value={1_250_000_000n} />
        <ProductButton
          name="Spent"
          value={-2_500_000n}
          decimals={6}
          symbol="BEAN"
          icon={Tick}
          iconProps={{ width: 24 }}
        />
        <ProductButton name="Chosen" value="Free" image={samplePicture} selectable isSelected />
      </Sample>
      <Sample name="ConnectPictures">
        <ConnectPictures src={samplePicture} />
        <ConnectPictures />
      </Sample>
      <Sample name="ButtonPair">
        <ButtonPair title="Connect" onCancel={() => {}} />
        <ButtonPair title="Connect" loading disabled />
      </Sample>
      <Sample name="DappRequestButton">
        <DappRequestButton
          title="Transaction requested"
          name="Coffee Club"
          image={samplePicture}
          domain="coffee.example"
          onPress={() => {}}
        />
      </Sample>
    </>
  );
}
