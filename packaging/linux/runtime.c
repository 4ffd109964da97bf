// The first part of Vazuzevu.AppImage: unpacks the rest once for each version, then starts it. Needs no FUSE.
#define _GNU_SOURCE
#include <dirent.h>
#include <errno.h>
#include <fcntl.h>
#include <ftw.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>
#include <zstd.h>

#define MB (1ull << 20)
/** Room for the student's data, which the application needs beside its own files. */
#define SPARE (32 * MB)
#define LOOKS 50
#define LOOK_INTERVAL_US 100000
/** Longer than it takes to show a page on the slowest computer. */
#define START_LIMIT_S 60

/** The end of the file: position of the packed files, their size on the disk, and a hash for the folder's name. */
struct footer { char mark[8]; unsigned long long offset, size; char name[16]; };

static struct footer end;
static FILE *in;
static ZSTD_DStream *stream;
static char packed[1 << 17];
static ZSTD_inBuffer source = {packed, 0, 0};
/** What zstd returned last: 0 at the archive's end, where its checksum is, or an error. */
static size_t left;
/** The folder of all unpacked versions, which also has the browser's cache, and the one that they had before. */
static char cache[4400], earlier_cache[4400];
/** The folder of this version, and its name until it is complete. */
static char own[4500], unfinished[4600];
/** A file in it, from each start until the application shows a page. It isn't empty if a page has failed. */
static char mark[4700];

/** Shows a notification, as there is no terminal after a double click. */
static void tell(const char *text) {
  fprintf(stderr, "%s\n", text);
  if (getenv("VAZUZEVU_HEADLESS")) return;
  // The second fork leaves no zombie behind.
  if (!fork()) {
    if (!fork()) execlp("notify-send", "notify-send", "-u", "critical", "--", "Vazuzevu", text, (char *)0);
    _exit(0);
  }
  wait(0);
}

static int remove_entry(const char *path, const struct stat *info, int type, struct FTW *at) {
  remove(path);
  return 0;
}

static void remove_folder(const char *folder) { nftw(folder, remove_entry, 16, FTW_DEPTH | FTW_PHYS); }

static unsigned long long free_room(void) {
  static char path[sizeof cache];
  struct statvfs disk;
  strcpy(path, cache);
  // On a full disk, the folder itself may be missing.
  while (statvfs(path, &disk)) {
    char *last = strrchr(path, '/');
    if (!last) return ~0ull;
    *last = 0;
  }
  return (unsigned long long)disk.f_bavail * disk.f_frsize;
}

static void fail(const char *what) {
  static char text[8192];
  int cause = errno;
  if (*unfinished) remove_folder(unfinished);
  unsigned long long needed = end.size + SPARE, room = free_room();
  if (cause == ENOSPC || cause == EDQUOT)
    // A quota may be full although the disk isn't.
    snprintf(text, sizeof text, "Vazuzevu can't start, because this computer's disk is too full. Please delete files that you no longer need, at least %llu MB, then open Vazuzevu again.", (room < needed ? needed - room : needed) / MB + 1);
  else snprintf(text, sizeof text, "Vazuzevu can't start: %s (%s)", what, strerror(cause));
  tell(text);
  exit(1);
}

static void fail_as_damaged(void) {
  errno = EIO;
  fail("its file is damaged, please download it again");
}

static void open_archive(void) {
  // Created once, because it takes more than 100 MB of memory.
  if (!stream) stream = ZSTD_createDStream();
  left = ZSTD_initDStream(stream);
  source.pos = source.size = 0;
  fseek(in, end.offset, SEEK_SET);
}

/** Returns fewer bytes than wanted only at the archive's end, or where it is damaged. */
static size_t take(char *to, size_t wanted) {
  ZSTD_outBuffer target = {to, wanted, 0};
  while (left && !ZSTD_isError(left) && target.pos < wanted) {
    if (source.pos == source.size) {
      source.size = fread(packed, 1, sizeof packed, in);
      source.pos = 0;
      if (!source.size) break;
    }
    left = ZSTD_decompressStream(stream, &target, &source);
  }
  return target.pos;
}

static void make_folders_of(char *path) {
  for (char *at = path + 1; (at = strchr(at, '/')); at++) {
    *at = 0;
    mkdir(path, 0755);
    *at = '/';
  }
}

/**
 * Unpacks a ustar archive. With O_RDONLY, compares it instead: returns true if the archive is sound and a file isn't.
 * Supports only folders and files with plain names, which is all that the packer uses.
 */
