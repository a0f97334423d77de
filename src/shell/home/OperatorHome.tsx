/*
 * Puts together the operator's home from four queries and the shift kept on the phone: banners
 * first, then the running shift, clarifications, machines and the two histories. The user's demo
 * flag decides whether shifts are read and may be started. useNews keeps the lists fresh apart
 * from pulling down: it reads again on focus, and once more when the queue of shift steps has run
 * empty.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useFocusEffect } from "expo-router";
import { useEffect } from "react";
import { Text } from "react-native";
import { readAgain } from "@/core/readAgain";
import { useSession } from "@/core/session";
import { MachineCard } from "@/operator/home/MachineCard";
import { OperatorDemoNote } from "@/operator/home/OperatorDemoNote";
import { ReportHistory } from "@/operator/home/ReportHistory";
import { ShiftCard } from "@/operator/home/ShiftCard";
import { ShiftHistory } from "@/operator/home/ShiftHistory";
import {
  operatorClarifications,
  operatorMachines,
  operatorReports,
  operatorShifts,
} from "@/operator/queries";
import { useCurrentShift, useQueuedShiftOps } from "@/operator/shiftOutbox";
import { OperatorSubstitutions } from "@/operator/substitutions/OperatorSubstitutions";
import { RequestClarifications } from "@/requests/clarifications/RequestClarifications";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { NotifyStaleBanner } from "../notifications/NotifyStaleBanner";
import { OutboxBanner } from "../unsent/OutboxBanner";
import { RefusedWork } from "../unsent/RefusedWork";
import { UpdateBanner } from "../update/UpdateBanner";
import { Welcome } from "./HomeHeader";

/** Where a machine operator works: his machines, and the shift that runs on his phone. */
export function OperatorHome() {
  const { text } = useTheme();
  const { user } = useSession();
  // False for a demo visitor and also while there is no user. It switches two things together:
  // whether the shifts are read, and whether a machine's card may start one.
  const marksShifts = !!user && !user.demo;
  const shift = useCurrentShift(user?.id);
  const clarifications = useQuery(operatorClarifications());
  const machines = useQuery(operatorMachines());
  const reports = useQuery(operatorReports());
  // A disabled query does not fetch by itself, so without cached shifts ShiftHistory receives
  // undefined here and has to cope with it.
  const shifts = useQuery({ ...operatorShifts(), enabled: marksShifts });
  useNews(user?.id);
  return (
    <Screen refresh={[machines, reports]}>
      {user?.demo && <OperatorDemoNote />}
      <RefusedWork />
      <OutboxBanner />
      <NotifyStaleBanner />
      <UpdateBanner />
      <Welcome />
      {shift && <ShiftCard shift={shift} />}
      <OperatorSubstitutions />
      {clarifications.data?.map(({ id, number, title }) => (
        <Group key={id} gap="sm">
          <Text style={text.body}>{`${number} · ${title}`}</Text>
          <RequestClarifications id={id} pendingOnly />
        </Group>
      ))}
      <Text role="heading" style={text.label}>
        {machines.data ? `Мои машины · ${machines.data.length}` : "Мои машины"}
      </Text>
      <Loaded
        of={machines}
        wait={<Spinner />}
        failed="Не удалось загрузить — проверьте связь и потяните вниз"
        empty="За вами пока не закреплены машины — попросите администратора закрепить: «Техника» → машина → «Операторы»."
      >
        {(list) =>
          list.map((machine) => (
            <MachineCard key={machine.id} machine={machine} mayStart={marksShifts && !shift} />
          ))
        }
      </Loaded>
      <ShiftHistory shifts={shifts.data} />
      <ReportHistory reports={reports.data} />
    </Screen>
  );
}

/** Reads anew at each return to the home, and what the server makes of the user's marks once the last has gone. */
function useNews(userId: string | undefined): void {
  const queries = useQueryClient();
  useFocusEffect(() => {
    // Type "active" leaves out queries that no enabled observer uses, so the disabled shifts of a
    // demo visitor are not fetched. With cancelRefetch off, a read that is already under way goes
    // on instead of being dropped and started again.
    for (const { queryKey } of [operatorMachines(), operatorReports(), operatorShifts()])
      void queries.refetchQueries({ queryKey, type: "active" }, { cancelRefetch: false });
  });
  // Reduced to a boolean, so that the effect below follows the change between some and none, not
  // each step: from 3 to 2 nothing happens, from 1 to 0 the lists are read.
  const isWaiting = useQueuedShiftOps(userId) > 0;
  useEffect(() => {
    if (!isWaiting) return;
    // The reading sits in the cleanup because that runs when isWaiting turns from true to false.
    // On the first render with an empty queue no cleanup is set, so nothing is read twice. Leaving
    // the screen while steps still wait runs it as well.
    return () => {
      for (const { queryKey } of [operatorMachines(), operatorShifts()]) void readAgain(queries, queryKey);
    };
  }, [isWaiting, queries]);
}
