/*
 * Shows a client's latest requests from a query run by the parent, each card opening its request.
 * Loading, failure and an empty answer are told apart here, so the rest of the client's card does
 * not depend on them.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import type { RequestListPage } from "@/model/requests/requestList";
import { dots } from "@/model/text/texts";
import { RequestCard } from "@/requests/RequestCard";
import { ErrorText } from "@/ui/ErrorText";
import { Group } from "@/ui/Group";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { CLIENT_REQUESTS_SHOWN } from "./clientQueries";

type Requests = UseQueryResult<RequestListPage>;

export function ClientRequests({ of: { data, isLoading, isError } }: { of: Requests }) {
  const { text } = useTheme();
  // Read once here, so all the cards measure time from the same moment.
  const now = useMinute();
  // The closing note appears only when the total is above the limit; a total equal to it means
  // nothing is left out. As with the title, it waits for data, and an earlier answer outlives a
  // failed reload.
  return (
    <Section ofCards title={dots("Заявки", data && String(data.total))}>
      {isLoading && <Spinner />}
      {!data && isError && <ErrorText text="Не удалось загрузить. Проверьте связь" />}
      {data?.items.length === 0 && <Text style={text.secondary}>Заявок пока нет</Text>}
      <Group gap="sm">
        {data?.items.map((item) => (
          <RequestCard
            key={item.id}
            item={item}
            now={now}
            onPress={() => router.push(requestPath(item.id))}
          />
        ))}
        {!!data && data.total > CLIENT_REQUESTS_SHOWN && (
          <Text
            style={text.caption}
          >{`Показаны последние ${CLIENT_REQUESTS_SHOWN}; все — в веб-кабинете`}</Text>
        )}
      </Group>
    </Section>
  );
}
