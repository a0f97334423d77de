import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { CompanySettings } from "@/model/companyBodies";
import type { RequestDetail } from "@/model/requestDetail";
import { Row } from "@/ui/Section";
import { assigneeSeenLabel } from "../assigneeSeen";

const companySettings = () =>
  read<CompanySettings>(["company", "settings"], at("company"), { staleTime: 5 * 60_000 });

/** Whether the engineer has opened his assignment, as it stood when the card was opened. */
export function AssigneeSeen({ request }: { request: RequestDetail }) {
  const [openedAt] = useState(() => new Date());
  const { data: company } = useQuery(companySettings());
  const seen = assigneeSeenLabel(request, openedAt, company?.assignNudgeMinutes);
  if (!seen) return null;
  return <Row label="Назначение" value={seen.text} tone={seen.late ? "crit" : undefined} />;
}
