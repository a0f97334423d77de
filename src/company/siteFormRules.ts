import { normalizePhone } from "@/model/text/phones";
import { tooShort } from "@/ui/tooShort";

type SiteTexts = Record<"address" | "name" | "contactName" | "contactPhone", string>;

/** A site without a name goes by its address; one without a client is the company's own. */
export function siteBody(typed: SiteTexts, clientId: string | null) {
  const address = typed.address.trim();
  if (tooShort(address)) return null;
  return {
    ...(clientId && { clientId }),
    name: typed.name.trim() || address,
    address,
    contactName: typed.contactName.trim() || null,
    contactPhone: normalizePhone(typed.contactPhone) || null,
  };
}
export type SiteBody = NonNullable<ReturnType<typeof siteBody>>;
