// Vazuzevu.exe: starts the application without a console window, and says why when it can't go on.
#define INITGUID
#include <windows.h>
#include <propkey.h>
#include <propsys.h>
#include <shellapi.h>
#include <stdio.h>
#include <string.h>
#include <tlhelp32.h>

#define LONGEST 32768
#define LOOK_INTERVAL_MS 500
#define LOOKS_AT_MOST 120
#define LAST_WORDS_MS 1000
/** Ends the reason of a failed start; no text contains it. The application may then update itself, which takes minutes. */
#define END_OF_REASON 0xff

static wchar_t self[LONGEST], folder[LONGEST], command[LONGEST * 2];
static DWORD node;
static BOOL is_named;
static HANDLE complaints, told;
static char words[4096];

static DWORD parent_of(DWORD process) {
  PROCESSENTRY32W entry = {.dwSize = sizeof entry};
  HANDLE all = CreateToolhelp32Snapshot(TH32CS_SNAPPROCESS, 0);
  DWORD parent = 0;
  for (BOOL more = Process32FirstW(all, &entry); more && !parent; more = Process32NextW(all, &entry))
    if (entry.th32ProcessID == process) parent = entry.th32ParentProcessID;
  CloseHandle(all);
  return parent;
}

static void set(IPropertyStore *store, const PROPERTYKEY *key, wchar_t *text) {
  PROPVARIANT value = {.vt = VT_LPWSTR, .pwszVal = text};
  store->lpVtbl->SetValue(store, key, &value);
}

/** Sets the window's taskbar identity. Otherwise, pinning it would pin the browser. */
static BOOL CALLBACK name_window(HWND window, LPARAM unused) {
  static wchar_t quoted[LONGEST + 2], icon[LONGEST + 2];
  DWORD owner;
  GetWindowThreadProcessId(window, &owner);
  if (!IsWindowVisible(window) || GetWindow(window, GW_OWNER) || parent_of(owner) != node) return TRUE;
  IPropertyStore *store;
  if (FAILED(SHGetPropertyStoreForWindow(window, &IID_IPropertyStore, (void **)&store))) return TRUE;
  _snwprintf(quoted, LONGEST + 1, L"\"%ls\"", self);
  _snwprintf(icon, LONGEST + 1, L"%ls,0", self);
  set(store, &PKEY_AppUserModel_RelaunchCommand, quoted);
  set(store, &PKEY_AppUserModel_RelaunchDisplayNameResource, L"Vazuzevu");
  set(store, &PKEY_AppUserModel_RelaunchIconResource, icon);
  // Must be set last: it makes the taskbar read the other properties.
  set(store, &PKEY_AppUserModel_ID, L"com.vazuzevu.desktop");
  store->lpVtbl->Commit(store);
  store->lpVtbl->Release(store);
  is_named = TRUE;
  return FALSE;
}

/** Reads the application's error output and keeps the end of it. */
static DWORD WINAPI keep_complaints(void *unused) {
  char piece[1024], *end = 0;
  DWORD length = 0, got;
  while (!end && ReadFile(complaints, piece, sizeof piece, &got, 0) && got) {
    end = memchr(piece, END_OF_REASON, got);
    if (end) got = end - piece;
    if (length + got > sizeof words - 1) length = 0;
    memcpy(words + length, piece, got);
    words[length += got] = 0;
  }
  if (end) SetEvent(told);
  // Otherwise, the application would wait once the pipe is full.
  CloseHandle(complaints);
  return 0;
}

/** Returns the last line of the output, or a general sentence after an uncaught error or a crash of Node.js. */
static const char *reason(void) {
  if (WaitForSingleObject(told, 0)) return "Vazuzevu has ended unexpectedly. Please start it again.";
  size_t length = strlen(words);
  while (length && strchr("\r\n", words[length - 1])) words[--length] = 0;
  char *line = strrchr(words, '\n');
  return line ? line + 1 : words;
}

static int complain(const char *text) {
  static wchar_t wide[sizeof words];
  MultiByteToWideChar(CP_UTF8, 0, text, -1, wide, sizeof words);
  if (GetEnvironmentVariableW(L"VAZUZEVU_HEADLESS", 0, 0)) fwprintf(stderr, L"%ls\n", wide);
  else MessageBoxW(0, wide, L"Vazuzevu", MB_ICONERROR);
  return 1;
}

int WINAPI wWinMain(HINSTANCE instance, HINSTANCE none, PWSTR arguments, int show) {
  GetModuleFileNameW(0, self, LONGEST);
  wcscpy(folder, self);
  *wcsrchr(folder, L'\\') = 0;
  // Passes on the arguments, such as a clicked link.
  _snwprintf(command, LONGEST * 2 - 1, L"\"%ls\\node.exe\" \"%ls\" %ls", folder, folder, arguments);
  // A process locks its working folder. Child processes inherit it, so it must not be the application's folder.
  wchar_t home[LONGEST] = L"C:\\";
  GetEnvironmentVariableW(L"USERPROFILE", home, LONGEST);
  SetCurrentDirectoryW(home);

  SECURITY_ATTRIBUTES inherited = {sizeof inherited, 0, TRUE};
  HANDLE theirs;
  CreatePipe(&complaints, &theirs, &inherited, 0);
  SetHandleInformation(complaints, HANDLE_FLAG_INHERIT, 0);
  HANDLE nowhere = CreateFileW(L"NUL", GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, &inherited, OPEN_EXISTING, 0, 0);
  STARTUPINFOW start = {.cb = sizeof start, .dwFlags = STARTF_USESTDHANDLES, .hStdInput = nowhere, .hStdOutput = nowhere, .hStdError = theirs};
  PROCESS_INFORMATION main;
  if (!CreateProcessW(0, command, 0, 0, TRUE, CREATE_NO_WINDOW, 0, 0, &start, &main))
    return complain("Vazuzevu is damaged. Please install it again.");
  // Only the clicked program may let another one, the browser, bring its window to the front.
  AllowSetForegroundWindow(ASFW_ANY);
  CloseHandle(theirs);
  told = CreateEventW(0, TRUE, FALSE, 0);
  HANDLE listener = CreateThread(0, 0, keep_complaints, 0, 0, 0), ends[] = {main.hProcess, told};

  node = main.dwProcessId;
  CoInitializeEx(0, COINIT_APARTMENTTHREADED);
  for (int looks = 0; WaitForMultipleObjects(2, ends, FALSE, is_named || looks == LOOKS_AT_MOST ? INFINITE : LOOK_INTERVAL_MS) == WAIT_TIMEOUT; looks++)
    EnumWindows(name_window, 0);
  DWORD code = 0;
  GetExitCodeProcess(main.hProcess, &code);
  if (!code) return 0;
  WaitForSingleObject(listener, LAST_WORDS_MS);
  return complain(reason());
}
