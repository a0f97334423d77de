import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import type { StaffUser } from "@/model/staff/userBodies";
import { engineers } from "@/staff/queries";
import { ErrorText } from "@/ui/ErrorText";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { requestDetail } from "../queries";
import { AssignForm } from "./AssignForm";

const isActive = (user: StaffUser) => user.isActive;

/** Where a dispatcher gives a request to an engineer, or hands it over to another one. */
export function AssignScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  const staff = useQuery({ ...engineers(), select: (all) => all.filter(isActive) });
  if (request.data && staff.data) return <AssignForm request={request.data} engineers={staff.data} />;
  const failed = request.isError || staff.isError;
  return <Screen>{failed ? <ErrorText text="Не удалось загрузить. Проверьте связь" /> : <Spinner />}</Screen>;
}
