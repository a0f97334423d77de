import { createContext, useContext } from "react";

/** The server's errors for the fields of the form around. */
export const FieldErrors = createContext<Record<string, string>>({});

export const useFieldError = (name: string): string | undefined => useContext(FieldErrors)[name];
