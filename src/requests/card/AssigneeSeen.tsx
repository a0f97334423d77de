import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { companySettings } from "@/company/queries";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { Row } from "@/ui/Row";
import { assigneeSeenLabel } from "../assigneeSeen";

/** Whether the engineer has opened his assignment, as it stood when the card was opened. */
export function AssigneeSeen({ request }: { request: RequestDetail }) {
  const [openedAt] = useState(() => new Date());
  const { data: company } = useQuery(companySettings());
  const seen = assigneeSeenLabel(request, openedAt, company?.assignNudgeMinutes);
  if (!seen) return null;
  return <Row label="Назначение" value={seen.text} tone={seen.late ? "crit" : undefined} />;
}
