import { type Href, router } from "expo-router";
import { Text, View } from "react-native";
import type { CatalogDuplicateCheck } from "@/model/company/catalogDedup";
import { useSeen } from "@/ui/inSight";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import type { DuplicateCheck } from "./useCatalogDuplicateCheck";

type Kind = CatalogDuplicateCheck["kind"];

const CARDS: Record<Kind, (id: string) => Href> = {
  clients: (id) => `/client/${id}`,
  equipment: (id) => `/equipment/${id}`,
};

/** The cards that already have the typed number, and the way to create another one all the same. */
export function CatalogDuplicateNotice({ check, kind }: { check: DuplicateCheck; kind: Kind }) {
  const { colors, text } = useTheme();
  // Each press that it stops leads to it, or the button would seem dead.
  const place = useSeen(check.matches.length > 0 ? String(check.stopped) : undefined);
  if (check.matches.length === 0) return null;
  return (
    <View ref={place} aria-label="Возможные дубли" aria-live="polite" style={{ gap: spacing.sm }}>
      <Text style={[text.body, { color: colors.warn }]}>Найдены действующие карточки с таким номером</Text>
      {check.matches.map(({ id, name }) => (
        <PrimaryButton
          key={id}
          secondary
          title={`Открыть · ${name}`}
          onPress={() => router.push(CARDS[kind](id))}
        />
      ))}
      <PrimaryButton
        secondary
        title={check.checked ? "Отменить подтверждение" : "Создать отдельную карточку"}
        onPress={check.confirm}
      />
    </View>
  );
}