static int unpack(const char *folder, int flags) {
  static char head[512], path[9000], piece[1 << 20], present[sizeof piece];
  int writes = flags != O_RDONLY, differs = 0;
  open_archive();
  while (take(head, 512) == 512 && head[0]) {
    size_t size = strtoull(head + 124, 0, 8);
    if (head[345]) snprintf(path, sizeof path, "%s/%.155s/%.100s", folder, head + 345, head);
    else snprintf(path, sizeof path, "%s/%.100s", folder, head);
    make_folders_of(path);
    if (head[156] == '5') continue;
    mode_t mode = strtol(head + 100, 0, 8);
    int file = open(path, flags, mode);
    if (file < 0 && writes) fail(path);
    differs |= access(path, mode & 0100 ? X_OK : F_OK);
    for (size_t padded = (size + 511) & ~511ull; padded;) {
      size_t part = padded > sizeof piece ? sizeof piece : padded;
      if (take(piece, part) != part) break;
      size_t real = size > part ? part : size;
      if (!writes) differs |= read(file, present, real) != (ssize_t)real || memcmp(present, piece, real);
      else for (size_t done = 0; done < real;) {
        ssize_t written = write(file, piece + done, real - done);
        if (written < 0) fail(path);
        done += written;
      }
      size -= real;
      padded -= part;
    }
    if (close(file) && writes) fail(path);
  }
  while (take(piece, sizeof piece));
  if (left && writes) fail_as_damaged();
  return differs && !left;
}

/** True if both paths lead to the same file or folder. */
static int is_same(const char *path, const char *other) {
  struct stat one, two;
  return !stat(path, &one) && !stat(other, &two) && one.st_ino == two.st_ino && one.st_dev == two.st_dev;
}

/** True if a process runs from this copy. */
static int is_running(const char *copy) {
  static char node[4700], program[64];
  snprintf(node, sizeof node, "%s/node", copy);
  int is_found = 0;
  DIR *processes = opendir("/proc");
  for (struct dirent *entry; !is_found && processes && (entry = readdir(processes));) {
    snprintf(program, sizeof program, "/proc/%.20s/exe", entry->d_name);
    is_found = is_same(node, program);
  }
  if (processes) closedir(processes);
  return is_found;
}

static void each_in(const char *parent, void (*visit)(const char *folder)) {
  static char path[4700];
  DIR *folders = opendir(parent);
  for (struct dirent *entry; folders && (entry = readdir(folders));) {
    size_t length = strspn(entry->d_name, "0123456789abcdef");
    snprintf(path, sizeof path, "%s/%.99s", parent, entry->d_name);
    int is_ours = length == sizeof end.name && strchr(".", entry->d_name[length]);
    if (is_ours && strcmp(path, own)) visit(path);
  }
  if (folders) closedir(folders);
}

/** Visits the folders of other versions. An incomplete one has an ending. */
static void each_other(void (*visit)(const char *folder)) {
  each_in(cache, visit);
  // Both names lead to one folder if the disk ignores case.
  if (!is_same(cache, earlier_cache)) each_in(earlier_cache, visit);
}

static void remove_unused(const char *copy) {
  static char incomplete[4700];
  if (is_running(copy)) return;
  // Renamed first, so that a power cut leaves no folder that looks complete.
  snprintf(incomplete, sizeof incomplete, "%.4600s.part", copy);
  remove_folder(rename(copy, incomplete) ? copy : incomplete);
}

static void remove_incomplete(const char *folder) {
  if (strchr(strrchr(folder, '/'), '.')) remove_folder(folder);
}

static unsigned long long unused;
static int is_any_running;
static char newest[sizeof own];
static time_t newest_time;

static int add_size(const char *path, const struct stat *info, int type, struct FTW *at) {
  unused += info->st_blocks * 512ull;
  return 0;
}

static void weigh(const char *copy) {
  struct stat info;
  if (is_running(copy)) is_any_running = 1;
  else nftw(copy, add_size, 16, FTW_PHYS);
  if (stat(copy, &info) || info.st_mtime < newest_time) return;
  newest_time = info.st_mtime;
  snprintf(newest, sizeof newest, "%s", copy);
}

/** Removes other versions if this one needs their room. Returns how much is missing even so; then nothing is removed. */
static unsigned long long make_room(void) {
  unsigned long long needed = end.size + SPARE;
  for (int looks = 0;; looks++) {
    unsigned long long room = free_room();
    if (room >= needed) return 0;
    unused = is_any_running = 0;
    each_other(weigh);
    if (room + unused >= needed) {
      each_other(remove_unused);
      return 0;
    }
    // After an update, the former version is still quitting.
    if (!is_any_running || looks == LOOKS) return needed - room - unused;
    usleep(LOOK_INTERVAL_US);
  }
}

