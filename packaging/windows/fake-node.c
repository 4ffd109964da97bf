// Replaces node.exe under wine, where Node.js doesn't run. Logs each start, and runs until it is started with --quit.
#include <stdio.h>
#include <string.h>
#include <windows.h>

int main(int count, char **words) {
  const char *wish = count > 2 ? words[2] : "";
  FILE *log = fopen("C:\\starts.txt", "a");
  fprintf(log, "%s %s\n", VERSION, wish);
  fclose(log);
  if (!strcmp(wish, "--crash")) {
    fprintf(stderr, "FATAL ERROR: heap out of memory\n----- Native stack trace -----\n\n18: 0000000000000000\n");
    return 134;
  }
  HANDLE end = CreateEventA(0, TRUE, FALSE, "vazuzevu-ends");
  BOOL is_first = GetLastError() != ERROR_ALREADY_EXISTS;
  if (!strcmp(wish, "--fail")) {
    fprintf(stderr, "[main] something before it\nNo browser was found.\n\377[updater] something after it\n");
    // It looks for an update, for longer than the test waits.
    WaitForSingleObject(end, 120000);
    return 1;
  }
  if (!strcmp(wish, "--quit")) SetEvent(end);
  else if (is_first) {
    WaitForSingleObject(end, 60000);
    // A closing application removes what an interrupted installer has left. This one is still at work.
    char leftover[MAX_PATH];
    snprintf(leftover, sizeof leftover, "%s.new", words[1]);
    MoveFileA(leftover, "C:\\leftover");
  }
  return 0;
}
