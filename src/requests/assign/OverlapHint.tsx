import { useQuery } from "@tanstack/react-query";
import { Lines } from "@/ui/Lines";
import { overlapText } from "./assignRules";
import { overlappingRequests } from "./queries";

interface Props {
  requestId: string;
  engineerId: string;
  plannedAt: string;
}

/** Names what else the chosen engineer has to do around the planned time. */
export function OverlapHint({ requestId, engineerId, plannedAt }: Props) {
  const { data } = useQuery(overlappingRequests(engineerId, plannedAt));
  const text = data && overlapText(data.items, requestId);
  return <Lines of={[text && { text, kind: "secondary", tone: "warn" }]} />;
}
