/*
 * Previews the claim of a fleet owner's request while it is still a draft, folded under a title.
 * It is read by request id, because no claim has been filed that could lend its own. The details
 * and photos use the same components as the preview of a filed claim.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { fleetClaimPreview } from "../queries";
import { ClaimPhotos } from "./ClaimPhotos";
import { ClaimRecipientDetails } from "./ClaimRecipientDetails";

/** The claim of a machine's owner the way its recipient will see it, before it is sent. */
export function FleetRecipientPreview({ requestId }: { requestId: string }) {
  return (
    <Fold title="Что видит производитель" openTitle="Скрыть предпросмотр">
      <Section ofCards title="Что видит производитель">
        <Seen requestId={requestId} />
      </Section>
    </Fold>
  );
}

function Seen({ requestId }: { requestId: string }) {
  const { text } = useTheme();
  const { data, isFetching, isError, refetch } = useQuery(fleetClaimPreview(requestId));
  // Checked first, so that each new reading, also one over older data, shows the spinner and never
  // an outdated claim.
  if (isFetching) return <Spinner />;
  // An answer that failed and one that is absent end alike, with a button to read again; past this
  // line `data` is certain.
  if (isError || !data)
    return <PrimaryButton secondary title="Повторить загрузку предпросмотра" onPress={() => refetch()} />;
  const { recipientName, details, photoIds, priorRepairDocument } = data;
  // With no photos the label counts 0, a warning follows, and `ClaimPhotos` draws nothing.
  return (
    <>
      <Text style={text.body}>{`${recipientName} · Черновик`}</Text>
      <ClaimRecipientDetails claim={details} />
      <Text style={text.label}>{`Фотографии · ${photoIds.length}`}</Text>
      <Lines
        of={[photoIds.length === 0 && { text: "Фото неисправности пока не загружены.", tone: "warn" }]}
      />
      <ClaimPhotos base="/api/v1/photos" photos={photoIds} />
      <Lines of={[priorRepairDocument && `Акт предыдущего ремонта · ${priorRepairDocument}`]} />
    </>
  );
}
