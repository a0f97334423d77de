import { useEffect, useRef } from "react";
import { useSession } from "@/core/session";
import { useEnqueuePhoto } from "../uploadProvider";
import { recoverLostPhoto } from "./photoUnderWay";

/** Looks once, at the start, for a photo whose camera outlived the app. */
export function LostPhoto() {
  const userId = useSession().user?.id;
  const enqueue = useEnqueuePhoto();
  const looked = useRef(false);
  useEffect(() => {
    if (!userId || looked.current) return;
    looked.current = true;
    recoverLostPhoto(userId, enqueue).catch(() => {});
  }, [userId, enqueue]);
  return null;
}
