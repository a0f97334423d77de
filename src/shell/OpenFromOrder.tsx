import { Redirect, useLocalSearchParams } from "expo-router";
import { requestPath } from "@/model/requests/requestLinks";

/** The short link that stands on a printed order. */
export function OpenFromOrder() {
  const { id } = useLocalSearchParams<{ id?: string }>();
  return <Redirect href={id ? requestPath(id) : "/"} />;
}
