interface QueuedNeed {
  id: string;
  requestId: string;
  body?: unknown;
  /** Photo copies on the phone. */
  files?: readonly string[];
}

interface PartNeedPorts {
  create: (requestId: string, body: unknown, idempotencyKey: string) => Promise<{ id: string }>;
  upload: (needId: string, fileUri: string, idempotencyKey: string) => Promise<unknown>;
  exists: (fileUri: string) => Promise<boolean>;
  /** Whether the server refused the photo for good. */
  isPermanent: (error: unknown) => boolean;
}

/**
 * Sends an engineer's request for parts, then its photos; gives the number of photos left out. When it fails it is
 * sent again from the start: the keys keep the server from taking anything twice.
 */
export async function sendPartNeed(need: QueuedNeed, ports: PartNeedPorts): Promise<number> {
  const { id } = await ports.create(need.requestId, need.body, need.id);
  let skipped = 0;
  for (const [place, uri] of (need.files ?? []).entries()) {
    const isSent = (await ports.exists(uri)) && (await uploaded(ports, id, uri, `${need.id}-p${place}`));
    if (!isSent) skipped += 1;
  }
  return skipped;
}

async function uploaded(ports: PartNeedPorts, needId: string, uri: string, key: string): Promise<boolean> {
  try {
    await ports.upload(needId, uri, key);
    return true;
  } catch (error) {
    if (ports.isPermanent(error)) return false;
    throw error;
  }
}
