export interface OutsideCall {
  service: 'analytics' | 'attribution' | 'marketing' | 'minimizer' | 'notifications' | 'supportChat';
  name: string;
  args: unknown[];
}

const LIMIT = 500;

/** The newest calls that the web twins of outside services got, oldest first. Tests and test pages read them. */
export const outsideCalls: OutsideCall[] = [];

export const recorder =
  (service: OutsideCall['service']) =>
  (name: string, ...args: unknown[]): void => {
    outsideCalls.push({ service, name, args });
    if (outsideCalls.length > LIMIT) outsideCalls.shift();
  };
