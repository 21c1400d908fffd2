/*
 * Answers the questions about the device's owner from the record that `getEnrolled` reads anew at
 * each call, so a change to it counts at once. Only `confirmOwner` puts a question to a person.
 * Face permission is always granted here.
 */
import { askOwner } from './browserDevice/askOwner';
import { getEnrolled } from './browserDevice/enrolled';
import type { AuthenticationKind, EnrolledLevel, FacePermission } from './deviceAuth';

export const getAuthenticationKinds = async (): Promise<AuthenticationKind[]> => [...getEnrolled().types];

export const getEnrolledLevel = async (): Promise<EnrolledLevel> => getEnrolled().enrolled;

export async function confirmOwner(): Promise<'confirmed' | 'notEnrolled' | 'refused'> {
  if (getEnrolled().enrolled === 'none') return 'notEnrolled';
  const answer = await askOwner('The app wants to know that you are this device’s owner.', [
    'confirmed',
    'cancelled',
    'lockedOut',
  ]);
  // A cancelled question and a locked-out one both end as 'refused': callers learn no more.
  return answer === 'confirmed' ? 'confirmed' : 'refused';
}

export const getFacePermission = async (): Promise<FacePermission> => 'granted';

export const requestFacePermission = getFacePermission;

export async function openAppSettings(): Promise<void> {}

export const isPhysicalDevice = true;
