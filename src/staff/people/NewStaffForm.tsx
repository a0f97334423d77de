/*
 * Collects a new user's name, login, phone, role and machines, and sends them through `addUser`.
 * The text fields and the role are in the form store, the machines in local state, and
 * `newUserBody` joins the two at saving. The created user is handed to the parent through `added`,
 * which decides what comes next.
 */
import { useState } from "react";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import type { StaffUser } from "@/model/staff/userBodies";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { addUser } from "./addUser";
import { toggled } from "./machineChoice";
import { OperatorMachinesPicker } from "./OperatorMachinesPicker";
import { RoleOptions } from "./RoleOptions";
import { isPerson, newUserBody, newUserLacks, newUserRoles } from "./userBody";

interface Props {
  /** `isAsTyped`: the server has not kept what an earlier try said of him. */
  added(user: StaffUser, isAsTyped: boolean): void;
}

export function NewStaffForm({ added }: Props) {
  const { text } = useTheme();
  const { user } = useSession();
  // The company's mode decides which roles are on offer; without one in the session the factory's
  // set is used.
  const roles = newUserRoles(user?.companyMode ?? "FACTORY");
  // Kept apart from the form store, so machines ticked for an operator are still there after a
  // switch to another role and back.
  const [machines, setMachines] = useState<string[]>([]);
  // The first role on offer is picked from the start, and "ENGINEER" stands in should the list be
  // empty.
  const form = useForm({ fullName: "", email: "", phone: "", role: roles[0] ?? "ENGINEER" });
  const isOperator = useRule(form, ({ role }) => role === "OPERATOR");
  const add = useChange({
    // The key is a proposal: `addUser` prefers the one it has kept from an unanswered call of the
    // same administrator with the same email.
    send: (body: NonNullable<ReturnType<typeof newUserBody>>, { key, user: administrator }) =>
      addUser(body, key, administrator),
    taken: "repeatable",
    refresh: [["users"], ["equipment"]],
    fields: ["fullName", "email", "phone", "role"],
    refusedAs: { DUPLICATE: ["email", "Сотрудник с такой почтой уже есть"] },
    refused: ["Не добавлен", "Повторите"],
    // The email is left out and the rest compared with the reply. Say a first try carried one
    // phone, its answer was lost, and the phone was then corrected: the repeated key can bring
    // back the user with the first phone, and the second argument is false.
    done: (saved, { email: _, ...person }) => added(saved, isPerson(saved, person)),
  });
  return (
    <FormScreen
      of={form}
      body={(typed) => newUserBody(typed, machines)}
      lacks={newUserLacks}
      change={add}
      save="Добавить"
    >
      <FormField
        of={form}
        name="fullName"
        label="Фамилия, имя, отчество"
        placeholder="Орлов Игорь Викторович"
        autoCapitalize="words"
      />
      <FormField
        of={form}
        name="email"
        label="Электронная почта — логин"
        placeholder="orlov@example.com"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
      />
      <FormField
        of={form}
        name="phone"
        label="Телефон"
        placeholder="+7 900 000-00-00"
        keyboardType="phone-pad"
      />
      <RoleOptions of={form} roles={roles} />
      <Refusal of="role" />
      {isOperator && (
        <OperatorMachinesPicker
          value={machines}
          toggle={(machine) => setMachines(toggled(machines, machine))}
        />
      )}
      <Text style={text.caption}>
        Пароль придумает система — после добавления отправьте его сотруднику. При первом входе он задаст свой.
      </Text>
    </FormScreen>
  );
}
