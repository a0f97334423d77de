import { useRef, useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { CatalogDuplicateCheck, CatalogDuplicateMatch } from "@/model/company/catalogDedup";
import { duplicateQuestion, duplicateView, NOTHING_ASKED } from "./duplicateRules";

/** Keeps one client or machine from getting a second card unnoticed. */
export function useCatalogDuplicateCheck(input: CatalogDuplicateCheck, enabled: boolean) {
  const [state, setState] = useState(NOTHING_ASKED);
  const asked = state.last && duplicateQuestion(input);
  const { matches, checked } = duplicateView(state, asked);
  const allowed = useRef("");

  /**
   * Whether the card may be created; fails like any call when the server can't be asked. A save that goes out again
   * with its key is not asked about: the card that would be found may be the very one that it has made.
   */
  const maySave = async (key: string): Promise<boolean> => {
    const isAllowed = key === allowed.current || (await isNew());
    if (isAllowed) allowed.current = key;
    return isAllowed;
  };
  const isNew = async (): Promise<boolean> => {
    const question = enabled ? duplicateQuestion(input) : null;
    if (!question || (matches.length > 0 && checked)) return true;
    const found = await api<CatalogDuplicateMatch[]>(at("catalog-dedup", "check"), {
      method: "POST",
      body: JSON.parse(question),
    });
    const isFree = found.length === 0;
    setState(({ stopped }) => ({
      last: { asked: question, matches: found },
      confirmed: null,
      stopped: isFree ? stopped : stopped + 1,
    }));
    return isFree;
  };

  const confirm = () => setState({ ...state, confirmed: checked ? null : asked });
  return { matches, checked, stopped: state.stopped, confirm, maySave };
}
export type DuplicateCheck = ReturnType<typeof useCatalogDuplicateCheck>;
