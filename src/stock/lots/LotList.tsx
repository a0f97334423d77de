/*
 * Finds lots by code, part and supplier returns, and draws them as cards. What the user types goes
 * up through `onSearch` and comes back in `search`, so the caller owns it and this component keeps
 * no copy. A factory that searches by a code also gets the installations shared by other
 * companies.
 */
import { useQuery } from "@tanstack/react-query";
import { useCan, useSession } from "@/core/session";
import { Field } from "@/ui/Field";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { LotCards } from "./LotCards";
import { LotNote } from "./LotNote";
import { sharedInstallations, stockLots } from "./lotQueries";
import { SharedInstallations } from "./SharedInstallations";

interface Search {
  number: string;
  /** Only lots of which something went back to a supplier. */
  returnsOnly: boolean;
}

export const ALL_LOTS: Search = { number: "", returnsOnly: false };

interface Props {
  /** The only code to show; without it the user types one. */
  code: string | undefined;
  partId: string | undefined;
  canEdit: boolean;
  search: Search;
  onSearch(search: Search): void;
}

export function LotList({ code: fixedCode, partId, canEdit, search, onSearch }: Props) {
  const { user } = useSession();
  const canRequest = useCan()("claim:decide");
  const { number, returnsOnly } = search;
  // An empty fixed code counts as none, in step with the field shown below. Trimming lets " А1 "
  // and "А1" share one query key.
  const code = fixedCode || number.trim();
  const list = stockLots(code, partId, returnsOnly);
  const lots = useQuery(list);
  // Shared installations are looked up by code, so an empty one asks nothing; `enabled` holds the
  // query back while the hook still runs on each render.
  const asksOwners = user?.companyMode === "FACTORY" && !returnsOnly && code !== "";
  const shared = useQuery({ ...sharedInstallations(code), enabled: asksOwners });
  // Data is undefined until it is read, so the note waits for an empty answer, and for both
  // answers when owners are asked.
  const isNothing = lots.data?.length === 0 && (!asksOwners || shared.data?.length === 0);
  return (
    <>
      {!fixedCode && (
        <>
          <PrimaryButton
            secondary
            title={returnsOnly ? "Все партии" : "Возвраты поставщикам"}
            onPress={() => onSearch({ ...search, returnsOnly: !returnsOnly })}
          />
          <Field
            label="Номер партии"
            value={number}
            onChangeText={(typed) => onSearch({ ...search, number: typed })}
            maxLength={100}
            autoCorrect={false}
          />
        </>
      )}
      <Loaded of={lots} wait={<Spinner />} failed={({ message }) => message} retry="Повторить">
        {(found) => <LotCards of={found} list={list} canEdit={canEdit} />}
      </Loaded>
      {isNothing && <LotNote text="Партии не найдены" />}
      {asksOwners && <SharedInstallations code={code} of={shared} canRequest={canRequest} />}
    </>
  );
}
