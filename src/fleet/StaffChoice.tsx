/*
 * Draws a radio list of people narrowed by the form's search text, and writes the chosen id back
 * into the same form. The search field itself is drawn elsewhere.
 */
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { useRule } from "@/ui/useRule";

interface Props {
  form: FormStore<"assigneeId" | "search">;
  people: readonly { id: string; fullName: string }[];
  onChosen?(): void;
}

/** The people whose names hold what is searched for, to choose one. */
export function StaffChoice({ form, people, onChosen }: Props) {
  // An empty search is contained in every name, so it lists everyone. A choice stays in the form
  // even when the search hides its row.
  const search = useRule(form, (typed) => typed.search.trim().toLowerCase());
  const assigneeId = useRule(form, (typed) => typed.assigneeId);
  return (
    <Group gap="sm" role="radiogroup">
      {people
        .filter(({ fullName }) => fullName.toLowerCase().includes(search))
        .map(({ id, fullName }) => (
          <OptionRow
            key={id}
            title={fullName}
            selected={id === assigneeId}
            onPress={() => {
              // Filled before the callback, which may then already count on the choice being in
              // the form.
              form.fill({ assigneeId: id });
              onChosen?.();
            }}
          />
        ))}
    </Group>
  );
}
