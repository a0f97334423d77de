/*
 * Lists the buyer's own suppliers with a tick for those to be asked. It keeps no state: the ticks
 * come from picked, and a press is handed to the caller through toggle.
 */
import { Text } from "react-native";
import type { SupplierContact } from "@/model/parts/priceRecords";
import { SUPPLIER_CONTACT_STATS_DAYS } from "@/model/parts/quoteCodes";
import { CheckRow } from "@/ui/CheckRow";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { supplierContactStatsText } from "../supplierFigures";

interface Props {
  contacts: readonly SupplierContact[];
  /**
   * Ids of contacts. The caller may still be working them out from price hints, so they can change
   * without a press.
   */
  picked: readonly string[];
  /** They were ticked by what is known of them. */
  isAutomatic: boolean;
  /**
   * Gets the id alone; the caller looks whether it is in picked and adds or removes it.
   */
  toggle(contactId: string): void;
}

/** The buyer's own suppliers, who are asked by link. */
export function OwnSuppliers({ contacts, picked, isAutomatic, toggle }: Props) {
  const { text } = useTheme();
  // A buyer without own suppliers sees no heading either.
  if (contacts.length === 0) return null;
  // The caption explains ticks the buyer didn't make, so it needs both an automatic choice and at
  // least one tick. In a supplier's caption the leading empty string makes join begin with a line
  // break; the filter removes only null, the case of no statistics text, and so leaves that empty
  // string in place.
  return (
    <>
      <Group>
        <Text role="heading" style={text.heading}>
          И моим поставщикам — по ссылке
        </Text>
        {isAutomatic && picked.length > 0 && (
          <Text style={text.caption}>
            {`Отмечены магазины, у которых эти артикулы есть в прайсе или которые отвечали на запросы за ${SUPPLIER_CONTACT_STATS_DAYS} дней, — снимите лишние.`}
          </Text>
        )}
      </Group>
      {contacts.map(({ id, name, email, stats }) => (
        <CheckRow key={id} checked={picked.includes(id)} onToggle={() => toggle(id)}>
          <Text style={text.body}>{name}</Text>
          <Text style={text.caption}>
            {[
              "",
              email ? `письмо на ${email}` : "без почты — ссылку отправите из запроса",
              supplierContactStatsText(stats),
            ]
              .filter((line) => line !== null)
              .join("\n")}
          </Text>
        </CheckRow>
      ))}
    </>
  );
}
