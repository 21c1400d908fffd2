/*
 * Registers App as the root component, after setUp has run: imports are evaluated in order, so
 * setUp's side effects come before App's modules load.
 */
import { registerRootComponent } from 'expo';
import './setUp';
import { App } from './App';

registerRootComponent(App);
