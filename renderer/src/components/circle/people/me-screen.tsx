import { Navigate } from "react-router";
import { Screen } from "~/components/page-kit.tsx";
import { circleApi } from "~/lib/circle/circle-api.ts";
import { circleHref } from "~/lib/circle/links.ts";
import { useCircle } from "~/lib/circle/use-circle.ts";
import { Load } from "../load.tsx";

/** Redirects to the student's own profile, or to the form for joining Circle. */
export function CircleMeScreen() {
  const { data: me, error, refetch, isFetchedAfterMount } = useCircle(["me"], circleApi.fetchMe);
  if (me && isFetchedAfterMount) {
    if (!me.onboarded) return <Navigate to={circleHref.welcome} replace />;
    if (me.profile) return <Navigate to={circleHref.person(me.profile.username)} replace />;
  }
  return (
    <Screen width="reading" title="My Circle profile" back={circleHref.home}>
      <Load error={error} retry={() => void refetch()} />
    </Screen>
  );
}
