// Where the default store keeps the application key, which seals every recovery phrase.
export const storageKindKey = 'ton-storage-kind';
export const bypassEncryptionKey = 'ton-bypass-encryption';
export const storageRefKey = 'ton-storage-ref';
export const passcodeSaltKey = 'ton-storage-passcode-nacl';
/** Followed by the storage reference. */
export const passcodeEncKey = 'ton-storage-passcode-enc-key-';
export const passcodeLengthKey = 'passcode-length';
