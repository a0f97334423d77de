/*
 * Switches between the list of count sheets and the one that is open. State holds just the id of
 * the open sheet; the sheet itself is looked up in the query's data at each render, so a reloaded
 * list brings its newer version into CountSheet by itself.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { StockCellCount } from "@/model/parts/cellCounts";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useCompanyStockRights } from "../useCompanyStockRights";
import { CountSheet } from "./CountSheet";
import { sheetTitle } from "./countRules";
import { NewCount } from "./NewCount";
import { cellCounts } from "./useCountChange";

/** Counts of the stock, cell by cell: the sheets, and the open one of them. */
export function StockCellCountsScreen() {
  const { write } = useCompanyStockRights();
  const sheets = useQuery(cellCounts());
  const [openId, setOpenId] = useState<string | null>(null);
  // Kept while a sheet is open: the next one is often of the same part.
  const [search, setSearch] = useState("");
  // Undefined for a null id, but also while the id is not in the loaded list; the screen shows the
  // list in both cases.
  const open = sheets.data?.find(({ id }) => id === openId);
  // Takes the sheet that a start or a change answered with: a cancelled one leads back to the
  // list, any other is the open one from then on.
  const show = ({ id, status }: StockCellCount) => setOpenId(status === "CANCELLED" ? null : id);
  return (
    <Screen>
      {open ? (
        <CountSheet key={open.id} sheet={open} write={write} changed={show} close={() => setOpenId(null)} />
      ) : (
        <>
          <Loaded of={sheets} wait={<Spinner />} retryTells retry="Повторить загрузку ведомостей">
            {(all) => (
              <Group gap="sm">
                {all.map((sheet) => (
                  <OptionRow key={sheet.id} title={sheetTitle(sheet)} onPress={() => setOpenId(sheet.id)} />
                ))}
              </Group>
            )}
          </Loaded>
          {write && <NewCount typed={search} onType={setSearch} started={show} />}
        </>
      )}
    </Screen>
  );
}
