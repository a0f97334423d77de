/*
 * Draws the home screen as one scrolling list, with HomeHeader and the filters on top and the rows
 * below. The rows come ready-made from the caller, while the active query decides between spinner,
 * error text and rows. When the rows are those of another list, the caller can pass empty, which
 * replaces the texts and keeps the rows from being held back with the active ones. Pulling down
 * reloads the active query together with those behind other blocks.
 */
import { type UseQueryResult, useQueryClient } from "@tanstack/react-query";
import type { ReactElement, ReactNode } from "react";
import { StyleSheet, Text } from "react-native";
import { companyOnboarding } from "@/company/queries";
import { useCan, useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import type { RequestListPage } from "@/model/requests/requestList";
import { recentlyDone } from "@/requests/queries";
import { List } from "@/ui/List";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { HomeHeader } from "./HomeHeader";
import type { HomeRow } from "./homeRows";
import { NewAssignment } from "./NewAssignment";
import { type HomeRequests, RequestRow, useExtension } from "./RequestRow";
import type { WholeHome } from "./useWholeHome";

interface Props {
  active: UseQueryResult<RequestListPage>;
  rows: HomeRow[];
  /** The list that the rows come from. */
  list: HomeRequests;
  /** The user has narrowed the list down. */
  filtered?: boolean;
  /** Stands in place of missing rows that are not those of the active list. */
  empty?: ReactElement | false;
  unseen?: ReactNode;
  sections: WholeHome;
  /** What stands between the header and the rows. */
  children: ReactNode;
}

export function HomeList({ active, rows, list, filtered = false, empty, unseen, sections, children }: Props) {
  const queries = useQueryClient();
  const extension = useExtension(list);
  const { engineer, exchangePublish } = abilitiesOf(useSession().user);
  const editable = useCan()("request:update");
  const now = useMinute();
  // The whole screen waits only for the first answer. After a failed fetch isFetched is true, and
  // the list is drawn with its error text. A filtered list skips this, so the header and its chips
  // don't vanish when a filter is changed.
  if (!active.data && !active.isFetched && !filtered) return <Spinner />;

  // Placeholder data belong to another query, so their rows are held back and a spinner stands in
  // for them.
  const isOther = active.isPlaceholderData && !empty;
  // Type "active" reloads only queries that a mounted component uses, so blocks that a user
  // doesn't have cause no requests.
  const besides = [
    recentlyDone().queryKey,
    ["request-saved-views"],
    ["requests", "preferred"],
    companyOnboarding().queryKey,
  ].map((queryKey) => ({ refetch: () => queries.refetchQueries({ queryKey, type: "active" }) }));
  return (
    <List
      data={isOther ? [] : rows}
      keyExtractor={({ key }) => key}
      renderItem={({ item: row }) => {
        if (row.kind === "heading") return <Heading row={row} />;
        if (row.kind === "incoming") return <NewAssignment item={row.item} />;
        // The other two kinds have returned above, so the row left here is a request.
        return (
          <RequestRow
            item={row.item}
            now={now}
            watched={!engineer}
            extension={exchangePublish ? extension : undefined}
            editable={editable}
          />
        );
      }}
      ListHeaderComponent={
        <HomeHeader {...sections} unseen={unseen}>
          {children}
        </HomeHeader>
      }
      ListEmptyComponent={
        empty ||
        (isOther || active.isLoading ? <Spinner /> : <Empty failed={active.isError} filtered={filtered} />)
      }
      refresh={[active, ...besides]}
      // The header and one large row fill the first screen.
      initialNumToRender={2}
    />
  );
}

function Heading({ row: { title, count, late } }: { row: Extract<HomeRow, { kind: "heading" }> }) {
  const { colors, text } = useTheme();
  return (
    <Text role="heading" style={[text.label, styles.heading, late && { color: colors.crit }]}>
      {title} · {count}
    </Text>
  );
}

function Empty({ failed, filtered }: { failed: boolean; filtered: boolean }) {
  const { text } = useTheme();
  // A failure outweighs the filter: without an answer it isn't known whether there are requests.
  let message = filtered ? "По этому фильтру заявок нет" : "Активных заявок нет";
  if (failed) message = "Не удалось загрузить заявки. Потяните вниз, чтобы повторить";
  return <Text style={[text.secondary, styles.empty]}>{message}</Text>;
}

const styles = StyleSheet.create({
  heading: { paddingTop: spacing.xs },
  empty: { textAlign: "center" },
});
