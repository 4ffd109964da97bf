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

static wchar_t self[LONGEST], folder[LONGEST], command[LONGEST * 2];
static DWORD node;
static BOOL is_named;
static HANDLE complaints;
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

/** The window is the browser's: pinned to the taskbar as it is, it would start that and not us. */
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
  // The last one, as it has the taskbar read the others.
  set(store, &PKEY_AppUserModel_ID, L"com.vazuzevu.desktop");
  store->lpVtbl->Commit(store);
  store->lpVtbl->Release(store);
  is_named = TRUE;
  return FALSE;
}

/** Keeps the latest of what the application complains of. */
static DWORD WINAPI keep_complaints(void *unused) {
  char piece[1024];
  DWORD length = 0, got;
  while (ReadFile(complaints, piece, sizeof piece, &got, 0) && got) {
    if (length + got > sizeof words - 1) length = 0;
    memcpy(words + length, piece, got);
    words[length += got] = 0;
  }
  return 0;
}

/**
 * The last line is the reason if the application has ended itself, with code 1. Below a fault in its code stands the
 * version of Node.js, and when Node.js crashes, what it wrote last is of use to its developers only.
 */
static const char *reason(DWORD code) {
  size_t length = strlen(words);
  while (length && strchr("\r\n", words[length - 1])) words[--length] = 0;
  char *line = strrchr(words, '\n');
  line = line ? line + 1 : words;
  return code == 1 && *line && strncmp(line, "Node.js v", 9) ? line : "Vazuzevu has ended unexpectedly. Please start it again.";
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
  // What came from the student's click, such as a link, goes on as it is.
  _snwprintf(command, LONGEST * 2 - 1, L"\"%ls\\node.exe\" \"%ls\" %ls", folder, folder, arguments);
  // Whoever stands in a folder keeps it from being replaced, and a browser that opens a link stands where we do.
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
  // The browser needs its window in front, and only who was clicked may pass that on.
  AllowSetForegroundWindow(ASFW_ANY);
  CloseHandle(theirs);
  HANDLE listener = CreateThread(0, 0, keep_complaints, 0, 0, 0);

  node = main.dwProcessId;
  CoInitializeEx(0, COINIT_APARTMENTTHREADED);
  for (int looks = 0; WaitForSingleObject(main.hProcess, is_named || looks == LOOKS_AT_MOST ? INFINITE : LOOK_INTERVAL_MS) == WAIT_TIMEOUT; looks++)
    EnumWindows(name_window, 0);
  DWORD code = 0;
  GetExitCodeProcess(main.hProcess, &code);
  if (!code) return 0;
  WaitForSingleObject(listener, LAST_WORDS_MS);
  return complain(reason(code));
}
