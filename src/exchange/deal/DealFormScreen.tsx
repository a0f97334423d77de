import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import type { ReactNode } from "react";
import { Text } from "react-native";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestDetail } from "@/requests/queries";
import type { FormProps } from "@/ui/Form";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useLeave } from "@/ui/useLeave";

/** The screen of a form about a request's deal, which is a `DealForm`. */
export function DealFormScreen({ children }: { children(request: RequestDetail): ReactNode }) {
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  const leave = useLeave();
  if (request.data) return children(request.data);
  return (
    <Screen>
      <Loaded
        of={request}
        wait={<Spinner />}
        missing="Не удалось загрузить. Проверьте связь"
        retry="Повторить"
      >
        {() => null}
      </Loaded>
      <PrimaryButton secondary title="Назад" onPress={leave} />
    </Screen>
  );
}

export function DealForm<Values, Body>({
  request: { number, title },
  children,
  ...form
}: FormProps<Values, Body> & { request: RequestDetail }) {
  const { text } = useTheme();
  const leave = useLeave();
  return (
    <FormScreen {...form}>
      <Group>
        <Text style={text.mono}>{number}</Text>
        <Text style={text.heading}>{title}</Text>
      </Group>
      {children}
      <PrimaryButton secondary title="Назад" onPress={leave} />
    </FormScreen>
  );
}
