import { useQuery } from "@tanstack/react-query";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { Lines } from "@/ui/Lines";
import type { EngineerDays } from "./engineerDays";
import { soloDayText } from "./soloDayRules";

interface Props {
  /** The time being typed; nothing while it can't be read. */
  plannedAt: string | null;
  /** The hours being typed, as `readNumber` gives them. */
  hours: number | null | undefined;
  /** The request being edited. */
  requestId?: string;
}

const ownDay = (day: string) =>
  read<EngineerDays>(["engineer-days", "me", "day", day], at("engineer-days"), {
    query: { from: day, to: day },
    staleTime: 30_000,
  });

/** Tells an engineer who plans his own requests that the chosen day is full or free of work. */
export function SoloDayWarning({ plannedAt, hours, requestId }: Props) {
  const date = toZonedInput(plannedAt, displayTimeZone()).slice(0, 10);
  const { data } = useQuery({ ...ownDay(date), enabled: date !== "" });
  const [day] = data?.days ?? [];
  const text = day && soloDayText(day, hours, requestId);
  return <Lines of={[text && { text, kind: "secondary", tone: "warn" }]} />;
}
