import { createNavigationContainerRef, type ParamListBase } from '@react-navigation/native';

/** For code outside screens. The root attaches it at every mount. */
export const navigationRef = createNavigationContainerRef<ParamListBase>();
