import type { ServerPhoto } from "@/media/PhotoViewer";

/** A repair of a machine that broke again, or the repair that followed. */
export interface FleetRepeatRepair {
  /** Of the request. */
  id: string;
  number: string;
  closedAt: string | null;
  /** The repair after which the fault came back. */
  previous: { id: string; number: string; hoursAfter: number } | null;
  symptom: string;
  /** What was done; may be empty. */
  works: string;
  photos: ServerPhoto[];
  /** The operators' reports that the fault is back after this repair. */
  repeats: RepeatReport[];
}

export interface RepeatReport {
  id: string;
  hoursAfter: number;
  at: string;
  description: string;
  photos: ServerPhoto[];
}
