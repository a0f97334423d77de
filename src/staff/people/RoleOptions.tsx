/*
 * Draws one row for each role on offer and marks the one held in the form. A tap writes the role
 * into the form store, and `useRule` brings it back as the new choice.
 */
import { Text } from "react-native";
import { ROLE_LABELS, type StaffRole } from "@/model/company/companies";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";

export function RoleOptions({ of: form, roles }: { of: FormStore<"role">; roles: readonly StaffRole[] }) {
  const { text } = useTheme();
  // If the form holds a role that is not among `roles`, no row is marked.
  const chosen = useRule(form, ({ role }) => role);
  return (
    <Group gap="sm">
      <Text style={text.secondary}>Роль</Text>
      {roles.map((role) => (
        <OptionRow
          key={role}
          title={ROLE_LABELS[role]}
          selected={role === chosen}
          onPress={() => form.fill({ role })}
        />
      ))}
    </Group>
  );
}
