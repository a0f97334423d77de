import * as BackgroundTask from "expo-background-task";
import * as TaskManager from "expo-task-manager";

/**
 * Says what a background task does. Only for modules that the entry loads: the system starts the script for the task
 * alone, without any screen.
 */
export function defineTask(name: string, run: () => Promise<void>): void {
  TaskManager.defineTask(name, () =>
    run().then(
      () => BackgroundTask.BackgroundTaskResult.Success,
      () => BackgroundTask.BackgroundTaskResult.Failed,
    ),
  );
}

/** Has the system run the task from time to time, also while the app is closed. */
export async function startTask(name: string, leastMinutes: number): Promise<void> {
  if (await TaskManager.isTaskRegisteredAsync(name)) return;
  await BackgroundTask.registerTaskAsync(name, { minimumInterval: leastMinutes });
}

export async function stopTask(name: string): Promise<void> {
  if (await TaskManager.isTaskRegisteredAsync(name)) await BackgroundTask.unregisterTaskAsync(name);
}
