/*
 * Shows the pieces of the assistant's chat without a conversation behind them. The answers are raw
 * strings in the markup the bubble reads, Markdown mixed with tags, so what is on view is the
 * parsing as much as the look. Each answer is listed under its sample's name and drawn as a
 * message of the bot, while one message of the user carries similar markup for comparison. The
 * connection strip and the input are shown in both of their states.
 */
import { AIChatMessageBubble } from '@/screens/chat/components/AIChatMessageBubble';
import { AIChatWelcome } from '@/screens/chat/components/AIChatWelcome';
import { ChatInput } from '@/screens/chat/components/ChatInput';
import { ConnectionStrip } from '@/screens/chat/components/ConnectionStrip';
import { PulsingDot } from '@/screens/chat/components/dots';
import { ScrollDownButton } from '@/screens/chat/components/ScrollDownButton';
import { Sample } from './Sample';

const nothing = () => {};
/**
 * One fixed moment for the messages and transactions, so that they don't change with the clock.
 */
const timestamp = '2025-03-04T09:41:00Z';
/**
 * Fills in what the card transactions have in common and leaves category, amount and merchant to
 * the caller. The attributes go into the tag as they are, with no escaping, so a value must not
 * contain a double quote.
 */
const tx = (attributes: string) => `<tx type="nuvela" id="1" currency="EUR" date="${timestamp}" ${attributes}/>`;

/**
 * The keys serve as sample titles and React keys, so they have to differ, and the samples appear
 * in the order written here. The transactions are joined without a separator, which leaves no text
 * between the tags. The last of them is written out by hand because it has a hash in place of a
 * card transaction's type and id: 16 characters repeated 4 times, 64 hex digits in all.
 */
const answers = {
  'Headings, bold words and a sticker':
    '# One\n## Two\n### Three\nPlain and **bold** words.<sticker name="veskar_good"/>',
  'An answer that is being thought of': '<loader/>',
  Transactions: [
    tx('category="PURCHASE" amount="1234.5" merchant="A shop with a very long name" merchantCategory="shopping"'),
    tx('category="PURCHASE_REVERSAL" amount="6" merchant="Paper & Ink" merchantCategory="purchase_reversal"'),
    tx('category="DEPOSIT" amount="20" title="Top up" merchantCategory="deposit"'),
    tx('category="WITHDRAWAL" amount="20" title="Cash" merchantCategory="withdrawal"'),
    tx('category="OTHER" merchantCategory="other"'),
    `<tx amount="2" currency="reza" hash="${'0123456789abcdef'.repeat(4)}"/>`,
  ].join(''),
  'A row, buttons and chips': `Where to?<nav title="Primary currency"/>
    <button title="Plain"/><button title="External" icon="external"/><button title="Download" icon="download"/>
    <chips><chip title="Spending"/><chip title="Stickers"/><chip title="Something longer"/></chips>`,
};

const Bubble = ({ text, isBot }: { text: string; isBot: boolean }) => (
  <AIChatMessageBubble message={{ text, isBot, timestamp }} isTab onChipPress={nothing} />
);

/**
 * Cancels 16 of space on each side and the gap between children, so the chat parts set their own
 * margins.
 */
const edgeToEdge = { marginHorizontal: -16, gap: 0 };

export function Chat() {
  return (
    <>
      <Sample name="Greeting, and a question whose tag stays text" style={edgeToEdge}>
        <AIChatWelcome />
        <Bubble text="**Please** show <loader/>" isBot={false} />
      </Sample>
      {Object.entries(answers).map(([name, text]) => (
        <Sample key={name} name={name} style={edgeToEdge}>
          <Bubble text={text} isBot />
        </Sample>
      ))}
      <Sample name="Waiting for an answer; the way down while one streams" style={{ height: 72 }}>
        <PulsingDot />
        <ScrollDownButton isStreaming onPress={nothing} />
      </Sample>
      <Sample name="Not connected; the input, open and locked" style={edgeToEdge}>
        <ConnectionStrip isConnecting connect={nothing} />
        <ConnectionStrip isConnecting={false} connect={nothing} />
        <ChatInput isOpen onSend={() => true} onFocus={nothing} />
        <ChatInput isOpen={false} onSend={() => true} onFocus={nothing} />
      </Sample>
    </>
  );
}
