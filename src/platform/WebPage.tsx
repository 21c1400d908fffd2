import WebView from 'react-native-webview';

export interface WebPageProps {
  address: string;
  /** What a screen reader calls it. */
  title: string;
}

/** A page to read. The app and the page don't talk to each other. Fills its parent. */
export function WebPage({ address, title }: WebPageProps) {
  return <WebView source={{ uri: address }} accessibilityLabel={title} style={{ backgroundColor: 'transparent' }} />;
}
