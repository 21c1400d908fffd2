import { Fragment } from 'react';

/** For a list that measures its rows. On phones a covered screen keeps its layout, so there is nothing to do. */
export const StillWhileHidden = Fragment;

/** The list's `renderScrollComponent`. */
export const renderStillScroll = undefined;
