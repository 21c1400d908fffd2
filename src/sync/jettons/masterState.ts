import type { JettonFull } from './hintsFull';
import type { JettonMasterContent } from './masterContent';
import type { JettonViewModel } from './useJetton';

/** A jetton's master as screens show it, whether it comes from the master's own content or from a list of jettons. */
export type JettonMasterState = JettonMasterContent;

export const mapJettonToMasterState = (jetton: JettonViewModel, testOnly: boolean): JettonMasterState => ({
  address: jetton.master.toString({ testOnly }),
  symbol: jetton.symbol,
  name: jetton.name,
  description: jetton.description,
  decimals: jetton.decimals,
  originalImage: jetton.icon,
  image: jetton.icon ? { preview256: jetton.icon, blurhash: '' } : null,
});

export const mapJettonFullToMasterState = ({ jetton }: Pick<JettonFull, 'jetton'>): JettonMasterState => ({
  address: jetton.address,
  symbol: jetton.symbol,
  name: jetton.name,
  decimals: jetton.decimals,
  originalImage: jetton.image,
});
