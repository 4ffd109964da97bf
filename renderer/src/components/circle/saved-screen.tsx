import { Bookmark } from "lucide-react";
import { Screen, StatePanel } from "~/components/page-kit.tsx";
import { circleApi } from "~/lib/circle/circle-api.ts";
import { circleHref } from "~/lib/circle/links.ts";
import { useCircle } from "~/lib/circle/use-circle.ts";
import { Load } from "./load.tsx";
import { PostList } from "./posts/post-list.tsx";
import { useCircleMenu } from "./use-circle-menu.tsx";

export function CircleSavedScreen() {
  const { data: posts, error, refetch } = useCircle(["saved"], circleApi.fetchSaved);
  const menu = useCircleMenu();
  return (
    <Screen width="reading" title="Saved posts" back={circleHref.home}>
      {posts ? (
        <PostList
          posts={posts.filter(({ saved }) => saved)}
          onMenu={(post) => menu.open({ kind: "post", post })}
          empty={
            <StatePanel
              inline
              kind="empty"
              icon={Bookmark}
              title="Nothing saved yet"
              description="Use the three dots on a post to keep it here."
            />
          }
        />
      ) : (
        <Load error={error} retry={() => void refetch()} />
      )}
      {menu.sheet}
    </Screen>
  );
}
