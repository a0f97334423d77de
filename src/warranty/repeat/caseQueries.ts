import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Query } from "@/core/readNow";
import type {
  RepeatWarrantyCase,
  WarrantyCase,
  WarrantyInboxItem,
  WarrantyWindow,
} from "@/model/warranty/repeatRecords";

/** The cases that customers have brought back to the service. */
export const warrantyInbox = (onlyOverdue: boolean) =>
  read<WarrantyInboxItem[]>(["requests", "warranty-inbox", onlyOverdue], at("requests", "warranty-inbox"), {
    query: onlyOverdue ? { overdue: "1" } : {},
  });

/** The case as the customer follows it on his repeat request. */
export const repeatWarranty = (requestId: string) =>
  read<RepeatWarrantyCase>(
    ["requests", "repeat-warranty", requestId],
    at("requests", requestId, "repeat-warranty"),
  );

/** Where a side reads its case. */
export interface CaseSource<Data> {
  /** What stands on the screen. */
  shown: Query<Data>;
  /** Holds the case also when a change takes it off the screen. */
  all: Query<Data>;
  caseIn(data: Data): WarrantyCase | undefined;
}

export const inboxCase = (id: string, onlyOverdue: boolean): CaseSource<WarrantyInboxItem[]> => ({
  shown: warrantyInbox(onlyOverdue),
  all: warrantyInbox(false),
  caseIn: (items) => items.find((item) => item.id === id),
});

export const customerCase = (requestId: string): CaseSource<RepeatWarrantyCase> => ({
  shown: repeatWarranty(requestId),
  all: repeatWarranty(requestId),
  caseIn: (data) => data,
});

/** Whose free windows are looked for, from which day on. */
export interface WindowSearch {
  assigneeId: string;
  from: string;
}

/** The free windows of the next two weeks. */
export const warrantyWindows = (planPath: string, search: WindowSearch | null) =>
  read<WarrantyWindow[]>(
    ["requests", "warranty-windows", planPath, search?.assigneeId, search?.from],
    planPath + at("windows"),
    { query: { ...search }, enabled: search !== null, retry: false },
  );
