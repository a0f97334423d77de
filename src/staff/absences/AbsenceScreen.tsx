/*
 * Reads the route's parameters and serves three cases with the same form: a new absence, a change
 * of an existing one, and the user's own request. A record to change is taken by id out of the
 * user's list of absences.
 */
import { Stack, useLocalSearchParams } from "expo-router";
import { useSession } from "@/core/session";
import { RecordToEdit } from "@/ui/RecordToEdit";
import { useFresh } from "@/ui/useFresh";
import { AbsenceForm } from "./AbsenceForm";
import { absencesOf } from "./absenceQueries";

/** Notes an absence, changes one, or asks the dispatcher for one. */
export function AbsenceScreen() {
  const params = useLocalSearchParams<{ userId: string; id?: string; mine?: string }>();
  const { userId } = params;
  const isRequest = params.mine === "1";
  // A request is a new record even if the link carries an id: with mine=1 the id is dropped, so
  // the query below stays disabled.
  const id = isRequest ? undefined : params.id;
  const isOwn = useSession().user?.id === userId;
  const absences = useFresh({ ...absencesOf(userId, isOwn), enabled: !!id });
  const title = isRequest ? "Запрос отпуска" : id ? "Отсутствие" : "Новое отсутствие";
  return (
    <>
      <Stack.Screen options={{ title }} />
      <RecordToEdit of={absences} id={id}>
        {(absence) => <AbsenceForm userId={userId} absence={absence} isRequest={isRequest} />}
      </RecordToEdit>
    </>
  );
}
