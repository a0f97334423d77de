import type { RequestDetail } from "@/model/requests/requestDetail";
import type { FormStore } from "@/ui/formStore";
import type { EditName } from "./editRules";

/** What each group of the form's fields is given. */
export interface EditField {
  form: FormStore<EditName>;
  request: RequestDetail;
  /** Whose machines and sites may be chosen; none: the company's own. */
  clientId: string | null;
}
