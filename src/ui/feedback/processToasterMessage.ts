import { z } from 'zod';
import { ToastDuration, type Toaster } from './toastStack';

const toastSchema = z.object({
  // A longer one would cover the screen.
  message: z.string().transform((text) => text.slice(0, 300)),
  type: z.enum(['warning', 'default', 'error', 'success']),
  duration: z.literal(Object.values(ToastDuration)).optional(),
  marginBottom: z.number().optional(),
});

const messageSchema = z.object({
  data: z.object({ name: z.string().startsWith('toaster.'), args: z.unknown().optional() }),
});

/** Does what a web page asks of the toasts of its screen. Answers whether it did. */
export function processToasterMessage(message: unknown, toaster: Toaster): boolean {
  const request = messageSchema.safeParse(message).data?.data;
  const action = request?.name.split('.')[1];
  if (action === 'clear' || action === 'pop') {
    toaster[action]();
    return true;
  }
  const toast = toastSchema.safeParse(request?.args).data;
  if (!toast || (action !== 'show' && action !== 'push')) return false;
  toaster[action](toast);
  return true;
}
