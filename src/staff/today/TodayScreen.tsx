/*
 * Puts the board together: blocksFor tells which blocks the user gets, the queries for parts,
 * absences and queues run here, and their data is handed down. RepairRisks alone loads its own.
 * The parts and absence blocks appear once they have data, while each queue is drawn at once and
 * shows its own waiting or failure.
 */
import { useQueries, useQuery } from "@tanstack/react-query";
import { useSession } from "@/core/session";
import { Screen } from "@/ui/Screen";
import { useOpenedAt } from "@/ui/useOpenedAt";
import { AbsenceRequests } from "./AbsenceRequests";
import { AbsentEngineers } from "./AbsentEngineers";
import { PartsBlock } from "./PartsBlock";
import { RepairRisks } from "./RepairRisks";
import { RequestQueue } from "./RequestQueue";
import { absenceRequests, absentEngineers, partsToday, queueRequests } from "./todayQueries";
import { blocksFor, QUEUES } from "./todayRules";

/** What a dispatcher decides on today, from the repairs at risk to the works to accept. */
export function TodayScreen() {
  const blocks = blocksFor(useSession().user);
  const openedAt = useOpenedAt();
  // Hooks may not be called conditionally, so a block that the user is not given is switched off
  // through `enabled`.
  const parts = useQuery({ ...partsToday(), enabled: blocks.parts });
  const absent = useQuery({ ...absentEngineers(), enabled: blocks.absent });
  const asked = useQuery({ ...absenceRequests(), enabled: blocks.absenceRequests });
  // The results come back in the order of QUEUES, and the rendering below pairs the two by place.
  const queues = useQueries({ queries: QUEUES.map((queue) => queueRequests(queue)) });
  // Reading a query anew would also start one that this user is not given.
  const besides = [parts, absent, asked].filter(({ isFetched }) => isFetched);
  return (
    <Screen refresh={[...queues, ...besides]}>
      {blocks.risks && <RepairRisks />}
      {parts.data && <PartsBlock parts={parts.data} openedAt={openedAt} />}
      {asked.data && <AbsenceRequests requests={asked.data} />}
      {absent.data && <AbsentEngineers engineers={absent.data} />}
      {QUEUES.map(({ key, ...queue }, place) => (
        <RequestQueue key={key} {...queue} requests={queues[place]!} openedAt={openedAt} />
      ))}
    </Screen>
  );
}
