/*
 * Renders the controls above the machine list: the add button, search, branch, warranty, the match
 * count and two further lookups. It keeps no state of its own: typed text and choices go up
 * through the callbacks and come back as props. What appears depends on the user's abilities and
 * on the right to read requests, which both lookups require. The warranty registry receives the
 * search and branch in force, but not the warranty filter.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { Chips } from "@/ui/Chips";
import { Field } from "@/ui/Field";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { useSearchPlace } from "@/ui/inSight";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import type { EquipmentFilters } from "./listQueries";
import { mayFindReplacements } from "./listRules";
import { RepairWarrantyRegistry } from "./RepairWarrantyRegistry";
import { ReplacementSearch } from "./ReplacementSearch";

interface Props {
  /**
   * The raw text of the field, kept apart from filters.search, which is the text the list is
   * actually queried with.
   */
  typed: string;
  onType(text: string): void;
  branches: readonly string[];
  filters: EquipmentFilters;
  /**
   * An empty name asks for all branches, which differs from never having chosen one.
   */
  onBranch(name: string): void;
  onWarranty(filter: string): void;
  /** How many machines match, once that is known. */
  total: number | undefined;
}

/**
 * The values go into the list query unchanged; the empty one stands for no filter and must match
 * the screen's initial state.
 */
const WARRANTIES = [
  { value: "", label: "Вся техника" },
  { value: "ACTIVE", label: "На гарантии" },
  { value: "INACTIVE", label: "Без действующей гарантии" },
];

/** What stands above the machines: how to add one, and how to find one. */
export function EquipmentFilterControls(props: Props) {
  const { typed, onType, branches, filters, onBranch, onWarranty, total } = props;
  const { branchName, warranty, search } = filters;
  const { text } = useTheme();
  const { user } = useSession();
  const readsRequests = useCan()("request:read");
  return (
    <>
      {abilitiesOf(user).addCatalog && (
        <PrimaryButton title="Добавить технику" onPress={() => router.push("/equipment/new")} />
      )}
      <Field
        {...useSearchPlace()}
        label="Поиск техники"
        placeholder="Номер техники, марка или модель"
        autoCorrect={false}
        value={typed}
        onChangeText={onType}
      />
      {branches.length > 0 && (
        <Fold
          title={branchName ? `Филиал: ${branchName}` : "Все филиалы"}
          openTitle="Свернуть список филиалов"
        >
          {(close) => (
            <Group gap="sm">
              {["", ...branches].map((name) => (
                <OptionRow
                  filters
                  key={name}
                  title={name || "Все филиалы"}
                  selected={name === branchName}
                  onPress={() => {
                    // The row for all branches passes "" here. That same "" equals branchName when
                    // no branch is in force, which is how the row shows as selected.
                    onBranch(name);
                    close();
                  }}
                />
              ))}
            </Group>
          )}
        </Fold>
      )}
      <Chips label="Гарантия" value={warranty} options={WARRANTIES} onChange={onWarranty} />
      {total !== undefined && <Text style={text.secondary}>{`Машин: ${total}`}</Text>}
      {readsRequests && user && mayFindReplacements(user) && <ReplacementSearch />}
      {readsRequests && <RepairWarrantyRegistry search={search} branchName={branchName} />}
    </>
  );
}
