/*
 * Builds the page-side text of the main button, status bar, toaster and emitter globals. Their
 * members post a named message and return nothing; only the main button hears back, through
 * __response. Its callbacks stay in the page under rising ids, and a press arrives without data,
 * so the last key is taken. Whole-number keys are listed in ascending order: with 0, 1 and 2 kept
 * and 2 taken off, a press runs 1.
 */
import type { EdgeInsets } from 'react-native-safe-area-context';
import { toScriptLiteral } from '@/tonconnect/pageScript';
import { defineGlobal } from './defineGlobal';

// What any page of a view may use. Pages know the availability members by these spellings.

/** A press runs the newest callback that is still kept. */
export const mainButtonAPI = defineGlobal(
  'main-button',
  `
  var nextId = 0;
  var callbacks = Object.create(null);
  return {
    __MAIN_BUTTON_AVAILIBLE: true,
    setText: function (text) { post('main-button.setText', { text: text }); },
    setParams: function (params) { post('main-button.setParams', params); },
    show: function () { post('main-button.show'); },
    hide: function () { post('main-button.hide'); },
    enable: function () { post('main-button.enable'); },
    disable: function () { post('main-button.disable'); },
    showProgress: function (leaveActive) { post('main-button.showProgress', { leaveActive: leaveActive }); },
    hideProgress: function () { post('main-button.hideProgress'); },
    onClick: function (callback) {
      var id = (callback.uniqueId = nextId++);
      callbacks[id] = callback;
      post('main-button.onClick', undefined, id);
    },
    offClick: function (callback) {
      var id = callback && typeof callback.uniqueId === 'number' ? callback.uniqueId : nextId;
      delete callbacks[id];
      post('main-button.offClick', undefined, id);
    },
    __response: function (answer) {
      var named = answer && answer.data && callbacks[answer.id];
      if (named) return void named(answer.data);
      var newest = callbacks[Object.keys(callbacks).pop()];
      if (newest) newest();
    },
  };`,
);

/**
 * The insets are written in when the script is built, so the page sees those of that moment.
 * Object.freeze reaches one level only, which is why the inner objects are frozen by themselves.
 */
export const statusBarAPI = ({ top, bottom, left, right }: EdgeInsets): string =>
  defineGlobal(
    'status-bar',
    `
  return {
    __STATUS_BAR_AVAILIBLE: true,
    safeArea: Object.freeze(${toScriptLiteral({ top, bottom, left, right })}),
    statusBar: Object.freeze({
      setStatusBarStyle: function (style) { post('status-bar.setStatusBarStyle', [style]); },
      setStatusBarBackgroundColor: function (color) { post('status-bar.setStatusBarBackgroundColor', [color]); },
    }),
  };`,
  );

/**
 * Props cross as JSON, so a function among them is dropped on the way.
 */
export const toasterAPI = defineGlobal(
  'toaster',
  `
  return {
    __TOASTER_AVAILIBLE: true,
    show: function (props) { post('toaster.show', props); },
    push: function (props) { post('toaster.push', props); },
    pop: function () { post('toaster.pop'); },
    clear: function () { post('toaster.clear'); },
  };`,
);

/**
 * The name has no part after a dot, and processEmitterMessage takes the event only as non-empty
 * text.
 */
export const emitterAPI = defineGlobal(
  'dapp-emitter',
  `
  return {
    __EMITTER_READY: true,
    transferEvent: function (event) { post('dapp-emitter', { event: event }); },
  };`,
);
