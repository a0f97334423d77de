/*
 * Edits the permits of a single request by wiring PermitsField to a PUT that replaces the whole
 * list. The typed permits go out as they are, without the merge that PermitsField offers, and the
 * call carries a version of the request instead. The parent holds the editing flag and gets it
 * back as a prop.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { useFormVersion } from "@/ui/useFormVersion";
import { requestDetail } from "../queries";
import { arePermits } from "./assignRules";
import { PermitsField } from "./PermitsField";

interface Props {
  request: RequestDetail;
  /** Something is typed that has not been saved. */
  isEditing: boolean;
  onEditing(editing: boolean): void;
}

/** The permits that this one request asks for. */
export function RequiredPermits({ request, isEditing, onEditing }: Props) {
  const { id, requiredPermits } = request;
  const detail = requestDetail(id);
  // The version and the permits are picked from the same reading, so they belong together;
  // `updatedAt` serves as the version.
  const withVersion = useFormVersion(
    detail,
    (read) => ({ version: read.updatedAt, sent: read.requiredPermits }),
    isEditing,
  );
  return (
    <PermitsField
      label="Требования к допускам"
      placeholder="Один допуск на строку"
      titles={requiredPermits}
      save="Сохранить требования"
      send={(permits) =>
        withVersion(
          (ifMatch) =>
            api(at("requests", id, "assign-requirements"), {
              method: "PUT",
              body: { permits },
              ifMatch,
            }),
          permits,
        )
      }
      taken={(permits) => holds(detail, (read) => arePermits(read.requiredPermits, permits))}
      onEditing={onEditing}
    />
  );
}
