import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Credential, EngineerProfile } from "./credentialRecords";

/** The signed-in engineer's own card. Others are refused, so it is not asked for again. */
export const engineerProfile = () =>
  read<EngineerProfile>(["me", "engineer-profile"], at("me", "engineer-profile"), { retry: false });

/** The credentials that the company keeps, its engineers' included. */
export const companyCredentials = () =>
  read<Credential[]>(["company", "credentials"], at("company", "credentials"));

/** What a change of a credential touches. */
export const CREDENTIAL_KEYS = [["company"], ["me", "engineer-profile"]];
