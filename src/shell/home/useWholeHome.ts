import { useEffect, useState } from "react";
import { readSecret, writeSecret } from "@/device/secrets";

const STORED_AS = "kalvor-home-links";

export interface WholeHome {
  isWhole: boolean;
  toggle(): void;
}

/** Whether the user wants what asks nothing of him above his requests, too. The phone remembers it. */
export function useWholeHome(): WholeHome {
  const [chosen, setChosen] = useState<boolean | null>(null);
  useEffect(() => {
    readSecret(STORED_AS)
      // A choice made while the store was being read stands.
      .then((stored) => setChosen((current) => current ?? stored === "open"))
      .catch(() => {});
  }, []);
  const isWhole = chosen ?? false;
  const toggle = () => {
    setChosen(!isWhole);
    writeSecret(STORED_AS, isWhole ? null : "open").catch(() => {});
  };
  return { isWhole, toggle };
}
