import { useState } from "react";
import { formatIsoDate } from "@/model/time/days";
import { useForm } from "@/ui/useForm";
import { last30Days, type Period } from "./reportPeriod";

/** The period that a report is made for, and the one that is being typed. At first both are the last 30 days. */
export function useReportPeriod() {
  const [first] = useState(() => last30Days(new Date()));
  const [applied, apply] = useState<Period>(first);
  const form = useForm({ from: formatIsoDate(first.from), to: formatIsoDate(first.to) });
  return { form, applied, apply };
}
