/** A known service whose picture stands in place of the avatar drawn from an address. */
export type ForcedAvatarType = 'nuvela' | 'changelly' | 'postcash' | 'cashback' | 'dedust';
