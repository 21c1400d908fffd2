/*
 * The table of nominator pools, with a name, a logo and a family for each. The key of an entry
 * finds the pool's address in the settings, and the family selects the page it links to.
 */
import { logos } from '@/core/money/logos';
import type { Picture } from '@/platform/picture';

interface NominatorPool {
  name: string;
  requireSource: Picture;
  /**
   * Each value is also a key of `StakingPoolLink`, so a new family needs a page there.
   */
  family: 'Nominators' | 'Team' | 'Club' | 'Zadaduriz';
  restricted?: true;
}

/**
 * As a `const` it has the literal type `true`, which the optional field demands.
 */
const restricted = true;

/** By the names under which the settings list their addresses, in the order in which screens list them. */
export const nominatorPools: Record<string, NominatorPool> = {
  nominators1: { name: 'Nominators 1', requireSource: logos.Img_Nominators, family: 'Nominators' },
  nominators2: { name: 'Nominators 2', requireSource: logos.Img_Nominators, family: 'Nominators' },
  team1: { name: 'Team 1', requireSource: logos.Img_Team1, family: 'Team', restricted },
  team2: { name: 'Team 2', requireSource: logos.Img_Team2, family: 'Team', restricted },
  club1: { name: 'Club 1', requireSource: logos.Img_Club1, family: 'Club', restricted },
  club2: { name: 'Club 2', requireSource: logos.Img_Club2, family: 'Club', restricted },
  zadaduriz1: { name: 'Zadaduriz 1', requireSource: logos.Img_Zadaduriz1, family: 'Zadaduriz' },
  zadaduriz2: { name: 'Zadaduriz 2', requireSource: logos.Img_Zadaduriz2, family: 'Zadaduriz' },
};
