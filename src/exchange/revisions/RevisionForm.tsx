/*
 * Lets the contractor type new sums, a reason and an optional answer day, and turns them into a
 * `propose` step. The form starts from an ended revision or empty, while its rows come from the
 * basis, which may be refreshed while the user types. When the basis reports newly agreed
 * positions, sending is blocked until the user takes their sums over. The rules for what is valid,
 * lacking or totalled are in `revisionRules`.
 */
import { useState } from "react";
import { Text } from "react-native";
import { formatRub } from "@/model/money/roubles";
import { actRevisionDraftRows } from "@/model/requests/actParts";
import { dots } from "@/model/text/texts";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { IsoDayField } from "@/ui/IsoDayField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import type { ActRevision, ActRevisionBasis } from "./revisionRecords";
import {
  agreedSums,
  dueError,
  type RevisionStep,
  revisionBody,
  revisionLacks,
  revisionTexts,
  sumError,
  sumField,
  totalText,
} from "./revisionRules";

interface Props {
  /** An ended revision to begin with. */
  from: ActRevision | null;
  /**
   * `data` is undefined until the rows arrive, and a loading text stands in for them meanwhile.
   */
  basis: { data: ActRevisionBasis | undefined; isFetching: boolean };
  act: Change<RevisionStep>;
  close(): void;
}

/** Where the contractor corrects the sums of an issued act. */
export function RevisionForm({ from, basis: { data: basis, isFetching }, act, close }: Props) {
  const { text } = useTheme();
  const form = useForm(revisionTexts(from));
  // The version of the agreed positions whose sums the user has already put in.
  const [takenOver, takeOver] = useState("");
  // Tied to the version rather than to a flag: if a refetch brings another `sourceVersion`, the
  // warning and the block return.
  const changes = basis && takenOver !== basis.sourceVersion ? basis.sourceChanges : [];
  const rows = actRevisionDraftRows(basis);
  // A position without a row counts as 0, so a newly agreed one of 7 000 reads as 0 → 7 000.
  const amountOf = (key: string) => rows.find((row) => row.key === key)?.amount ?? 0;
  const body = (typed: Readonly<Record<string, string>>): RevisionStep | null => {
    // A running refetch blocks sending too, since its answer may carry another version than the
    // one the proposal would name.
    const proposal = basis && !isFetching && changes.length === 0 && revisionBody(basis, typed);
    return proposal ? { name: "propose", body: proposal } : null;
  };
  return (
    <Form
      of={form}
      body={body}
      lacks={(typed) => (basis && changes.length === 0 ? revisionLacks(basis, typed) : [])}
      change={act}
      save="Отправить редакцию заказчику"
      cancel={close}
    >
      <FormField of={form} name="reason" label="Причина исправления" multiline maxLength={1000} />
      <IsoDayField
        of={form}
        name="dueOn"
        label="Ответ до (ГГГГ-ММ-ДД)"
        error={({ dueOn }) => dueError(dueOn ?? "")}
      />
      {!basis && <Text style={text.secondary}>Загрузка строк действующего акта…</Text>}
      {basis && changes.length > 0 && (
        <Group gap="sm">
          <Lines
            of={[
              { text: "После выпуска акта изменились согласованные позиции", tone: "warn" },
              ...changes.map(({ key, label, amount }) =>
                dots(label, `${formatRub(amountOf(key))} → ${formatRub(amount)}`),
              ),
            ]}
          />
          <PrimaryButton
            secondary
            title="Подставить согласованные суммы"
            onPress={() => {
              form.fill(agreedSums(basis));
              // Lifts the block for this version alone. Filling the sums without this would leave
              // the warning up.
              takeOver(basis.sourceVersion);
            }}
          />
        </Group>
      )}
      {rows.map(({ key, label, amount }) => (
        <Group key={key}>
          <Text style={text.body}>{dots(label, formatRub(amount))}</Text>
          <FormField
            of={form}
            name={sumField(key)}
            label={`Новая сумма: ${label}`}
            keyboardType="decimal-pad"
            error={(typed) => sumError(typed[sumField(key)])}
          />
        </Group>
      ))}
      {basis && <Total form={form} basis={basis} />}
    </Form>
  );
}

/**
 * A component of its own because `totalText` needs a loaded basis, and a hook can't be called
 * conditionally in `RevisionForm`.
 */
function Total({ form, basis }: { form: FormStore; basis: ActRevisionBasis }) {
  const { text } = useTheme();
  return <Text style={text.heading}>{useRule(form, (typed) => totalText(basis, typed))}</Text>;
}
