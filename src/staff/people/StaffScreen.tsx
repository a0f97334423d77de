/*
 * Lists the company's users in staff order, each row leading to that user's card. A header above
 * them counts the active engineers and the outdated apps and holds the button for adding a user.
 * The staff list is needed before anything is drawn, while the latest app version may come later
 * and then updates subtitles and header.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { appVersionInfo } from "@/core/appVersion";
import type { StaffUser } from "@/model/staff/userBodies";
import { AdminOnly } from "@/ui/AdminOnly";
import { ErrorText } from "@/ui/ErrorText";
import { Lines } from "@/ui/Lines";
import { List } from "@/ui/List";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { staffList } from "./peopleQueries";
import { inStaffOrder, outdatedStaff, staffSubtitle } from "./peopleRules";

/** Who works in the company, and whose app needs a look. */
export function StaffScreen() {
  return (
    <AdminOnly permission="user:manage" title="Пользователи">
      <StaffList />
    </AdminOnly>
  );
}

function StaffList() {
  const staff = useQuery(staffList());
  // Undefined until it has loaded. The list does not wait for it.
  const latest = useQuery(appVersionInfo()).data?.latest?.version;
  // The test is for data and not for an error: once a list has been loaded, a failed refresh
  // leaves it on the screen. Without data the same screen serves for loading and for failure, and
  // can be refreshed in both.
  if (!staff.data) {
    return (
      <Screen loading={staff} refresh={[staff]}>
        <ErrorText text="Не удалось загрузить. Проверьте связь" />
      </Screen>
    );
  }
  // The header gets the same users as the rows, so its counts agree with what is listed below.
  return (
    <List
      data={inStaffOrder(staff.data)}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <OptionRow
          title={item.fullName}
          subtitle={staffSubtitle(item, latest)}
          onPress={() => router.push({ pathname: "/staff/[id]", params: { id: item.id } })}
        />
      )}
      ListHeaderComponent={<Header users={staff.data} latest={latest} />}
      refresh={[staff]}
    />
  );
}

function Header({ users, latest }: { users: readonly StaffUser[]; latest: string | undefined }) {
  // Blocked engineers don't count, since the header is about whom requests can be assigned to. Of
  // three engineers with one blocked it says 2; with all three blocked the warning takes the place
  // of the count.
  const engineers = users.filter(({ role, isActive }) => isActive && role === "ENGINEER").length;
  // At zero the line is left out altogether, as `false` among the entries.
  const outdated = outdatedStaff(users, latest);
  return (
    <>
      <Lines
        of={[
          engineers > 0
            ? {
                text: `Активных инженеров: ${engineers}. Нажмите на сотрудника — его заявки, приложение, доступ`,
                kind: "secondary",
              }
            : {
                text: "Активных инженеров нет — назначать заявки некому. Добавьте инженера",
                kind: "secondary",
                tone: "warn",
              },
          outdated > 0 && {
            text: `На старой версии приложения: ${outdated} — последняя ${latest}`,
            kind: "secondary",
            tone: "warn",
          },
        ]}
      />
      <PrimaryButton title="Добавить пользователя" onPress={() => router.push("/staff/new")} />
    </>
  );
}
