/*
 * Draws a claim that exists, from its number and status to the buttons that move it on. Two facts
 * steer most of it: whether it is still a draft, and whether the maker is on the platform. A maker
 * on the platform brings the recipient preview, while for another one there are the Excel file
 * and, for a draft, a letter in the phone's mail app. `mayWrite` gates the steps that change the
 * claim, yet reading and sharing the PDF stay open to everyone who sees the block.
 */
import { Text } from "react-native";
import { at } from "@/core/at";
import { webUrl } from "@/core/server";
import { useCan } from "@/core/session";
import { tell } from "@/device/dialogs";
import { openLink } from "@/device/links";
import { CLAIM_STATUS_LABELS } from "@/model/warranty/claimCodes";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { ChangeButton } from "@/ui/ChangeButton";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { openClaimDraft, openClaimStep } from "../claimForms";
import { claimMail, mailAddress } from "../claimMail";
import { claimOwnerNextStep, isAssessment, missingToSend, roundRub } from "../claimTexts";
import { ClaimFulfilment } from "../compensation/ClaimFulfilment";
import { CompensationReconciliation } from "../compensation/CompensationReconciliation";
import { ClaimShipmentInspection } from "../unit/ClaimShipmentInspection";
import { ShipmentReview } from "../unit/ShipmentReview";
import { ClaimRecipientPreview } from "./ClaimRecipientPreview";
import { shareClaimFile } from "./claimFiles";
import { claimSteps, compensationText, latestDecision, partState } from "./claimRules";
import { SendClaim } from "./SendClaim";

interface Props {
  claim: ManufacturerClaim;
  mayWrite: boolean;
}

/** How far a claim is, what has come of it, and what its filer can do. */
export function FiledClaim({ claim, mayWrite }: Props) {
  const { id, number, requestId, status, manufacturer, overdue, issues, shipment } = claim;
  const { text } = useTheme();
  // Splits the two ways to the maker. For a draft with `inKalvor` false, the user shares the files
  // or writes the letter first, then marks the claim as sent through `SendClaim`.
  const { inKalvor } = manufacturer;
  const isDraft = status === "DRAFT";
  // Changes the wording alone: the section's title and the label before the recipient's name. No
  // button depends on it.
  const assessment = isAssessment(claim);
  // May be empty, and then no line is drawn for it; an overdue claim turns the line critical.
  const step = claimOwnerNextStep(claim);
  // Null when no part was asked for and none was shipped, which leaves the row out.
  const part = partState(claim);
  // `ShipmentReview` is writable in every status but WITHDRAWN, whereas editing, the letter and
  // sending need a draft. What `claimSteps` returns depends on status, maker and shipment: a draft
  // for an outside maker, for one, yields only "withdraw".
  return (
    <Section title={assessment ? "Рекламация" : "Рекламация производителю"}>
      <Group gap="sm">
        <Row label="Номер" value={number} />
        <Row label={assessment ? "Получатель" : "Производитель"} value={manufacturer.name} />
        <Row label="Статус" value={CLAIM_STATUS_LABELS[status]} />
      </Group>
      <Lines of={[step && { text: step, tone: overdue ? "crit" : undefined }, latestDecision(claim)]} />
      <Compensations claim={claim} mayWrite={mayWrite} />
      <Lines
        of={[
          issues.length > 0 && {
            text: missingToSend(issues),
            kind: "caption",
            tone: "warn",
          },
        ]}
      />
      {part && <Row label="Деталь" value={part} />}
      {shipment && (
        <ClaimShipmentInspection
          shipment={shipment}
          photoBase={`/api/v1${at("manufacturer-claims", id, "shipment", "photos")}`}
        />
      )}
      <ShipmentReview claim={claim} writable={mayWrite && status !== "WITHDRAWN"} />
      <SideBySide buttons>
        {mayWrite && isDraft && (
          <PrimaryButton secondary title="Изменить" onPress={() => openClaimDraft(requestId)} />
        )}
      </SideBySide>
      {inKalvor && <ClaimRecipientPreview id={id} />}
      <SideBySide buttons>
        <ChangeButton
          secondary
          title="Поделиться PDF"
          taken="onPhone"
          send={() => shareClaimFile(id, number, "pdf")}
        />
        {!inKalvor && (
          <ChangeButton
            secondary
            title="Поделиться Excel"
            taken="onPhone"
            send={() => shareClaimFile(id, number, "excel")}
          />
        )}
        {mayWrite && isDraft && !inKalvor && (
          <PrimaryButton secondary title="Написать письмо" onPress={() => write(claim)} />
        )}
        {mayWrite && isDraft && <SendClaim claim={claim} />}
        {mayWrite &&
          claimSteps(claim).map(({ kind, title, main }) => (
            <PrimaryButton
              key={kind}
              secondary={!main}
              title={title}
              onPress={() => openClaimStep(requestId, kind)}
            />
          ))}
      </SideBySide>
      {isDraft && !inKalvor && (
        <Text style={text.caption}>
          «Поделиться PDF» → почта: файл уйдёт вложением. В письме есть ссылка, по которой производитель может
          отвечать в КАЛВОР.
        </Text>
      )}
    </Section>
  );
}

/**
 * Opens a letter and leaves the claim as it is: it stays a draft until the user marks it as sent.
 */
function write(claim: ManufacturerClaim) {
  const { inviteToken, manufacturer } = claim;
  // Without an invite token there is no link, and the empty value goes on to `claimMail` in its
  // place.
  const link = inviteToken && `${webUrl()}/m/${inviteToken}`;
  // A rejected `openLink` is told to the user as a missing mail app; nothing else has to be
  // undone, for nothing was saved.
  openLink(mailAddress(manufacturer.email, claimMail(claim, link))).catch(() =>
    tell("Не открылось", "Нет приложения для почты"),
  );
}

/** What the maker granted, and what has come of it. */
function Compensations({ claim, mayWrite }: Props) {
  // A right of its own beside `mayWrite`: who may write claims need not be allowed to change the
  // stock. It is read before the early return to keep the order of hooks.
  const stockWrite = useCan()("stock:write");
  const { status, compensations, compensationTotal } = claim;
  if (compensations.length === 0) return null;
  // A total of 0 with compensations present reads "деталью", as there is no sum to show. An item
  // with `fulfilment` gets its own block, another just a caption; reconciliation follows for each
  // item, but only while the claim is ACCEPTED.
  return (
    <>
      <Row label="Компенсация" value={compensationTotal > 0 ? roundRub(compensationTotal) : "деталью"} />
      <Entries apart of={compensations}>
        {(item) =>
          item.fulfilment ? (
            <ClaimFulfilment claim={claim} item={item} writable={mayWrite} stockWrite={stockWrite} />
          ) : (
            <Lines of={[{ text: compensationText(item), kind: "caption" }]} />
          )
        }
      </Entries>
      {status === "ACCEPTED" &&
        compensations.map((item) => (
          <CompensationReconciliation key={item.id} claim={claim} item={item} writable={mayWrite} />
        ))}
    </>
  );
}
