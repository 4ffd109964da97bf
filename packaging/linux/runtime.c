// The first part of Vazuzevu.AppImage: unpacks the rest once for each version, then starts it. Needs no FUSE.
#define _GNU_SOURCE
#include <errno.h>
#include <fcntl.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

/** The end of the file: position of the packed files, and a hash of them for the folder's name. */
struct footer { char mark[8]; unsigned long long offset; char name[16]; };

static FILE *in;
static ZSTD_DStream *stream;
static char packed[1 << 17];
static ZSTD_inBuffer source = {packed, 0, 0};

/** Shows an error in a dialog, as there is no terminal after a double click. */
static void fail(const char *what) {
  static char words[8192];
  snprintf(words, sizeof words, "Vazuzevu can't start: %s (%s)", what, strerror(errno));
  fprintf(stderr, "%s\n", words);
  execlp("notify-send", "notify-send", "--", "Vazuzevu", words, (char *)0);
  exit(1);
}

static void fail_as_damaged(void) {
  errno = EIO;
  fail("its file is damaged, please download it again");
}

static size_t take(char *to, size_t wanted) {
  ZSTD_outBuffer target = {to, wanted, 0};
  while (target.pos < wanted) {
    if (source.pos == source.size) {
      source.size = fread(packed, 1, sizeof packed, in);
      source.pos = 0;
      if (!source.size) break;
    }
    size_t left = ZSTD_decompressStream(stream, &target, &source);
    if (ZSTD_isError(left)) fail_as_damaged();
    if (!left) break;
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

/** Unpacks a ustar archive. Supports only folders and files with plain names, which is all that the packer uses. */
static void unpack(const char *folder) {
  static char head[512], path[9000], piece[1 << 20];
  while (take(head, 512) == 512 && head[0]) {
    size_t size = strtoull(head + 124, 0, 8);
    if (head[345]) snprintf(path, sizeof path, "%s/%.155s/%.100s", folder, head + 345, head);
    else snprintf(path, sizeof path, "%s/%.100s", folder, head);
    make_folders_of(path);
    if (head[156] == '5') continue;
    int file = open(path, O_CREAT | O_WRONLY | O_TRUNC, strtol(head + 100, 0, 8));
    if (file < 0) fail(path);
    for (size_t padded = (size + 511) & ~511ull; padded;) {
      size_t part = padded > sizeof piece ? sizeof piece : padded;
      if (take(piece, part) != part) fail_as_damaged();
      size_t real = size > part ? part : size;
      if (real && write(file, piece, real) != (ssize_t)real) fail(path);
      size -= real;
      padded -= part;
    }
    if (close(file)) fail(path);
  }
}

/** Unpacks under a lock: a second start waits until the files are there. */
static void unpack_once(const char *folder, unsigned long long offset) {
  static char path[4500];
  snprintf(path, sizeof path, "%.*s/lock", (int)(strrchr(folder, '/') - folder), folder);
  make_folders_of(path);
  int lock = open(path, O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (lock < 0 || flock(lock, LOCK_EX)) fail(path);
  if (access(folder, F_OK)) {
    snprintf(path, sizeof path, "%s.part", folder);
    stream = ZSTD_createDStream();
    fseek(in, offset, SEEK_SET);
    unpack(path);
    // Renamed last, so that a folder with this name is complete, even after a power cut.
    int written = open(path, O_RDONLY);
    if (written < 0 || syncfs(written) || rename(path, folder)) fail(folder);
    close(written);
  }
  close(lock);
}

int main(int count, char **words) {
  static char self[4096], folder[4400], node[4500];
  struct footer end;
  if (readlink("/proc/self/exe", self, sizeof self - 1) < 0 || !(in = fopen(self, "rb"))) fail("its file can't be read");
  fseek(in, -(long)sizeof end, SEEK_END);
  if (fread(&end, sizeof end, 1, in) != 1 || memcmp(end.mark, "VAZUPACK", 8)) fail_as_damaged();

  const char *cache = getenv("XDG_CACHE_HOME"), *home = getenv("HOME");
  if (cache && *cache == '/') snprintf(folder, sizeof folder, "%s/vazuzevu/%.16s", cache, end.name);
  else if (home && *home == '/') snprintf(folder, sizeof folder, "%s/.cache/vazuzevu/%.16s", home, end.name);
  else fail("there is no home folder");
  if (access(folder, F_OK)) unpack_once(folder, end.offset);
  fclose(in);

  setenv("APPIMAGE", self, 1);
  setenv("APPDIR", folder, 1);
  snprintf(node, sizeof node, "%s/node", folder);
  char **args = calloc(count + 2, sizeof *args);
  args[0] = node;
  args[1] = folder;
  for (int at = 1; at < count; at++) args[at + 1] = words[at];
  execv(node, args);
  fail(node);
}
