import type { ProductsListParams } from '../screenActions';

/** How many rows a section shows, and the list that has them all. */
export interface LimitConfig {
  maxItems: number;
  fullList: ProductsListParams;
}
