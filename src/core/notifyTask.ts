/*
 * Ties the background check to its task name as soon as the module is loaded, so importing it is
 * enough.
 */
import { defineTask } from "@/device/backgroundTask";
import { NOTIFY_TASK, runBackgroundCheck } from "./notifyCheck";

defineTask(NOTIFY_TASK, () => runBackgroundCheck());
