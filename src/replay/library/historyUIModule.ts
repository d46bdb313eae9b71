import { mountLibrary } from './mountLibrary';

export const OrvaneRiVoHistoryUI = { mount: mountLibrary };
