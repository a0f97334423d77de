/*
 * Shows a filed claim as its recipient gets it, on demand. The preview is read from the server
 * only once the user opens it, and is drawn only from an answer that is neither being read again
 * nor failed. The same answer then feeds the card with details, photos and files, and the history
 * below it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { at } from "@/core/at";
import type { ClaimPreview } from "@/model/warranty/claimRecords";
import { ChangeButton } from "@/ui/ChangeButton";
import { ErrorText } from "@/ui/ErrorText";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { claimPreview } from "../queries";
import { ClaimHistory } from "./ClaimHistory";
import { ClaimPhotos } from "./ClaimPhotos";
import { ClaimRecipientDetails } from "./ClaimRecipientDetails";
import { shareClaimFile } from "./claimFiles";

interface Props {
  id: string;
  /** The claim has changes that are not saved yet, so that the preview would show an older one. */
  disabled?: boolean;
}

/** A claim the way its recipient on the platform sees it. */
export function ClaimRecipientPreview({ id, disabled = false }: Props) {
  const [wanted, setWanted] = useState(false);
  // Derived, not stored: when `disabled` turns true the open preview gives way to the button,
  // while `wanted` stays true. Once the changes are saved it opens again without another press.
  const isOpen = wanted && !disabled;
  // Called before the early return, as hooks must run in the same order at each drawing; `enabled`
  // keeps it from reading while the preview is closed.
  const preview = useQuery({ ...claimPreview(id), enabled: isOpen });
  if (!isOpen) {
    return (
      <PrimaryButton
        secondary
        title="Что видит производитель"
        testID="claim-recipient-preview"
        disabled={disabled}
        onPress={() => setWanted(true)}
      />
    );
  }
  // A refetch after a failure can still carry the old error, so the spinner has precedence: error
  // text and retry button wait until `isFetching` is false.
  const { data, isFetching, isError } = preview;
  // An older picture of the claim would pass for what the recipient sees now.
  const seen = !isFetching && !isError && data;
  return (
    <>
      <PrimaryButton secondary title="Скрыть предпросмотр" onPress={() => setWanted(false)} />
      <Section ofCards title="Что видит производитель">
        {isFetching && <Spinner />}
        {isError && !isFetching && (
          <>
            <ErrorText text="Не удалось загрузить предпросмотр" />
            <PrimaryButton secondary title="Повторить" onPress={() => preview.refetch()} />
          </>
        )}
        {seen && <Seen id={id} preview={seen} />}
      </Section>
      {seen && <ClaimHistory claimId={id} events={seen.claim.events} work={seen.claim.commercialWork} />}
    </>
  );
}

/**
 * Mounted only with a finished preview, so it needs no loading or error state of its own.
 */
function Seen({ id, preview }: { id: string; preview: ClaimPreview }) {
  const { text } = useTheme();
  const { claim, recipientName, issues, missingPhotos } = preview;
  // Only DRAFT is named a draft; whatever other status the claim has, the heading calls it sent.
  // `commercialWork` may be null, and then its list of rows is empty.
  const { number, status, photoIds, commercialWork } = claim;
  return (
    <>
      <Lines
        of={[
          `${number} · ${recipientName} · ${status === "DRAFT" ? "Черновик" : "Отправленная рекламация"}`,
          ...issues.map((issue) => ({ text: issue, tone: "warn" as const })),
          missingPhotos > 0 && { text: `Недоступные фотографии · ${missingPhotos}`, tone: "warn" },
        ]}
      />
      <ClaimRecipientDetails claim={claim} />
      <Lines of={(commercialWork?.rows ?? []).map(({ title }) => title)} />
      <Text style={text.label}>{`Фотографии · ${photoIds.length}`}</Text>
      <ClaimPhotos
        base={`/api/v1${at("manufacturer-claims", id, "recipient-preview", "photos")}`}
        photos={photoIds}
      />
      <SideBySide buttons>
        <ChangeButton
          secondary
          title="Открыть PDF"
          taken="onPhone"
          send={() => shareClaimFile(id, number, "pdf")}
        />
        <ChangeButton
          secondary
          title="Открыть Excel"
          taken="onPhone"
          send={() => shareClaimFile(id, number, "excel")}
        />
      </SideBySide>
    </>
  );
}
