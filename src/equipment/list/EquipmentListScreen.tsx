/*
 * Shows the machines page by page under the filter controls and owns the state of those filters.
 * Typed text passes through useRested before it reaches the query, and the chosen branch is
 * checked against the known ones by branchInForce. The resulting search, branch and warranty form
 * the query key, so changing one starts another list from its first page. Loaded pages are merged
 * by machine id before they are drawn.
 */
import { useInfiniteQuery, useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { useSession } from "@/core/session";
import { List } from "@/ui/List";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { useRested } from "@/ui/useRested";
import { EquipmentFilterControls } from "./EquipmentFilterControls";
import { EquipmentRow } from "./EquipmentRow";
import { equipmentBranches, equipmentList } from "./listQueries";
import { branchInForce, emptyListText } from "./listRules";

/** The company's machines. */
export function EquipmentListScreen() {
  const { text } = useTheme();
  const { user } = useSession();
  const now = useMinute();
  const [typed, setTyped] = useState("");
  // Null means the user has not chosen, so their own branch applies; "" is a deliberate choice of
  // all branches.
  const [chosenBranch, chooseBranch] = useState<string | null>(null);
  const [warranty, setWarranty] = useState("");
  const search = useRested(typed);
  const { data: branches } = useQuery(equipmentBranches());
  // Until the branches arrive this is "", so the list is first asked for without a branch and
  // again once the user's own branch is recognised.
  const branchName = branchInForce(chosenBranch, user?.fleetBranchName, branches);
  const list = useInfiniteQuery(equipmentList({ search, branchName, warranty }));
  // Undefined before the first page, which makes the map below empty. A repeated id keeps its
  // first place in the map but takes the later copy, so keys stay unique in the list.
  const pages = list.data?.pages;
  // A machine added meanwhile moves the others on: the next page may begin with one that is there already.
  const machines = new Map(pages?.flatMap(({ items }) => items.map((item) => [item.id, item])));
  const openMachine = (id: string) => router.push({ pathname: "/equipment/[id]", params: { id } });
  return (
    <List
      data={[...machines.values()]}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <EquipmentRow
          machine={item}
          isFleet={user?.companyMode === "FLEET_OWNER"}
          now={now}
          open={openMachine}
        />
      )}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={
        <EquipmentFilterControls
          typed={typed}
          onType={setTyped}
          branches={branches ?? []}
          filters={{ search, branchName, warranty }}
          onBranch={chooseBranch}
          onWarranty={setWarranty}
          total={pages?.[0]?.total}
        />
      }
      ListEmptyComponent={
        list.isLoading ? (
          <Spinner />
        ) : (
          <Text style={[text.secondary, styles.empty]}>{emptyListText(list.isError, search, warranty)}</Text>
        )
      }
      ListFooterComponent={
        list.hasNextPage ? (
          <PrimaryButton
            secondary
            title="Показать ещё"
            busy={list.isFetchingNextPage}
            onPress={() => list.fetchNextPage()}
          />
        ) : undefined
      }
      refresh={[list]}
    />
  );
}

const styles = StyleSheet.create({
  empty: { textAlign: "center" },
});
