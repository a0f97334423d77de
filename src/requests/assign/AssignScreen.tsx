/*
 * Loads a request and the engineers it could go to, then hands both to the assignment form. The
 * two queries start side by side; nested render functions pass their values inward.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import type { StaffUser } from "@/model/staff/userBodies";
import { engineers } from "@/staff/queries";
import { RecordScreen } from "@/ui/RecordScreen";
import { requestDetail } from "../queries";
import { AssignForm } from "./AssignForm";

const isActive = (user: StaffUser) => user.isActive;

/** Where a dispatcher gives a request to an engineer, or hands it over to another one. */
export function AssignScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  // `select` narrows only what this screen gets: the cached list keeps the inactive users too.
  const staff = useQuery({ ...engineers(), select: (all) => all.filter(isActive) });
  return (
    <RecordScreen of={request}>
      {(loaded) => (
        <RecordScreen of={staff}>{(all) => <AssignForm request={loaded} engineers={all} />}</RecordScreen>
      )}
    </RecordScreen>
  );
}
