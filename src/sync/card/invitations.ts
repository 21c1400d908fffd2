import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';

// The ids of the last invite link and of the last partner's link. They outlive an enrolment and a network switch.

export const getInviteId = () => sharedStoragePersistence.getString('inviteId');
export const storeInviteId = (id: string): void => storeIfRoom(sharedStoragePersistence, 'inviteId', id);

export const getInvitationId = () => sharedStoragePersistence.getString('invitationId');
export const storeInvitationId = (id: string): void => storeIfRoom(sharedStoragePersistence, 'invitationId', id);

export const isDogsInvShownKey = 'isDogsInvShown';

/** Whether the partner's invitation screen has been shown. */
export const getDogsInvShown = (): boolean => storage.getBoolean(isDogsInvShownKey) ?? false;
export const setDogsInvShown = (isShown: boolean): void => storeIfRoom(storage, isDogsInvShownKey, isShown);
