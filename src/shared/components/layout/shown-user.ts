import { studentName, studentPicture } from "~/lib/account/student.ts";
import { getUser } from "~/lib/session/session.ts";

/** Who the rail says is studying. */
export const shownUser = () => ({
  name: studentName(),
  email: getUser()?.email ?? "",
  picture: studentPicture(),
});
