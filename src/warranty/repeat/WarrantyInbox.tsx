/*
 * Lists the warranty cases brought to the service inside a fold, with a button that switches
 * between all of them and the overdue ones.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Fold } from "@/ui/Fold";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { warrantyInbox } from "./caseQueries";
import { InboxCase } from "./InboxCase";

/** Repairs of the service that did not hold, as customers have brought them back. */
export function WarrantyInbox() {
  return (
    <Fold title="Гарантийные обращения" openTitle="Свернуть гарантийные обращения">
      <Cases />
    </Fold>
  );
}

function Cases() {
  const [onlyOverdue, setOnlyOverdue] = useState(false);
  // The flag goes into the query options, so a switch asks for the other list instead of filtering
  // the one at hand. The same flag picks the text for an empty list and is handed to each
  // InboxCase, which has to know the list it stands in.
  const cases = useQuery(warrantyInbox(onlyOverdue));
  return (
    <>
      <PrimaryButton
        secondary
        title={onlyOverdue ? "Показать все обращения" : "Только просроченные"}
        onPress={() => setOnlyOverdue(!onlyOverdue)}
      />
      <Loaded
        of={cases}
        wait="Загрузка обращений…"
        failed={({ message }) => message}
        retry="Повторить"
        empty={onlyOverdue ? "Просроченных обращений нет." : "Входящих гарантийных обращений нет."}
      >
        {(items) => items.map((item) => <InboxCase key={item.id} item={item} onlyOverdue={onlyOverdue} />)}
      </Loaded>
    </>
  );
}
