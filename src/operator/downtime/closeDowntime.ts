import { api } from "@/core/api";
import { at } from "@/core/at";
import { machineOf, whenSent } from "../report/sendReport";
import { reportOutbox } from "../reportOutbox";

/** Ends a downtime: the machine works again. Its reports on the phone have to say so first. */
export const closeDowntime = <Answer>(id: string, user: string | undefined): Promise<Answer> =>
  api(at("downtimes", id, "close"), { method: "POST", body: {}, user });

/** The user's reports that the machine stands may still wait on the phone. They would begin the next downtime. */
export async function tellWorking(user: string, machine: string): Promise<void> {
  await whenSent(machineOf(user, machine));
  await reportOutbox.start();
  const standing = reportOutbox
    .pending()
    .filter(
      ({ userId, equipmentId, machineDown }) => userId === user && equipmentId === machine && machineDown,
    );
  await Promise.all(standing.map((report) => reportOutbox.edit(report, { machineDown: false })));
}
