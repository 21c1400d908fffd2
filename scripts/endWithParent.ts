// npm starts scripts through a shell, which passes no signal on: when npm is killed, this process has to notice.
const { ppid } = process;
setInterval(() => {
  if (process.ppid !== ppid) process.exit(1);
}, 500).unref();

// These end a process without its exit handlers, unless somebody listens.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.once(signal, () => process.exit(130));
