import type { Site } from "@/model/company/siteBodies";
import type { FormStore } from "@/ui/formStore";
import type { RequestDraft, RequestTexts, WizardViewer } from "./newRequestRules";

/** What every step of the wizard is given. */
export interface WizardStep {
  draft: RequestDraft & { site: Site | null };
  change(choice: Partial<RequestDraft>): void;
  form: FormStore<keyof RequestTexts>;
  viewer: WizardViewer;
}
