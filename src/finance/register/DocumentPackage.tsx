/*
 * Offers what can be done at once with the documents of the chosen requests: share them as an
 * archive, mark them as handed over, or accept them. The hook sorts the documents by state and
 * holds both changes together with the last marked count; the component gets all of this through
 * one prop. The screen calls the hook itself because it needs isShort to decide whether the block
 * may stick to the top. Archives are asked for by request, the other changes by document, so the
 * two have separate limits.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { at } from "@/core/at";
import { openFile } from "@/media/documents";
import {
  ARCHIVE_REQUESTS_MAX,
  type DealRegisterArchiveQuery,
  HANDOFF_DOCUMENTS_MAX,
} from "@/model/finance/dealRegister";
import { dots } from "@/model/text/texts";
import { ChangeButton } from "@/ui/ChangeButton";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { useHandoff, useReview } from "./registerChanges";
import type { DealRegisterItem, RegisterPlace } from "./registerRecords";
import { packageOf } from "./registerRules";

/**
 * Exactly the maximum is still allowed; one more disables the button whose list is too long. Each
 * button is judged by its own list.
 */
const isTooMany = (documents: readonly unknown[]) => documents.length > HANDOFF_DOCUMENTS_MAX;

/** The documents of the chosen requests, and what is being done with them together. */
export function useDocumentPackage(chosen: readonly DealRegisterItem[], place: RegisterPlace) {
  // Null until a handoff succeeds, then the number it marked. Unchoosing requests doesn't reset
  // it, so the result can outlive the choice.
  const [marked, setMarked] = useState<number | null>(null);
  const documents = packageOf(chosen);
  return {
    ...documents,
    chosen,
    marked,
    handoff: useHandoff(place, setMarked),
    review: useReview(place),
    /** Its few buttons leave room for the list below them. */
    isShort: chosen.length > 0 && documents.corrections.length === 0,
  };
}

interface Props {
  of: ReturnType<typeof useDocumentPackage>;
  place: RegisterPlace;
  reviews: boolean;
}

/** What can be done with the documents of the chosen requests together. */
export function DocumentPackage({ of: documents, place, reviews }: Props) {
  const { chosen, toHandOver, corrections, toAccept, marked, handoff, review } = documents;
  const { colors } = useTheme();
  // The count stays in state after a later failure, so it is shown only while the last handoff is
  // good and no review has failed. Otherwise an old success would stand beside a new error.
  const isMarked = marked !== null && handoff.ok && !review.error;
  // With nothing chosen the block still appears if there is a result or an error to tell; the
  // buttons inside it need a choice.
  if (chosen.length === 0 && !isMarked && !handoff.error && !review.error) return null;
  return (
    <View style={[styles.package, { backgroundColor: colors.void }]}>
      {chosen.length > 0 && (
        <>
          <Archives of={chosen} place={place} hasCorrections={corrections.length > 0} />
          {corrections.length > 0 && (
            <PrimaryButton
              secondary
              title="Отметить повторную передачу"
              busy={handoff.busy}
              disabled={isTooMany(corrections)}
              onPress={() => handoff.run({ documents: corrections, isAgain: true })}
            />
          )}
          {reviews && toAccept.length > 0 && (
            <PrimaryButton
              secondary
              title="Принять переданные документы"
              busy={review.busy}
              disabled={isTooMany(toAccept)}
              onPress={() => review.run({ decision: "ACCEPTED", documents: toAccept })}
            />
          )}
          <PrimaryButton
            title="Отметить передачу"
            busy={handoff.busy}
            disabled={toHandOver.length === 0 || isTooMany(toHandOver)}
            onPress={() => handoff.run({ documents: toHandOver, isAgain: false })}
          />
        </>
      )}
      <Lines of={[isMarked && { text: dots("Отмечено документов", String(marked)), tone: "safe" }]} />
      <Failure of={[review]} />
      <Failure of={[handoff]} />
      <Lines
        of={[
          isTooMany(toHandOver) && {
            text: "Выберите не больше 60 документов для одной отметки.",
            kind: "caption",
          },
        ]}
      />
    </View>
  );
}

interface ArchivesProps {
  of: readonly DealRegisterItem[];
  place: RegisterPlace;
  hasCorrections: boolean;
}

function Archives({ of: chosen, place: { month, branch }, hasCorrections }: ArchivesProps) {
  // Counts requests, not documents: a request with five documents takes one place in the archive's
  // limit. The caption below spells the limit out, so it must change together with the constant.
  const isTooLarge = chosen.length > ARCHIVE_REQUESTS_MAX;
  const share = (name: string, scope?: "UPDATES") => {
    const ids = chosen.map(({ id }) => id).join(",");
    // Branch and scope are left out when empty, because URLSearchParams would write an undefined
    // scope as the word "undefined". Without a scope the query asks for the whole archive, with
    // UPDATES for the corrections.
    const query = {
      month,
      ...(branch && { branch }),
      ids,
      ...(scope && { scope }),
    } satisfies DealRegisterArchiveQuery;
    // The file name comes from the label and the month, such as "Документы 2026-03.zip". The
    // result is returned to the button that called share.
    return openFile(`/api/v1${at("deal-register", "zip")}?${new URLSearchParams(query)}`, {
      name: `${name} ${month}.zip`,
      mime: "application/zip",
    });
  };
  return (
    <>
      <ChangeButton
        secondary
        title={dots("Поделиться ZIP", String(chosen.length))}
        disabled={isTooLarge}
        send={() => share("Документы")}
        taken="onPhone"
      />
      {hasCorrections && (
        <ChangeButton
          secondary
          title="Поделиться ZIP с исправлениями"
          disabled={isTooLarge}
          send={() => share("Исправления", "UPDATES")}
          taken="onPhone"
        />
      )}
      <Lines
        of={[isTooLarge && { text: "Выберите не больше 20 заявок для одного архива.", kind: "caption" }]}
      />
    </>
  );
}

const styles = StyleSheet.create({
  package: { gap: spacing.sm, paddingVertical: spacing.sm },
});
