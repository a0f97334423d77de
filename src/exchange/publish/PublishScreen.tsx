/*
 * Takes the id from the route, loads that request with its detail query, and hands the loaded
 * record to the form through RecordScreen's render function.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { requestDetail } from "@/requests/queries";
import { RecordScreen } from "@/ui/RecordScreen";
import { PublishForm } from "./PublishForm";

/** Where a customer puts a request on the exchange. */
export function PublishScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  return <RecordScreen of={request}>{(record) => <PublishForm request={record} />}</RecordScreen>;
}
