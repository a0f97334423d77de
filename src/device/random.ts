import { randomUUID } from "expo-crypto";

// The phone's script engine has no random source of its own that identifiers could trust.
const target = globalThis as { crypto?: { randomUUID?: () => string } };
target.crypto ??= {};
target.crypto.randomUUID ??= randomUUID;
