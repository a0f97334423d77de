import { Lines } from "@/ui/Lines";
import type { WarrantyVisit } from "../warrantyVisit";
import { deadlineLine } from "./visitRules";

/** Whose answer a visit awaits, and until when. */
export const VisitDeadline = ({ visit }: { visit: WarrantyVisit }) => <Lines of={[deadlineLine(visit)]} />;
