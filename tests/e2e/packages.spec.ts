import { expect, test } from "./app.ts";

test("a subject's download resumes after a broken connection, and the subject works offline", async ({
  student,
}) => {
  const ask = async (path: string) => (await fetch(student.api + path)).json();
  await ask("/switches?publish=biology&questions=100&cut=20000");

  const arrived = await student.page.evaluate(async (api) => {
    const { content, media, query } = window.vazuzevu as NonNullable<typeof window.vazuzevu>;
    const answer = await fetch(`${api}/content/download-url`, {
      method: "POST",
      headers: { "content-type": "application/json" },
      body: JSON.stringify({ subjectSlug: "biology", lean: true }),
    });
    const { signedUrl: url, checksum, packageKey } = await answer.json();
    const resumed = new Set<boolean>();
    content.onProgress((progress) => resumed.add(progress.resumed));
    const downloaded = await content.download({ slug: "biology", url, checksum });
    const installed = await content.installPackage({ slug: "biology", packageKey });
    await content.cleanupPackage("biology");
    const images = await media.prefetchSubject("biology");
    return {
      downloaded,
      resumed: [...resumed],
      installed,
      images,
      subjects: await query.listInstalledSubjects(),
    };
  }, student.api);
  expect(arrived).toMatchObject({
    downloaded: { success: true },
    resumed: [false, true],
    installed: { success: true, questions: 100, formatVersion: 3 },
    images: { failed: 0 },
    subjects: ["biology"],
  });
  expect(arrived.images.total).toBeGreaterThan(0);

  await student.disconnect();
  await student.restart();
  const shown = await student.page.evaluate(async () => {
    const { media, query } = window.vazuzevu as NonNullable<typeof window.vazuzevu>;
    const questions = await query.getPracticeQuestions("Biology", null, 100);
    const image = questions.find(({ imageUrl }) => imageUrl)?.imageUrl ?? "";
    return { dealt: questions.length, image: await media.resolveImage(image) };
  });
  expect(shown.dealt).toBeGreaterThan(0);
  expect(shown.image).toMatch(/^data:image\//);
});
