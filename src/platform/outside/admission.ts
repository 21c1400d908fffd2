export interface OutsideAdmission {
  supportChat: { appId: string; apiKey: string };
  /** A library failed, and no caller waits to hear of it. */
  onFault(error: unknown, place: string): void;
}

let admission: OutsideAdmission | undefined;

/** Until this is called, a phone starts no outside service and sends none anything. A local build never calls it. */
export function admitOutsideServices(given: OutsideAdmission): void {
  admission = given;
}

export const getAdmission = (): OutsideAdmission | undefined => admission;
