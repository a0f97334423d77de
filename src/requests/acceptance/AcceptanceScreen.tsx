import { useQueries, useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { requestDetail } from "../queries";
import { AcceptanceCard } from "./AcceptanceCard";
import { ACCEPTANCE_PAGE_SIZE, worksToAccept } from "./queries";
import { ReviewQueue } from "./ReviewQueue";

/** Where a dispatcher goes through the works that engineers have handed in. */
export function AcceptanceScreen() {
  const { text } = useTheme();
  const mayReturn = useCan()("request:return");
  const works = useQuery(worksToAccept());
  return (
    <Screen refresh={[works]}>
      {mayReturn && <ReviewQueue />}
      <Loaded of={works} wait={<Spinner />} failed="Не загрузилось — потяните вниз">
        {({ items, total }) => (
          <>
            {total === 0 && (
              <Text style={[text.body, { paddingTop: spacing.sm }]}>
                Принимать нечего — все сданные работы приняты.
              </Text>
            )}
            {total > ACCEPTANCE_PAGE_SIZE && (
              <Text style={[text.secondary, { paddingTop: spacing.sm }]}>
                {`Показаны ${ACCEPTANCE_PAGE_SIZE} самых старых из ${total}.`}
              </Text>
            )}
            <Works ids={items.map(({ id }) => id)} />
          </>
        )}
      </Loaded>
    </Screen>
  );
}

function Works({ ids }: { ids: readonly string[] }) {
  const works = useQueries({ queries: ids.map((id) => requestDetail(id)) });
  const next = works.findIndex(({ isLoading }) => isLoading);
  // They come in their order: one that came in above would push another repair's "Принять" under the finger.
  const known = next < 0 ? works : works.slice(0, next);
  return known.map(({ data }) => data && <AcceptanceCard key={data.id} request={data} />);
}
