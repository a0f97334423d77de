import { Text, View } from "react-native";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import type { DuplicateCheck } from "./useCatalogDuplicateCheck";

/** The cards that already have the typed number, and the way to create another one all the same. */
export function CatalogDuplicateNotice({ check }: { check: DuplicateCheck }) {
  const { colors, text } = useTheme();
  if (check.matches.length === 0) return null;
  return (
    <View aria-label="Возможные дубли" aria-live="polite" style={{ marginTop: spacing.lg, gap: spacing.xs }}>
      <Text style={[text.body, { color: colors.warn }]}>Найдены действующие карточки с таким номером</Text>
      {check.matches.map(({ id, name }) => (
        <Text key={id} style={text.body}>
          {name}
        </Text>
      ))}
      <PrimaryButton
        secondary
        title={check.checked ? "Отменить подтверждение" : "Создать отдельную карточку"}
        onPress={check.confirm}
      />
    </View>
  );
}
