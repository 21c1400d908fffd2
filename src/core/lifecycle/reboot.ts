import { createContext, useContext } from 'react';

/** Builds everything below the root anew while the process runs on. Outside the root it does nothing. */
export const RebootContext = createContext<() => void>(() => {});

export const useReboot = () => useContext(RebootContext);
