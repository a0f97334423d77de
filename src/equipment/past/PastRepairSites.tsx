/*
 * Lists the sites as options and writes the pressed one into the form's siteId. Loading, a failed
 * read and an empty list are told apart: an error shows only while there are no sites to offer,
 * and a known but empty list shows a warning.
 */
import { Text } from "react-native";
import { ErrorText } from "@/ui/ErrorText";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { siteInForce } from "./pastRepairRules";

interface Props {
  of: FormStore<"siteId">;
  /** Nothing until the sites are known. */
  offered: readonly { id: string; name: string }[] | undefined;
  /** They could not be read. */
  failed: boolean;
}

/** The site where the repair was done. */
export function PastRepairSites({ of: form, offered, failed }: Props) {
  const { colors, text } = useTheme();
  // A lone site counts as chosen without being written to the form: with siteId "" and one site
  // "s1" this gives "s1", with two sites undefined. pastRepairBody applies the same rule, so the
  // marked site is the one sent.
  const inForce = useRule(form, ({ siteId }) => siteInForce(siteId, offered ?? []));
  return (
    <Group gap="sm">
      <Text style={text.secondary}>Объект</Text>
      {!offered && failed && <ErrorText text="Не удалось загрузить. Проверьте связь" />}
      {offered?.length === 0 && (
        <Text style={[text.secondary, { color: colors.warn }]}>
          Нет объектов — добавьте объект в вебе, раздел «Объекты»
        </Text>
      )}
      {offered?.map(({ id, name }) => (
        <OptionRow
          key={id}
          title={name}
          selected={id === inForce}
          onPress={() => form.fill({ siteId: id })}
        />
      ))}
      <Refusal of="siteId" />
    </Group>
  );
}
