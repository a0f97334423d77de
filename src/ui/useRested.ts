import { useEffect, useState } from "react";

const REST_MS = 400;

/** A typed text without the blanks around it, once the user has paused. */
export function useRested(typed: string): string {
  const [rested, setRested] = useState(typed.trim());
  useEffect(() => {
    const timer = setTimeout(() => setRested(typed.trim()), REST_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  return rested;
}
