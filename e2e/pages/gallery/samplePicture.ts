/** A picture under a link, without a server. */
export const samplePicture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="72" height="72"><path fill="#00BE80" d="M0 0h72v72H0z"/><circle cx="36" cy="36" r="16" fill="#fff"/></svg>',
)}`;
