import type { ServerPhoto } from "@/media/PhotoViewer";
import type { FleetSubstitutionEvent } from "@/model/fleet/machineBodies";

/** The machines that work, or worked, in place of one that stands. */
export interface FleetSubstitutions {
  /** The downtime that still runs; without one there is nothing to substitute. */
  downtimeId: string | null;
  editable: boolean;
  /** Working machines of the same type. */
  candidates: { id: string; number: string }[];
  sites: { id: string; name: string }[];
  substitutions: Substitution[];
}

export interface Substitution {
  id: string;
  /** The substitute. */
  equipmentId: string;
  equipment: string;
  site: string;
  startsAt: string;
  endsAt: string;
  cancelledAt: string | null;
  /** In force. */
  active: boolean;
  /** Its operator has received it, and returned it. */
  events: (FleetSubstitutionEvent & { at: string; operatorName: string; photo: ServerPhoto })[];
}
