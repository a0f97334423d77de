/*
 * Shows one user by the id in the route and lets an administrator call him, open the edit screen,
 * or block and restore his access. An anonymized user gets a short notice instead, with none of
 * these actions. For an engineer the card adds his open requests and, if the viewer may manage
 * them, his absences. The access button later takes the number of requests from the cache that the
 * list of requests has filled.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { router, useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { appVersionInfo } from "@/core/appVersion";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { openLink } from "@/device/links";
import type { RequestListPage } from "@/model/requests/requestList";
import type { StaffUser } from "@/model/staff/userBodies";
import { telLink } from "@/model/text/phones";
import { formatDate } from "@/model/time/dates";
import { AdminOnly } from "@/ui/AdminOnly";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { canManageAbsences } from "../absenceRules";
import { AbsencesSection } from "../absences/AbsencesSection";
import { OpenRequests } from "./OpenRequests";
import { openRequestsOf, staffUser } from "./peopleQueries";
import { accessNotice, phoneHints, roleLabel, staffRows } from "./peopleRules";

/** One user as his administrator sees him: his phone, his work, his access. */
export function StaffCardScreen() {
  return (
    <AdminOnly permission="user:manage" title="Пользователи">
      <StaffCard />
    </AdminOnly>
  );
}

function StaffCard() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const user = useQuery(staffUser(id));
  // The same query drives the loading state, the refresh and the content. A set `anonymizedAt`
  // decides for the short notice, whatever else the record holds.
  return (
    <Screen loading={user} refresh={[user]}>
      <Loaded of={user} failed="Не удалось загрузить. Проверьте связь">
        {(record) => (record.anonymizedAt ? <Anonymized user={record} /> : <Present user={record} />)}
      </Loaded>
    </Screen>
  );
}

/**
 * The name is quoted as it stands on the record, in the heading and again as the mark left on
 * requests and acts.
 */
function Anonymized({ user: { fullName, role, anonymizedAt } }: { user: StaffUser }) {
  return (
    <Lines
      of={[
        { text: fullName, kind: "heading" },
        { text: `${roleLabel(role)} · обезличен ${formatDate(anonymizedAt)}`, kind: "secondary" },
        `ФИО, телефон, почта, паспорт и документы удалены. Заявки, акты и история остались с пометкой «${fullName}».`,
      ]}
    />
  );
}

function Present({ user }: { user: StaffUser }) {
  const { text } = useTheme();
  const { user: viewer } = useSession();
  // One clock for the rows and the hints, so that both judge the user by the same moment.
  const now = useMinute();
  // Undefined until the version info has loaded, and also if it names no latest version; the
  // helpers below get it as it is.
  const latest = useQuery(appVersionInfo()).data?.latest?.version;
  const { id, fullName, phone, role, isActive } = user;
  // Which parts appear depends on the user and the viewer. Absences need an engineer and a viewer
  // whose role and company mode allow it; open requests need just the engineer. The access button
  // is left out on the viewer's own card, so nobody blocks himself here. A link that fails to open
  // for a call is passed over without a word.
  return (
    <>
      <Group>
        <Text role="heading" style={text.heading}>
          {fullName}
        </Text>
        <Lines of={[!isActive && { text: "Доступ заблокирован", tone: "crit" }]} />
      </Group>
      <Section>
        {staffRows(user, latest, now).map((row) => (
          <Row key={row.label} {...row} />
        ))}
      </Section>
      {phoneHints(user, latest, now).map((hint) => (
        <Text key={hint} style={text.secondary}>
          {hint}
        </Text>
      ))}
      <PrimaryButton
        secondary
        title="Изменить: ФИО, телефон, роль"
        onPress={() => router.push({ pathname: "/staff/edit", params: { id } })}
      />
      {!!phone && (
        <PrimaryButton
          secondary
          title="Позвонить"
          role="link"
          onPress={() => openLink(telLink(phone)).catch(() => {})}
        />
      )}
      {role === "ENGINEER" && viewer && canManageAbsences(viewer.role, viewer.companyMode) && (
        <AbsencesSection userId={id} own={false} editable />
      )}
      {role === "ENGINEER" && <OpenRequests userId={id} />}
      {id !== viewer?.id && <Access user={user} />}
    </>
  );
}

/**
 * One button for both directions: `isActive` of the drawn record picks the title, the question and
 * the value that is sent. For an active user it asks with a destructive "yes" and sends false; for
 * a blocked one it sends true.
 */
function Access({ user: { id, fullName, isActive } }: { user: StaffUser }) {
  const queries = useQueryClient();
  // Looks into the cache and sends nothing. It is undefined if no such list has been loaded, as
  // with a user who is no engineer and whose card does not draw one. Being a function, it reads
  // the number when the change is done and not when the button is drawn.
  const openRequests = () => queries.getQueryData<RequestListPage>(openRequestsOf(id).queryKey)?.total;
  // `taken` compares a record with the state from before the tap: if the user was active and now
  // reads as inactive, the block has got through. `done` then words its notice from the changed
  // user and the number of requests still open with him.
  return (
    <ChangeButton
      secondary={isActive}
      title={isActive ? "Заблокировать доступ" : "Вернуть доступ"}
      ask={() =>
        isActive
          ? {
              title: fullName,
              text: "Заблокировать доступ? Сотрудник выйдет со всех устройств.",
              yes: "Заблокировать",
              destructive: true,
            }
          : { title: fullName, text: "Вернуть доступ?", yes: "Вернуть доступ" }
      }
      send={() => api<StaffUser>(at("users", id), { method: "PATCH", body: { isActive: !isActive } })}
      taken={() => becomes(staffUser(id), (now) => now.isActive !== isActive)}
      refresh={[["users"]]}
      refused={["Не получилось", "Повторите"]}
      done={(changed) => tell(...accessNotice(changed, openRequests()))}
    />
  );
}
