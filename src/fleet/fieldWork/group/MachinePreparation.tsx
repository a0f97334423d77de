/*
 * Shows one machine of a group visit and, to those who may prepare it, a field for the tools and a
 * button for the readiness mark. Both buttons run the same change, which always sends the tools
 * and the mark together, along with the row's version. The row is looked up in the list by its
 * request, both to find that version and to tell whether the change was taken.
 */
import { api } from "@/core/api";
import { becomes } from "@/core/taken";
import type { VisitGroupPreparationInput } from "@/model/fleet/fieldVisits";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import {
  GROUP_PREPARATION,
  type GroupPreparationRow,
  groupPath,
  type groupPreparation,
} from "./groupQueries";
import { isWaiting, machineLines, toolsLine } from "./groupRules";

interface Props {
  row: GroupPreparationRow;
  /** In which the row stands. */
  list: ReturnType<typeof groupPreparation>;
}

/** The tools for one machine of a group visit, and the mark that all is at hand. */
export function MachinePreparation({ row, list }: Props) {
  return (
    <>
      <Lines of={machineLines(row)} />
      {row.canPrepare && <PreparationForm row={row} list={list} />}
    </>
  );
}

/**
 * What a press decides; the version is added only on sending.
 */
type Preparation = Omit<VisitGroupPreparationInput, "previousVersion">;

function PreparationForm({ row, list }: Props) {
  const { requestId, tools, preparedAt } = row;
  const form = useForm({ tools });
  // Spaces around the text are no edit: the button for saving the tools stays disabled for them.
  const isTyped = useRule(form, (typed) => typed.tools.trim() !== tools);
  const withVersion = useFormVersion(
    list,
    ({ rows }) => {
      // The row may have left the list, and then the version is undefined. The pair in sent has
      // the same order as the pair given to withVersion below, tools first and mark second, and
      // the two must change together.
      const read = rows.find((one) => one.requestId === requestId);
      return { version: read?.version, sent: [read?.tools, !!read?.preparedAt] };
    },
    isTyped,
  );
  const save = useChange<Preparation, unknown>({
    send: (body) =>
      withVersion(
        (previousVersion) =>
          api(groupPath(requestId, "preparation"), { method: "PUT", body: { ...body, previousVersion } }),
        [body.tools.trim(), body.prepared],
      ),
    // The record keeps a time of preparation while the body says yes or no, so the time is reduced
    // to a boolean; the tools are compared trimmed.
    taken: ({ tools: sent, prepared }) =>
      becomes(list, ({ rows }) =>
        rows.some(
          (read) =>
            read.requestId === requestId && read.tools === sent.trim() && !!read.preparedAt === prepared,
        ),
      ),
    refresh: [GROUP_PREPARATION, ["fleet", "field-work"]],
    refused: "here",
  });
  // Reads the text at the moment of the press, so the readiness button also saves tools that were
  // typed but not yet saved. The tools button in turn passes the present mark on unchanged. While
  // a check waits, the mark can't be set, but one that is set can still be removed.
  const run = (prepared: boolean) => save.run({ tools: form.get().tools, prepared });
  return (
    <>
      {/* A colleague's text, which the next press would replace, has no other place on the screen. */}
      {save.error && isTyped && <Lines of={[toolsLine(row)]} />}
      <FormField of={form} name="tools" label="Инструмент и оснащение" multiline maxLength={500} />
      <PrimaryButton
        secondary
        title="Сохранить инструмент"
        busy={save.busy}
        disabled={!isTyped}
        onPress={() => run(!!preparedAt)}
      />
      <PrimaryButton
        title={preparedAt ? "Снять отметку готовности" : "Отметить готовность"}
        busy={save.busy}
        disabled={!preparedAt && isWaiting(row)}
        onPress={() => run(!preparedAt)}
      />
      <Failure of={[save]} />
    </>
  );
}
