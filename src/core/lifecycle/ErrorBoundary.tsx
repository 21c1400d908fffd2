import { Component, type ReactNode } from 'react';
import { captureError } from '../log';

interface ErrorBoundaryProps {
  /** For the error log: area and step, joined by a colon. */
  place: string;
  /** Stands in for the children once they have raised an error. `retry` draws them anew. */
  fallback: (error: unknown, retry: () => void) => ReactNode;
  children: ReactNode;
}

interface State {
  failure: { error: unknown } | null;
}

/** Logs an error that is raised while its children are drawn, and keeps it from taking down what is around them. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, State> {
  override state: State = { failure: null };

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown): void {
    captureError(error, this.props.place);
  }

  override render(): ReactNode {
    const { failure } = this.state;
    return failure ? this.props.fallback(failure.error, () => this.setState({ failure: null })) : this.props.children;
  }
}
