import { catalogue } from '../browser/catalogue';
import { drawings } from '../browser/drawings';
import { listedPages } from '../browser/listings';
import { sampleNotesSite } from '../browser/sampleNotes';
import { search } from '../browser/search';
import { cardApi } from '../card/api';
import { cardControls } from '../card/controls';
import { cardSite } from '../card/site';
import { chat } from '../chat/chat';
import { buyPage, exchangeSite, swapPage } from '../exchange/pages';
import { exchangeRelay } from '../exchange/relay';
import { faults } from '../faults';
import { hardware } from '../hardware/hardware';
import { testSites } from '../pages/testSites';
import { solanaApi } from '../solana/api';
import { solanaRpc } from '../solana/rpc';
import { solanaShop } from '../solana/shop';
import { indexer } from '../staking/indexer';
import { dedustSite, ethenaSite } from '../staking/pages';
import { pools } from '../staking/pools';
import { steering } from '../steering';
import { tonControls } from '../ton/controls';
import { bridge } from '../tonconnect/bridge';
import { verifier } from '../tonconnect/verifier';
import { webApp } from '../tonconnect/webApp';
import { addresses } from './addresses';
import { blockStream } from './blockStream';
import { cardInvites } from './cardInvites';
import { connect } from './connect';
import { documentService } from './documents';
import { errorReports } from './errorReports';
import { gasless } from './gasless';
import { hints } from './hints';
import { history } from './history';
import { jettons } from './jettons';
import { nfts } from './nfts';
import { outsidePages } from './outsidePages';
import { pictures } from './pictures';
import { prices } from './prices';
import { promo, promoPage } from './promo';
import { protect } from './protect';
import { push } from './push';
import { staking } from './staking';
import { storage } from './storage';
import { tonApi } from './tonApi';
import { walletRequests } from './walletRequests';
import { website } from './website';

/** Every outside party of the local network. */
export const services = [
  steering,
  faults,
  tonControls,
  tonApi,
  blockStream,
  documentService,
  storage,
  push,
  connect,
  bridge,
  verifier,
  webApp,
  protect,
  jettons,
  hints,
  history,
  pictures,
  prices,
  gasless,
  pools,
  staking,
  indexer,
  dedustSite,
  ethenaSite,
  addresses,
  nfts,
  solanaRpc,
  solanaApi,
  solanaShop,
  exchangeRelay,
  exchangeSite,
  buyPage,
  swapPage,
  errorReports,
  walletRequests,
  promo,
  promoPage,
  cardInvites,
  chat,
  catalogue,
  drawings,
  listedPages,
  search,
  sampleNotesSite,
  outsidePages,
  website,
  hardware,
  testSites,
  cardApi,
  cardControls,
  cardSite,
] as const;
