/*
 * Shows one credential as text together with what can be done to it: open its document, renew it,
 * correct a refused renewal or delete it. The `own` flag runs through all of it, choosing the
 * endpoint for deletion, the cached data in which the record should disappear, and whether the
 * renewal buttons are drawn. Renewal itself happens elsewhere: the buttons only push the form's
 * route with parameters that tell it which mode to take.
 */
import { router } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { vanishes } from "@/core/taken";
import { openFile } from "@/media/documents";
import { canRenewCredential } from "@/model/staff/credentials";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";
import { CREDENTIAL_KEYS, companyCredentials, engineerProfile } from "./credentialQueries";
import type { Credential } from "./credentialRecords";
import { credentialState, credentialTitle, isDeletable } from "./credentialRules";

interface Props {
  credential: Credential;
  /** With the document's number, where the list tells it. */
  title?: string;
  /** What is said below the question whether to delete it. */
  question?: string;
  /** An engineer's own: it can be renewed. */
  own?: boolean;
}

/** A credential of the company or of the engineer himself. */
export function CredentialRow({
  credential,
  title = credentialTitle(credential),
  question = title,
  own,
}: Props) {
  const { id, status, rejectReason } = credential;
  const remove = useChange({
    // Without a `question` from the caller the credential's title is asked about; an undefined one
    // counts as absent, because parameter defaults apply to undefined.
    ask: () => ({ title: "Удалить запись?", text: question, yes: "Удалить", destructive: true }),
    send: () =>
      api(own ? at("me", "credentials", id) : at("company", "credentials", id), { method: "DELETE" }),
    // Has to look on the same side that `send` deletes from, or the id would be sought in a list
    // that never held it.
    taken: () =>
      own
        ? vanishes(engineerProfile(), ({ credentials }) => credentials, id)
        : vanishes(companyCredentials(), (all) => all, id),
    refresh: CREDENTIAL_KEYS,
    refused: ["Не удалено", "Проверьте связь"],
  });
  return (
    <>
      <Lines
        of={[
          title,
          { ...credentialState(credential), kind: "caption" },
          status === "REJECTED" &&
            rejectReason && { text: `Причина: ${rejectReason}`, kind: "caption", tone: "crit" },
        ]}
      />
      {own && <CredentialRenewal item={credential} />}
      <Lines
        belowText={!own || !(credential.document || credential.kind === "OEM_CERTIFIED")}
        of={[isDeletable(credential) && { text: "Удалить", tone: "crit", press: remove.run }]}
      />
    </>
  );
}

/** Opens the document of an engineer's credential, and renews it or corrects a refused renewal. */
function CredentialRenewal({ item }: { item: Credential }) {
  const { id, document, brand, title, status, renewalOfId, replacedAt } = item;
  const renews = canRenewCredential(item);
  // A refused credential that renews nothing gets no correction button, and neither does a renewal
  // that has been replaced since.
  const corrects = !renews && !!renewalOfId && status === "REJECTED" && !replacedAt;
  // Exactly one of the two ids is passed. The form posts a new record for `renewalOfId` and
  // patches the existing one for `editId`, so passing the wrong one would change the wrong thing.
  // The buttons appear only when one of the modes applies, so "not renews" means a correction
  // here.
  const openForm = () =>
    router.push({
      pathname: "/engineer-credential",
      params: {
        kind: "OEM_CERTIFIED",
        initialBrand: brand ?? "",
        initialTitle: title ?? "",
        ...(renews ? { renewalOfId: id } : { editId: id }),
      },
    });
  return (
    <SideBySide buttons>
      {document && (
        <PrimaryButton
          secondary
          title={document.name}
          onPress={() => openFile(`/api/v1${at("me", "credentials", id, "document")}`, document)}
        />
      )}
      {(renews || corrects) && (
        <PrimaryButton
          secondary
          title={renews ? "Продлить аттестацию" : "Исправить продление"}
          onPress={openForm}
        />
      )}
    </SideBySide>
  );
}
