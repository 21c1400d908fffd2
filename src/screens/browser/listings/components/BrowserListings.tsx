/*
 * Joins the listings it is given with those from `useNuvelaBrowserListings`, and shows the result
 * as a carousel above the groups, all in one scrolling pane.
 */
import { StyleSheet } from 'react-native';
import { type PaneProps, PaneScroll } from '../../components/PaneScroll';
import { arrangeListings } from '../data/arrangeListings';
import type { BrowserListing } from '../data/listings';
import { useNuvelaBrowserListings } from '../data/useListings';
import { useOpenListing } from '../data/useOpenListing';
import { BrowserBanners } from './BrowserBanners';
import { BrowserCategory } from './BrowserCategory';

interface BrowserListingsProps extends PaneProps {
  listings: readonly BrowserListing[];
  /**
   * Matters to the carousel alone, which moves by itself only while this is true.
   */
  isShown: boolean;
}

/** The pane "For you". */
export function BrowserListings({ listings, isShown, onScroll }: BrowserListingsProps) {
  // Shared by banners and rows, which tell it where the press came from.
  const open = useOpenListing();
  // Without banners the carousel is left out altogether, so no empty gap stays above the first
  // group.
  const { banners, groups } = arrangeListings(listings, useNuvelaBrowserListings());
  return (
    <PaneScroll onScroll={onScroll} style={styles.content}>
      {banners.length > 0 ? <BrowserBanners banners={banners} isShown={isShown} onOpen={open} /> : null}
      {groups.map((group) => (
        <BrowserCategory key={group.id} category={group} onOpen={open} />
      ))}
    </PaneScroll>
  );
}

const styles = StyleSheet.create({ content: { gap: 20 } });
