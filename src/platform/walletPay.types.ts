export interface PaymentCard {
  holder: string;
  /** The last four. */
  digits: string;
  /** What Apple's wallet calls it. */
  description: string;
}

interface GoogleCard {
  network: string;
  opaquePaymentCard: string;
  userAddress: {
    name: string;
    addressOne: string;
    addressTwo?: string;
    administrativeArea: string;
    locality: string;
    countryCode: string;
    postalCode: string;
    phoneNumber: string;
  };
}

interface ApplePass {
  encryptedPassData: string;
  activationData: string;
  ephemeralPublicKey: string;
}

/** A phone takes a card only from its issuer, encrypted for that phone. */
export interface CardIssuer {
  forGoogle(wallet: { deviceId: string; walletAccountId: string }): Promise<GoogleCard>;
  /** "visa" or "mastercard": Apple's window has to know before it opens. */
  networkForApple(): Promise<string>;
  forApple(challenge: { nonce: string; nonceSignature: string; certificates: string[] }): Promise<ApplePass>;
}

/** The phone's own wallet of payment cards. In a build without it, every answer is false. */
export interface WalletPay {
  isAvailable(): Promise<boolean>;
  hasCard(digits: string): Promise<boolean>;
  /** Shows the system's window. False when the user gives up. */
  addCard(card: PaymentCard, issuer: CardIssuer): Promise<boolean>;
  /** An item of the keychain that needs no prompt. It outlives the app's own stores. */
  readItem(name: string): Promise<string | null>;
  /** Null deletes it. */
  writeItem(name: string, text: string | null): Promise<void>;
}
