/*
 * Shows one supplier contact with its details and price list, and offers removal to those who may
 * do it. The wording comes from `supplierLines` and `priceListTexts`. Removal goes through
 * `useChange`, which gets the question, the request and the query key to refresh, so the card
 * keeps no copy of the list.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { vanishes } from "@/core/taken";
import type { SupplierContact } from "@/model/parts/priceRecords";
import { Card } from "@/ui/Card";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { supplierContacts } from "../queries";
import { priceListTexts, supplierLines } from "./supplierRules";

interface Props {
  contact: SupplierContact;
  mayRemove: boolean;
}

export function SupplierCard({ contact, mayRemove }: Props) {
  const { text, tone } = useTheme();
  const { id, name, inKalvor, priceList } = contact;
  // Without a price list this stays empty and the caption is left out. The age is measured anew at
  // each render.
  const prices = priceList && priceListTexts(priceList, new Date());
  // The button below calls `remove.run`; the question is built from the contact's current name.
  const remove = useChange({
    ask: () => ({
      title: "Убрать из списка?",
      text: `${name}: его ответы и заказы в запросах останутся`,
      yes: "Убрать",
      destructive: true,
    }),
    send: () => api(at("supplier-contacts", id), { method: "DELETE" }),
    // The query's data is the list itself, so `all` is passed on unchanged.
    taken: () => vanishes(supplierContacts(), (all) => all, id),
    refresh: [["supplier-contacts"]],
    refused: ["Не удалено", "Повторите"],
  });
  return (
    <Card>
      <Group>
        <Text style={text.body}>
          {name}
          {inKalvor && <Text style={tone.safe}> · в КАЛВОР</Text>}
        </Text>
        <Lines of={supplierLines(contact)} />
        {prices && (
          <Text style={text.caption}>
            {prices.text}
            {prices.mark && <Text style={tone[prices.tone]}>{prices.mark}</Text>}
          </Text>
        )}
        {mayRemove && <Lines belowText of={[{ text: "Убрать", tone: "crit", press: remove.run }]} />}
      </Group>
    </Card>
  );
}
