import { type ReactNode, useEffect, useState } from "react";
import { readSecret, writeSecret } from "@/device/secrets";
import { PrimaryButton } from "@/ui/PrimaryButton";

const STORED_AS = "kalvor-home-links";

/** Links that ask nothing of the user. The phone remembers whether he wants them above his requests. */
export function MoreLinks({ children }: { children: ReactNode }) {
  const [chosen, setChosen] = useState<boolean | null>(null);
  useEffect(() => {
    readSecret(STORED_AS)
      // A choice made while the store was being read stands.
      .then((stored) => setChosen((current) => current ?? stored === "open"))
      .catch(() => {});
  }, []);
  const open = chosen ?? false;
  const toggle = () => {
    setChosen(!open);
    writeSecret(STORED_AS, open ? null : "open").catch(() => {});
  };
  return (
    <>
      {open && children}
      <PrimaryButton secondary title={open ? "Свернуть разделы" : "Ещё разделы"} onPress={toggle} />
    </>
  );
}
