/*
 * Lets an administrator change a user who exists already. The id in the route picks the record,
 * and the form below is drawn from it. Typed fields live in the form store and taps on machines in
 * a separate map of ticks. Both are joined into one body, which `edits` sets against the record to
 * find what has changed. A save goes out as a PATCH and, once done, reports the outcome and leaves
 * the screen.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { staffRolesFor } from "@/model/company/companies";
import type { StaffUser } from "@/model/staff/userBodies";
import { AdminOnly } from "@/ui/AdminOnly";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Lines } from "@/ui/Lines";
import { RecordScreen } from "@/ui/RecordScreen";
import { Refusal } from "@/ui/Refusal";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useFresh } from "@/ui/useFresh";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { StaffDocumentsSection } from "../documents/StaffDocumentsSection";
import { withTicks } from "./machineChoice";
import { OperatorMachinesPicker } from "./OperatorMachinesPicker";
import { staffUser } from "./peopleQueries";
import { roleLabel, savedText } from "./peopleRules";
import { RoleOptions } from "./RoleOptions";
import { isPerson, type PersonBody, personBody } from "./userBody";

/**
 * The inner component calls the hooks, so the user is not read until `AdminOnly` draws its
 * children.
 */
export function EditStaffScreen() {
  return (
    <AdminOnly permission="user:manage" title="Пользователи">
      <EditStaff />
    </AdminOnly>
  );
}

function EditStaff() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const user = useFresh(staffUser(id));
  // The key ties the form's state to one user: with another id in the route the form starts anew,
  // and ticks made for the first user can't reach the second.
  return <RecordScreen of={user}>{(record) => <EditForm key={id} user={record} />}</RecordScreen>;
}

/**
 * The record takes the same path through `personBody` as the typed values do. A phone that is null
 * and machines that are absent become empty ones here as in the form, so that the two sides can be
 * compared without a false change.
 */
const sentIn = ({ fullName, phone, role, equipmentIds }: StaffUser) =>
  personBody({ fullName, phone: phone ?? "", role }, equipmentIds ?? []);

function EditForm({ user }: { user: StaffUser }) {
  const { id, email, fullName, phone, role, equipmentIds } = user;
  const { user: viewer } = useSession();
  // While the session has no user, this is false.
  const isOwn = id === viewer?.id;
  const leave = useLeave();
  // What the administrator has not touched goes out as it was last read.
  const [ticks, setTicks] = useState<Readonly<Record<string, boolean>>>({});
  // With machines a and b on the record and the ticks { a: false, c: true } this gives b, c. If a
  // colleague adds d meanwhile and the record is read again, it gives b, d, c: the ticks are laid
  // over the newest list and replace nothing else.
  const machines = withTicks(equipmentIds ?? [], ticks);
  const form = useForm({ fullName, phone: phone ?? "", role });
  const edits = useEdits({
    record: staffUser(id),
    shown: sentIn(user),
    bodyIn: sentIn,
    // Others also pin him to machines, on the machine's card.
    together: [["equipmentIds"]],
  });
  // The role picked in the form, while `role` above is the one on the record. The machine picker
  // follows the picked role; the warning about open requests needs both.
  const chosen = useRule(form, (typed) => typed.role);
  const save = useChange({
    // Two roles are at work: `nextRole` decides whether the machine ids go along, while the body's
    // own role comes from `changes` and stays undefined if that has none. For any role but an
    // operator's the spread of `false` adds no key at all.
    send: (changes: Partial<PersonBody>, { user: sender }) =>
      edits.send(changes, ({ role: nextRole, equipmentIds: ids, ...body }) =>
        api<StaffUser>(at("users", id), {
          method: "PATCH",
          // An owner's role can't be sent at all: nobody is made one here. Machines are an operator's alone.
          body: { ...body, role: changes.role, ...(nextRole === "OPERATOR" && { equipmentIds: ids }) },
          user: sender,
        }),
      ),
    taken: (body) => holds(staffUser(id), (now) => isPerson(now, body)),
    refresh: [["users"], ["equipment"]],
    fields: ["fullName", "phone", "role"],
    refused: ["Не сохранено", "Повторите"],
    // `role` is the one on the record that the form was drawn from, so `savedText` gets the former
    // role beside the saved user.
    done: (saved) => {
      tell("Сохранено", savedText(saved, role));
      leave();
    },
  });
  // A tap stores the opposite of what is shown as an explicit true or false, since a missing tick
  // means "as on the record". The ticks are kept here and not in the picker, so they outlast a
  // switch to another role and back.
  return (
    <FormScreen
      of={form}
      body={(typed) => edits.changed(personBody(typed, machines))}
      lacks={() => ["ФИО"]}
      change={save}
      save="Сохранить"
    >
      <Lines of={[{ text: email, kind: "mono" }]} />
      <FormField of={form} name="fullName" label="Фамилия, имя, отчество" autoCapitalize="words" />
      <FormField
        of={form}
        name="phone"
        label="Телефон"
        placeholder="+7 900 000-00-00"
        keyboardType="phone-pad"
      />
      {isOwn ? (
        <Lines of={[`${roleLabel(role)} — свою роль меняет другой администратор`]} />
      ) : (
        <RoleOptions of={form} roles={staffRolesFor(viewer?.companyMode ?? "FACTORY")} />
      )}
      {chosen === "OPERATOR" && (
        <OperatorMachinesPicker
          value={machines}
          toggle={(machine) => setTicks({ ...ticks, [machine]: !machines.includes(machine) })}
          userId={id}
        />
      )}
      <Lines
        of={[
          role === "ENGINEER" &&
            chosen !== "ENGINEER" && {
              text: "Открытые заявки останутся на нём — переназначьте их другому инженеру.",
              tone: "warn",
            },
        ]}
      />
      <Refusal of="role" />
      {viewer?.companyMode === "FLEET_OWNER" && <StaffDocumentsSection userId={id} own={false} editable />}
    </FormScreen>
  );
}
