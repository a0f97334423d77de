import { started } from "./backgroundTask.memory";

export { defineTask, startTask, stopTask } from "./backgroundTask.memory";

// A browser runs nothing for a closed page: whoever tries the app out calls this in the console.
Object.assign(globalThis, {
  runBackgroundTasks: () => Promise.all([...started.values()].map((run) => run())),
});
