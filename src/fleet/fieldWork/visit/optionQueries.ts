import { at } from "@/core/at";
import { read } from "@/core/read";
import { fieldWorkPath } from "../queries";
import type { VisitWindow } from "./windowRules";

/** An engineer who could go instead, with his other requests on that day. */
interface BackupEngineer {
  engineerId: string;
  fullName: string;
  busyCount: number;
  requests: { id: string; number: string; title: string }[];
}

/** A window in which the engineer is free and his permits are valid. */
export interface VisitOption extends VisitWindow {
  /** Given where those of colleagues were asked for. */
  backup?: BackupEngineer;
}

export interface OptionSearch {
  from?: string;
  minutes?: number;
  backup?: "1";
  /** Each press is a search of its own. */
  press: number;
}

export const visitOptions = (requestId: string, search: OptionSearch | null) => {
  const { press, ...query } = search ?? { press: 0 };
  return read<VisitOption[]>(
    ["visit-options", requestId, search],
    fieldWorkPath(requestId) + at("visit-options"),
    {
      query,
      enabled: search !== null,
      retry: false,
      // What the user chooses from must not change under his finger.
      staleTime: Number.POSITIVE_INFINITY,
      gcTime: 0,
    },
  );
};
