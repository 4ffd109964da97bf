import { afterEach, expect, test, vi } from "vitest";
import { createReporter, scrub } from "./error-reports.ts";

afterEach(() => vi.unstubAllEnvs());

test("a report contains no name or account, and is sent only once", async () => {
  const request = vi.fn(async () => new Response(null, { status: 500 }));
  const { report } = createReporter({
    request,
    home: "/home/ada obi",
    appVersion: "1.0.0",
    osVersion: "Linux",
  });
  const failure = { surface: "updater:install", message: "EPERM /home/ada obi/x", fatal: true };
  expect(await Promise.all([report(failure), report(failure)])).toEqual([true, false]);
  expect(request).toHaveBeenCalledTimes(1);
  const [url, { headers, body }] = request.mock.calls[0] as unknown as [
    string,
    { headers: object; body: string },
  ];
  expect([url, headers]).toEqual([
    "https://api.vazuzevu.com/api/errors",
    { "Content-Type": "application/json" },
  ]);
  expect(JSON.parse(body)).toEqual({
    reports: [
      {
        platform: "desktop",
        surface: "updater:install",
        message: "EPERM ~/x",
        fatal: true,
        appVersion: "1.0.0",
        osVersion: "Linux",
      },
    ],
  });
});

test("the number of reports in a run is limited, and telemetry can be switched off", async () => {
  const request = vi.fn(() => Promise.reject(new Error("offline")));
  const { report } = createReporter({ request, maxPerRun: 3 });
  vi.stubEnv("VAZUZEVU_NO_TELEMETRY", "1");
  expect(await report({ surface: "main", message: "silent" })).toBe(false);
  vi.stubEnv("VAZUZEVU_NO_TELEMETRY", "");
  for (let number = 0; number < 10; number += 1) {
    expect(await report({ surface: "main", message: `e${number}` })).toBe(false);
  }
  expect(request).toHaveBeenCalledTimes(3);
});

test.each([
  ["c:/Users/Ada/app.js", "~/app.js"],
  ["at D:\\\\USERS\\\\Ada\\\\x 'C:\\Users\\Bola'", "at ~\\\\x '~'"],
  ["/Users/ada/Library and /home/bola", "~/Library and ~"],
  ["sha512 checksum mismatch", "sha512 checksum mismatch"],
])("%s is reported as %s", (text, told) => {
  expect(scrub(text, "")).toBe(told);
});
