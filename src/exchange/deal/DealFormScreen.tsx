/*
 * Gives forms about a request's deal a common frame. The screen takes the request id from the
 * route, loads the detail and hands it to a render function; the form it returns then shows the
 * request's number and title above its own fields. Both parts leave through `useLeave`.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import type { ReactNode } from "react";
import { Text } from "react-native";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestDetail } from "@/requests/queries";
import type { FormProps } from "@/ui/Form";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RecordScreen } from "@/ui/RecordScreen";
import { useTheme } from "@/ui/theme";
import { useLeave } from "@/ui/useLeave";

/** The screen of a form about a request's deal, which is a `DealForm`. */
export function DealFormScreen({ children }: { children(request: RequestDetail): ReactNode }) {
  const { id } = useLocalSearchParams<{ id: string }>();
  // The same `requestDetail` query serves the other deal components, so the form starts from the
  // record they show.
  const request = useQuery(requestDetail(id));
  const leave = useLeave();
  return (
    <RecordScreen of={request} below={<PrimaryButton secondary title="Назад" onPress={leave} />}>
      {children}
    </RecordScreen>
  );
}

/**
 * Whatever is not `request` or `children` goes on to `FormScreen` unchanged. `back` is set after
 * the spread, so a `back` among the caller's props would be overridden.
 */
export function DealForm<Values, Body>({
  request: { number, title },
  children,
  ...form
}: FormProps<Values, Body> & { request: RequestDetail }) {
  const { text } = useTheme();
  const leave = useLeave();
  return (
    <FormScreen {...form} back={leave}>
      <Group>
        <Text style={text.mono}>{number}</Text>
        <Text style={text.heading}>{title}</Text>
      </Group>
      {children}
    </FormScreen>
  );
}
