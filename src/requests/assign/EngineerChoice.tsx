import { router } from "expo-router";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import type { StaffUser } from "@/model/staff/userBodies";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { engineerOptions } from "./assignRules";
import type { AssignSuggestion } from "./suggestions";

interface Props {
  engineers: readonly StaffUser[];
  suggestions: readonly AssignSuggestion[];
  /** Who has the request already: he can't be chosen. */
  currentId: string | undefined;
  chosenId: string;
  choose(id: string): void;
}

export function EngineerChoice({ engineers, suggestions, currentId, chosenId, choose }: Props) {
  if (engineers.length === 0) return <NoEngineers />;
  return (
    <Group gap="sm" role="radiogroup" aria-label="Инженер">
      {engineerOptions(engineers, suggestions, currentId).map(({ id, current, ...option }) => (
        <OptionRow
          key={id}
          {...option}
          selected={id === chosenId && !current}
          onPress={() => {
            if (!current) choose(id);
          }}
        />
      ))}
    </Group>
  );
}

function NoEngineers() {
  const { text } = useTheme();
  const can = useCan();
  const mayAdd = can("user:manage");
  return (
    <>
      <Text style={text.secondary}>
        {mayAdd
          ? "Активных инженеров нет — добавьте инженера, и заявку можно будет назначить."
          : "Активных инженеров нет — добавить может администратор: «Профиль» → «Пользователи»."}
      </Text>
      {mayAdd && (
        <PrimaryButton secondary title="Добавить инженера" onPress={() => router.push("/staff/new")} />
      )}
    </>
  );
}
