/*
 * Builds a large company's thousand sample requests by arithmetic on the index alone, so two runs
 * give the same list. Each short table is read with the index modulo its length, which mixes
 * machines, faults, statuses and engineers. The index also sets age and due, so the order of the
 * array carries the order of time.
 */
import type { RequestType } from "@/model/requests/requestCodes";
import type { SampleRequest } from "./requestSample";

const MACHINES = ["КК-11", "КК-12", "КК-30", "КК-31", "ИСП-1", "ИСП-2"];
/** The first machine has a short history: that of the others takes a busy phone seconds to draw. */
const OLDER_MACHINES = MACHINES.slice(1);
const ENGINEERS = ["engineer", "engineer2", "engineer3", "engineer4"];
const ACTIVE_STATUSES = ["ASSIGNED", "IN_PROGRESS", "DRAFT", "ON_OBJECT", "COMPLETED_BY_ENGINEER"] as const;
const COMMON_FAULTS: [title: string, type: RequestType][] = [
  ["Плановое ТО", "MAINTENANCE"],
  ["Падает давление в гидросистеме", "BREAKDOWN"],
  ["Замена топливных форсунок", "REPAIR"],
  ["Ошибка датчика оборотов", "DIAGNOSTICS"],
  ["Трещина в раме ковша", "WARRANTY"],
  ["Замена шин передней оси", "REPAIR"],
  ["Не работает кондиционер кабины", "REPAIR"],
];

/** A company's long list: 200 requests under way and 800 behind it, the newest first. */
export function factoryRequests(): SampleRequest[] {
  return Array.from({ length: 1000 }, (_, index) => {
    const [title, type] = COMMON_FAULTS[index % COMMON_FAULTS.length]!;
    const active = index < 200;
    // Index 2 falls on DRAFT, the one status that goes without an engineer; index 200 is the first
    // CLOSED one.
    const status = active ? ACTIVE_STATUSES[index % ACTIVE_STATUSES.length]! : "CLOSED";
    const machines = active ? MACHINES : OLDER_MACHINES;
    const engineer = ENGINEERS[index % ENGINEERS.length];
    // Under way, due runs from -6 to 53 and starts again every 60 requests. Behind them due and
    // age add up to 49: index 200 has age 601 and due -552.
    return {
      machine: machines[index % machines.length]!,
      title,
      description: `${title}. Подробности у мастера участка.`,
      type,
      priority: index % 9 === 0 ? "HIGH" : "NORMAL",
      status,
      engineer: status === "DRAFT" ? undefined : `${engineer}@factory.example.com`,
      due: active ? (index % 60) - 6 : 48 - index * 3,
      age: 1 + index * 3,
    };
  });
}
