/*
 * Checks when maintenance falls due, how its state is worded and what a request for it says.
 */
import { expect, test } from "vitest";
import { maintenanceHint, maintenanceRequestText, maintenanceStatus } from "./maintenance";

const machine = (serviceIntervalHours: number | null, engineHours: number, lastServiceHours?: number) => ({
  serviceIntervalHours,
  engineHours,
  lastServiceHours,
});

// Without a last service the due point is the next multiple: 1230 / 250 gives 4 whole intervals,
// so 1250. A recorded 0 counts as a service. For an interval of 15, the soon margin of 1.5 rounds
// up to 2.
test.each([
  [machine(250, 1230), 1250, "SOON", "через 20 мото·ч"],
  [machine(250, 1000), 1250, "OK", "через 250 мото·ч"],
  [machine(250, 1200, 900), 1150, "OVERDUE", "перепробег 50 мото·ч"],
  [machine(250, 1250, 1000), 1250, "SOON", "сегодня"],
  [machine(250, 300, 0), 250, "OVERDUE", "перепробег 50 мото·ч"],
  [machine(15, 13), 15, "SOON", "через 2 мото·ч"],
  [machine(2000, 1230.1, 730), 2730, "OK", "через 1 499,9 мото·ч"],
])("%o", (serviced, dueAt, state, hint) => {
  const status = maintenanceStatus(serviced)!;
  expect([status.dueAt, status.state, maintenanceHint(status)]).toEqual([dueAt, state, hint]);
});

test("the words of a maintenance request", () => {
  expect(maintenanceRequestText(machine(250, 12_340))).toEqual({
    title: "Плановое ТО на 12 500 мото·ч",
    description: "ТО по регламенту: интервал 250 мото·ч, сейчас 12 340 мото·ч.",
  });
  // An interval of 0 means no schedule, so no figures appear.
  expect(maintenanceRequestText(machine(0, 12_340))).toEqual({
    title: "Плановое ТО",
    description: "ТО по регламенту.",
  });
});