/** True if a page is shown, or may still be. A start that has failed may run on, to download a newer version. */
static int is_in_use(void) {
  struct stat made;
  return is_running(own) && (stat(mark, &made) || made.st_size || time(0) - made.st_mtime < START_LIMIT_S);
}

/** True if a file of this version is lost or damaged, and there is room to unpack it anew in the same place. */
static int can_be_repaired(void) {
  nftw(own, add_size, 16, FTW_PHYS);
  return free_room() + unused >= end.size + SPARE && unpack(own, O_RDONLY);
}

/** Returns the folder to start from: this version's, or the former one's if there is no room for this one. */
static const char *unpack_once(void) {
  snprintf(mark, sizeof mark, "%s/needs-check", own);
  snprintf(unfinished, sizeof unfinished, "%s.part", own);
  int is_first = !is_in_use();
  // The last start has shown no page, or a page has failed: a file may be lost or damaged.
  if (is_first && !access(mark, F_OK) && can_be_repaired()) rename(own, unfinished);
  if (access(own, F_OK)) {
    each_other(remove_incomplete);
    remove_folder(unfinished);
    unsigned long long missing = make_room();
    if (missing && *newest) {
      static char text[400];
      snprintf(text, sizeof text, "There is no room for the new version of Vazuzevu, so the former one opens. Please delete files that you no longer need, at least %llu MB, then open Vazuzevu again.", missing / MB + 1);
      tell(text);
      // The former version's pages say so, too.
      snprintf(text, sizeof text, "%llu", missing / MB + 1);
      setenv("VAZUZEVU_MISSING_MB", text, 1);
      return newest;
    }
    if (missing) {
      errno = ENOSPC;
      fail(own);
    }
    unpack(unfinished, O_CREAT | O_WRONLY | O_TRUNC);
    // Renamed last, so that a folder with this name is complete, even after a power cut.
    int written = open(unfinished, O_RDONLY);
    if (written < 0 || syncfs(written) || rename(unfinished, own)) fail(own);
    close(written);
  }
  if (is_first) {
    remove(mark);
    close(open(mark, O_CREAT | O_WRONLY, 0600));
  }
  each_other(remove_unused);
  if (!is_same(cache, earlier_cache)) {
    static char earlier_lock[4500];
    snprintf(earlier_lock, sizeof earlier_lock, "%s/lock", earlier_cache);
    remove(earlier_lock);
    // Fails while a version in it is running.
    rmdir(earlier_cache);
  }
  return own;
}

int main(int count, char **words) {
  static char self[4096], path[4700];
  if (readlink("/proc/self/exe", self, sizeof self - 1) < 0 || !(in = fopen(self, "rb"))) fail("its file can't be read");
  fseek(in, -(long)sizeof end, SEEK_END);
  if (fread(&end, sizeof end, 1, in) != 1 || memcmp(end.mark, "VAZUPACK", 8)) fail_as_damaged();

  const char *caches = getenv("XDG_CACHE_HOME"), *home = getenv("HOME");
  char base[4300];
  if (caches && *caches == '/') snprintf(base, sizeof base, "%s", caches);
  else if (home && *home == '/') snprintf(base, sizeof base, "%s/.cache", home);
  else {
    errno = ENOENT;
    fail("there is no home folder");
  }
  snprintf(cache, sizeof cache, "%s/Vazuzevu", base);
  snprintf(earlier_cache, sizeof earlier_cache, "%s/vazuzevu", base);
  snprintf(own, sizeof own, "%s/%.16s", cache, end.name);

  // Held until Node.js runs: a second start waits until the files are there, and no other version removes them.
  snprintf(path, sizeof path, "%s/lock", cache);
  make_folders_of(path);
  int lock = open(path, O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  int is_locked = lock >= 0 && !flock(lock, LOCK_EX);
  if (!is_locked && access(own, F_OK)) {
    // The folder couldn't be created or written: the disk is full, or the home folder is read-only.
    errno = free_room() < MB ? ENOSPC : EACCES;
    fail(path);
  }
  // An update starts the new version with the former one's variables.
  unsetenv("VAZUZEVU_MISSING_MB");
  const char *folder = is_locked ? unpack_once() : own;
  fclose(in);

  setenv("APPIMAGE", self, 1);
  setenv("APPDIR", folder, 1);
  snprintf(path, sizeof path, "%s/node", folder);
  char **args = calloc(count + 2, sizeof *args);
  args[0] = path;
  args[1] = (char *)folder;
  for (int at = 1; at < count; at++) args[at + 1] = words[at];
  execv(path, args);
  fail(path);
}
