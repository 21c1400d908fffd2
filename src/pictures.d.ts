/**
 * Types .png and .webp imports; a top-level import would turn these declarations into
 * augmentations.
 */
declare module '*.png' {
  const picture: import('./platform/picture').Picture;
  export default picture;
}
declare module '*.webp' {
  const picture: import('./platform/picture').Picture;
  export default picture;
}
