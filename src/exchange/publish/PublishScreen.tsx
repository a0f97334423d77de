import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { requestDetail } from "@/requests/queries";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { PublishForm } from "./PublishForm";

/** Where a customer puts a request on the exchange. */
export function PublishScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  if (request.data) return <PublishForm request={request.data} />;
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
    </Screen>
  );
}
