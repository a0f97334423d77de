/*
 * Shows one list in two modes: all clients, or the register of invitations with a state filter and
 * pages. Search, mode, filter and page form the query, and its answer feeds the rows, the empty
 * text and the pager. A single change object serves all the register's rows, so an invitation step
 * in one is seen as busy by the others.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { messageOf } from "@/core/errors";
import { useCan, useSession } from "@/core/session";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { modeHasClients } from "@/model/company/companies";
import { LIMITS } from "@/model/server/limits";
import { Field } from "@/ui/Field";
import { List } from "@/ui/List";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { ClientRow } from "./ClientRow";
import { clientList, type InvitationFilter } from "./clientQueries";
import { InvitationFilters } from "./InvitationFilters";
import { InvitationRow } from "./InvitationRow";
import { changeInvitation, useShareInvitation } from "./invitation";
import { emptyClientsText, type InvitationAction, isInvited } from "./invitationRules";

/** The company's clients, and the register of their invitations. */
export function ClientsScreen() {
  const { text } = useTheme();
  const mayWrite = useCan()("client:write");
  const { user } = useSession();
  const [search, setSearch] = useState("");
  const [isRegister, setRegister] = useState(false);
  // Survives a switch to all clients and back, unlike the page, which starts again at 1.
  const [filter, setFilter] = useState<InvitationFilter>("ALL");
  const [page, setPage] = useState(1);
  // Kept in a variable because `change` below checks a revoke against this very query. Filter and
  // page take part only in the register; the plain list passes null.
  const list = clientList(search, isRegister ? { filter, page } : null);
  const clients = useQuery(list);
  const share = useShareInvitation();
  const change = useChange({
    send: ({ id, action }: { id: string; action: InvitationAction }, { key }) =>
      changeInvitation(id, action, key),
    // Of the other steps only the link is wanted.
    taken: ({ id, action }) =>
      action === "revoke"
        ? { ...taken(list, (now) => (isInvited(now, id) ? undefined : null)), removes: true }
        : "onPhone",
    refresh: [["clients"]],
    refused: (failure) => tell(messageOf(failure, "Проверьте связь")),
    // Shares only when the step gave a link; a revoke found in the list gives null and ends
    // without sharing.
    done: (link) => link && share(link),
  });
  // Search, mode and filter change through this, since page 4 of one result may not exist in
  // another.
  const anew = (step: () => void) => {
    step();
    setPage(1);
  };
  const total = clients.data?.total ?? 0;
  // Only the first load of the plain list takes the whole screen. Once something is typed or the
  // register is open, the list must stay mounted, or the search field would vanish and lose focus
  // in the middle of typing.
  if (clients.isLoading && !isRegister && !search) return <Spinner />;
  // The pager stays on any page past the first, so the user can go back even if the total has
  // shrunk. If the page limit were 50 and the total 120, page 2 would cover 100 and allow a step
  // on, while page 3 would cover 150 and end there. Both buttons wait while a fetch runs.
  return (
    <List
      data={clients.data?.items ?? []}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) =>
        isRegister ? (
          <InvitationRow client={item} change={mayWrite ? change : null} />
        ) : (
          <ClientRow client={item} />
        )
      }
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={
        <>
          <Field
            label="Поиск клиента"
            placeholder="Имя, телефон или ИНН"
            value={search}
            onChangeText={(typed) => anew(() => setSearch(typed))}
          />
          {user && modeHasClients(user.companyMode) && (
            <PrimaryButton
              secondary
              title={isRegister ? "Все клиенты" : "Реестр приглашений"}
              onPress={() => anew(() => setRegister(!isRegister))}
            />
          )}
          {isRegister && <InvitationFilters chosen={filter} choose={(next) => anew(() => setFilter(next))} />}
          {!isRegister && mayWrite && (
            <PrimaryButton title="Новый клиент" onPress={() => router.push("/client/new")} />
          )}
        </>
      }
      ListEmptyComponent={
        clients.isLoading ? (
          <Spinner />
        ) : (
          <Text style={[text.secondary, styles.empty]}>
            {emptyClientsText({ failed: clients.isError, isRegister, search })}
          </Text>
        )
      }
      ListFooterComponent={
        isRegister && (page > 1 || total > LIMITS.MAX_PAGE_SIZE) ? (
          <SideBySide>
            <PrimaryButton
              secondary
              title="Назад"
              disabled={page === 1 || clients.isFetching}
              onPress={() => setPage(page - 1)}
            />
            <PrimaryButton
              secondary
              title="Дальше"
              disabled={total <= page * LIMITS.MAX_PAGE_SIZE || clients.isFetching}
              onPress={() => setPage(page + 1)}
            />
          </SideBySide>
        ) : undefined
      }
      refresh={[clients]}
    />
  );
}

const styles = StyleSheet.create({
  empty: { textAlign: "center" },
});
