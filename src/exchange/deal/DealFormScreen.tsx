import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import type { ReactNode } from "react";
import { Text } from "react-native";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestDetail } from "@/requests/queries";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useLeave } from "@/ui/useLeave";

/** The screen of a form about a request's deal. */
export function DealFormScreen({ children }: { children(request: RequestDetail): ReactNode }) {
  const { text } = useTheme();
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  const leave = useLeave();
  return (
    <Screen>
      <Loaded
        of={request}
        wait={<Spinner />}
        missing="Не удалось загрузить. Проверьте связь"
        retry="Повторить"
      >
        {(data) => (
          <>
            <Group>
              <Text style={text.mono}>{data.number}</Text>
              <Text style={text.heading}>{data.title}</Text>
            </Group>
            {children(data)}
          </>
        )}
      </Loaded>
      <PrimaryButton secondary title="Назад" onPress={leave} />
    </Screen>
  );
}
