import type { WebPageProps } from './WebPage';

/** The sandbox keeps the page from taking the app's place. */
export function WebPage({ address, title }: WebPageProps) {
  return <iframe src={address} title={title} sandbox="allow-scripts allow-same-origin" style={fill} />;
}

const fill = { flex: 1, width: '100%', border: 0 };
