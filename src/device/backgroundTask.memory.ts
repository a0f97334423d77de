/**
 * Defining a task only records it; starting copies it into `started`, or does nothing for an
 * unknown name; stopping keeps the definition.
 */
const defined = new Map<string, () => Promise<void>>();
/** The tasks that run from time to time. */
export const started = new Map<string, () => Promise<void>>();

export function defineTask(name: string, run: () => Promise<void>): void {
  defined.set(name, run);
}

export async function startTask(name: string): Promise<void> {
  const run = defined.get(name);
  if (run) started.set(name, run);
}

export async function stopTask(name: string): Promise<void> {
  started.delete(name);
}
