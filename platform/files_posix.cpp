/*
 * Carries out the program's file operations on a POSIX system. Paths pass through Native first,
 * and an empty result stands for a path that leads nowhere. Save, SaveProgram and Copy write a
 * Draft beside the target, close it and then move it into place, so the target holds either the
 * old bytes or the new ones. TextIn, TextOut and Binary instead hand a descriptor to File::Take,
 * which hangs the object in the list openFiles until Close or CloseAll takes it out. Failures come
 * back as false, -1 or an empty list, and LastError reads the cause from errno.
 */
#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <list>
#include <optional>
#include <utility>

#include "platform/files.h"
#include "platform/text.h"

namespace platform {
namespace {

constexpr mode_t kMayRun = 0111, kOthersWrite = 0022, kAllRights = 0777;

File* openFiles = nullptr;

// "*" stands for any characters, "?" for one.
bool Fits(std::string_view name, std::string_view mask) {
  // A mismatch goes back to the last star alone, lets it swallow one more character and tries
  // again from there. For the name AXAB and the mask *AB, A fits, X does not fit B, so the star
  // takes A and then X, and AB fits the rest.
  size_t at = 0, in = 0, star = std::string_view::npos, afterStar = 0;
  while (at < name.size()) {
    if (in < mask.size() && mask[in] == '*') {
      star = in++;
      afterStar = at;
    } else if (in < mask.size() && (mask[in] == '?' || mask[in] == name[at])) {
      in++;
      at++;
    } else if (star != std::string_view::npos) {
      in = star + 1;
      at = ++afterStar;
    } else {
      return false;
    }
  }
  return mask.find_first_not_of('*', in) == std::string_view::npos;
}

// Opens an ordinary file for reading; -1: there is none. A pipe of that name does not block the program.
int OpenOrdinary(const std::string& path, int flags) {
  const std::string native = Native(path);
  if (native.empty()) return -1;
  const int descriptor = open(native.c_str(), flags | O_NONBLOCK | O_CLOEXEC, 0666);
  struct stat state;
  if (descriptor < 0 || (fstat(descriptor, &state) == 0 && S_ISREG(state.st_mode))) return descriptor;
  close(descriptor);
  errno = EINVAL;
  return -1;
}

bool WriteAll(int descriptor, const char* from, size_t n, off_t at) {
  while (n > 0) {
    const ssize_t written = pwrite(descriptor, from, n, at);
    if (written <= 0) return false;
    from += written;
    at += written;
    n -= written;
  }
  return true;
}

bool CopyBytes(int from, int to) {
  std::array<char, 1 << 15> block;  // not cleared: most files copied are small, and some are copied at every prediction
  off_t at = 0;
  for (;;) {
    const ssize_t n = pread(from, block.data(), block.size(), at);
    if (n <= 0) return n == 0;
    if (!WriteAll(to, block.data(), n, at)) return false;
    at += n;
  }
}

// Puts one file in the place of another in one step. Many disks write it out first when it is renamed over the old
// one, but not when the two change places.
bool TakePlace(const std::string& source, const std::string& target, Lasts lasts) {
  struct stat old;
  // Equal paths must not be exchanged: the swap would change nothing, and the unlink after it
  // would delete the one file. Folders and links are left to rename, which refuses to put a file
  // over a folder.
  const bool replaces = source != target && lstat(target.c_str(), &old) == 0 && S_ISREG(old.st_mode);
  if (lasts == Lasts::thisRun && replaces &&
      renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_EXCHANGE) == 0) {
    unlink(source.c_str());
    return true;
  }
  return rename(source.c_str(), target.c_str()) == 0;
}

// The new name of a file is on the disk only when its folder is.
void FlushFolderOf(const std::string& native) {
  // For /a/b this opens /a/. and for a bare b the current folder, because rfind then gives npos
  // and npos + 1 wraps to 0.
  const int folder = open((native.substr(0, native.rfind('/') + 1) + ".").c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) return;
  fsync(folder);
  close(folder);
}

std::optional<mode_t> RightsOf(const std::string& native) {
  struct stat state;
  if (lstat(native.c_str(), &state) != 0 || !S_ISREG(state.st_mode)) return {};
  return state.st_mode & kAllRights;
}

// A new file beside its place: no reader ever sees half of it, and a program that runs from the old one goes on. It is
// deleted with the object unless it has taken its place.
class Draft {
 public:
  Draft(std::string place, Lasts howLong) : target(std::move(place)), lasts(howLong) {}
  Draft(const Draft&) = delete;
  Draft& operator=(const Draft&) = delete;
  ~Draft() {
    // Closing and deleting may set errno, but the caller still wants the reason why the draft
    // failed.
    const int failure = errno;
    if (descriptor >= 0) close(descriptor);
    if (!name.empty()) unlink(name.c_str());
    errno = failure;
  }

  // Without rights it has those of any new file. What a crash or a stranger has left under its name goes first.
  bool Create(std::optional<mode_t> rights) {
    if (target.empty()) return false;
    const std::string beside = target + ".new";
    unlink(beside.c_str());
    // O_EXCL refuses a name that exists, even as a link, so the bytes land in a file made right
    // here.
    descriptor = open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, rights.value_or(0666));
    if (descriptor < 0) return false;
    name = beside;
    if (rights) fchmod(descriptor, *rights);  // some network disks refuse this, and need none
    return true;
  }
  // Write or CopyFrom may run once per draft, between Create and Move, because Finish closes the
  // descriptor.
  bool Write(std::string_view bytes) { return WriteAll(descriptor, bytes.data(), bytes.size(), 0) && Finish(); }
  bool CopyFrom(int source) { return CopyBytes(source, descriptor) && Finish(); }

  bool Move() {
    if (!TakePlace(name, target, lasts)) return false;
    name.clear();
    return true;
  }
  void Settle() const {
    if (lasts == Lasts::always) FlushFolderOf(target);
  }
  bool Commit() {
    if (!Move()) return false;
    Settle();
    return true;
  }

 private:
  bool Finish() {
    // The flush comes before the move, or a crash could leave the new name with incomplete
    // content. The result of close counts as well, since some file systems report a failed write
    // just there.
    const bool flushed = lasts == Lasts::thisRun || fsync(descriptor) == 0 || errno == EINVAL;  // a disk that cannot
    return flushed && close(std::exchange(descriptor, -1)) == 0;
  }

  std::string target, name;
  Lasts lasts;
  int descriptor = -1;
};

}  // namespace

int LastError() {
  return errno;
}

std::vector<Found> List(const std::string& pattern) {
  std::vector<Found> found;
  // Without a separator npos + 1 wraps to 0, and the whole pattern is the mask for the current
  // folder.
  const size_t name = pattern.find_last_of("\\/") + 1;
  const std::string folder = name == 0 ? "." : Native(pattern.substr(0, name));
  std::string mask = Upper(pattern.substr(name));
  if (mask == "*.*") mask = "*";
  DIR* const entries = folder.empty() ? nullptr : opendir(folder.c_str());
  if (!entries) return found;
  while (const dirent* entry = readdir(entries)) {
    std::string text;
    struct stat state;
    if (entry->d_name[0] == '.' || !FromUtf8(entry->d_name, text) || !Fits(Upper(text), mask)) continue;
    if (fstatat(dirfd(entries), entry->d_name, &state, 0) != 0 || !S_ISREG(state.st_mode)) continue;
    found.push_back({text, state.st_mtim.tv_sec * int64_t{1'000'000'000} + state.st_mtim.tv_nsec});
  }
  closedir(entries);
  std::sort(found.begin(), found.end(), [](const Found& a, const Found& b) {
    // Names that differ in case alone are ordered by their own spelling, so the result does not
    // hang on the order of readdir.
    return std::pair(Upper(a.name), a.name) < std::pair(Upper(b.name), b.name);
  });
  return found;
}

bool Save(const std::vector<Content>& files, Lasts lasts) {
  // A Draft can be neither copied nor moved in memory, so it needs a container that leaves its
  // elements where they are. Leaving early destroys the list and deletes the drafts that have not
  // taken their place.
  std::list<Draft> drafts;
  for (const Content& file : files) {
    Draft& draft = drafts.emplace_back(Native(file.path), lasts);
    if (!draft.Create(RightsOf(Native(file.rightsOf))) || !draft.Write(file.bytes)) return false;
  }
  // No waiting between the moves: files that belong together change as nearly at once as can be.
  if (!std::ranges::all_of(drafts, &Draft::Move)) return false;
  std::ranges::for_each(drafts, &Draft::Settle);
  return true;
}

bool SaveProgram(const std::string& path, std::string_view bytes) {
  const std::string target = Native(path);
  Draft draft(target, Lasts::always);
  // The owner gets full rights and others lose theirs to write: 0664 becomes 0764 and then 0744. A
  // program that is not there yet gets 0700.
  return draft.Create((RightsOf(target).value_or(0) | S_IRWXU) & ~kOthersWrite) && draft.Write(bytes) && draft.Commit();
}

bool IsLink(const std::string& path) {
  struct stat state;
  return lstat(Native(path).c_str(), &state) == 0 && S_ISLNK(state.st_mode);
}

int64_t Length(const std::string& path) {
  const std::string native = Native(path);
  struct stat state;
  if (native.empty() || stat(native.c_str(), &state) != 0 || access(native.c_str(), R_OK) != 0) return -1;
  return S_ISREG(state.st_mode) ? state.st_size : -1;
}

bool Copy(const std::string& from, const std::string& to, Lasts lasts) {
  const std::string target = Native(to);
  const int source = target.empty() ? -1 : OpenOrdinary(from, O_RDONLY);
  if (source < 0) return false;
  struct stat old {};
  struct stat now {};
  fstat(source, &now);
  bool done;
  // Device and inode reveal the same file behind another spelling or a link; then there is nothing
  // to copy.
  if (stat(target.c_str(), &old) == 0 && old.st_dev == now.st_dev && old.st_ino == now.st_ino) {
    done = true;
  } else {
    Draft draft(target, lasts);
    // The target keeps its rights and gains the source's run bits: a target of 0644 and a source
    // of 0755 give 0755.
    const mode_t rights = RightsOf(target).value_or(now.st_mode & kAllRights) | (now.st_mode & kMayRun);
    done = draft.Create(rights) && draft.CopyFrom(source) && draft.Commit();
  }
  close(source);
  return done;
}

bool Rename(const std::string& from, const std::string& to) {
  const std::string source = Native(from), target = Native(to);
  if (source.empty() || target.empty()) return false;
  if (renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0) return true;
  if (errno != EINVAL && errno != ENOSYS) return false;
  // This disk cannot do both in one step.
  struct stat state;
  if (lstat(target.c_str(), &state) != 0) return rename(source.c_str(), target.c_str()) == 0;
  errno = EEXIST;
  return false;
}

bool Replace(const std::string& from, const std::string& to, Lasts lasts) {
  const std::string source = Native(from), target = Native(to);
  if (source.empty() || target.empty() || !TakePlace(source, target, lasts)) return false;
  if (lasts == Lasts::always) FlushFolderOf(target);
  return true;
}

bool Delete(const std::string& path) {
  const std::string native = Native(path);
  return !native.empty() && unlink(native.c_str()) == 0;
}

bool MakeFolder(const std::string& path) {
  const std::string native = Native(path);
  return !native.empty() && mkdir(native.c_str(), 0777) == 0;
}

bool File::Take(int descriptor, const char* mode) {
  Close();
  if (descriptor < 0) return false;
  stream = fdopen(descriptor, mode);
  if (!stream) {
    close(descriptor);
    return false;
  }
  next = std::exchange(openFiles, this);
  return true;
}

bool File::Close() {
  if (!stream) return false;
  File** link = &openFiles;
  while (*link != this) link = &(*link)->next;
  *link = next;
  // Must be asked before fclose ends the stream: it remembers a failed write that Put did not
  // report.
  const bool sound = !std::ferror(stream);
  return std::fclose(std::exchange(stream, nullptr)) == 0 && sound;
}

void CloseAll() {
  while (openFiles) openFiles->Close();
}

bool TextIn::Open(const std::string& path) {
  return Take(OpenOrdinary(path, O_RDONLY), "r");
}

bool TextIn::Line(std::string& line) {
  line.clear();
  if (!stream) return false;
  int c = getc_unlocked(stream);
  if (c == EOF) return false;
  while (c != EOF && c != '\r' && c != '\n') {
    line += static_cast<char>(c);
    c = getc_unlocked(stream);
  }
  if (c == '\r') {
    // A lone carriage return ends a line as well, so the character after it goes back unless it
    // completes the pair.
    const int after = getc_unlocked(stream);
    if (after != '\n' && after != EOF) std::ungetc(after, stream);
  }
  return true;
}

bool TextIn::LineBeginning(char first, std::string& line) {
  char* passed = nullptr;
  size_t room = 0;
  bool found = false;
  for (bool atLineStart = true; stream && !found; atLineStart = false) {
    const ssize_t n = getdelim(&passed, &room, static_cast<unsigned char>(first), stream);
    if (n < 1 || passed[n - 1] != first) break;
    // getdelim stops behind each first, and the character before it tells whether it begins a
    // line. With > and the text a>b, newline, >c, the piece a> fails; the next one ends in newline
    // and > and is taken. A piece of one character counts on the first pass alone, so the stream
    // must stand at a line start when this is called.
    found = n == 1 ? atLineStart : passed[n - 2] == '\r' || passed[n - 2] == '\n';
  }
  std::free(passed);
  line.clear();
  if (!found) return false;
  Line(line);
  line.insert(line.begin(), first);
  return true;
}

bool TextOut::Open(const std::string& path, bool append) {
  // Writes out the former text first, in case the same path is about to be truncated or appended
  // to.
  Close();
  const std::string native = Native(path);
  if (native.empty()) return false;
  const int flags = O_WRONLY | O_CREAT | O_NOFOLLOW | O_CLOEXEC | (append ? O_APPEND : O_TRUNC);
  return Take(open(native.c_str(), flags, 0666), append ? "a" : "w");
}

void TextOut::Put(std::string_view text) {
  if (stream) std::fwrite(text.data(), 1, text.size(), stream);
}

void TextOut::Line(std::string_view text) {
  Put(text);
  Put("\r\n");
}

bool Binary::Open(const std::string& path) {
  Close();
  const int descriptor = OpenOrdinary(path, O_RDWR | O_CREAT | O_NOFOLLOW);
  // A file that cannot be written is still opened for reading; Write then fails.
  return descriptor >= 0 ? Take(descriptor, "r+") : Take(OpenOrdinary(path, O_RDONLY), "r");
}

int64_t Binary::Length() {
  struct stat state;
  return stream && fstat(fileno(stream), &state) == 0 ? state.st_size : -1;
}

size_t Binary::Read(int64_t at, void* to, size_t n) {
  char* const bytes = static_cast<char*>(to);
  size_t got = 0;
  while (stream && at > 0 && got < n) {
    // Positions count from 1: reading 4 bytes at 4 from a file of 5 starts at offset 3, gets 2 and
    // leaves 2 zeros.
    const ssize_t more = pread(fileno(stream), bytes + got, n - got, at - 1 + static_cast<int64_t>(got));
    if (more <= 0) break;
    got += more;
  }
  std::fill(bytes + got, bytes + n, 0);
  return got;
}

bool Binary::Write(int64_t at, const void* from, size_t n) {
  return stream && at > 0 && WriteAll(fileno(stream), static_cast<const char*>(from), n, at - 1);
}

bool Binary::SetLength(int64_t n) {
  return stream && ftruncate(fileno(stream), n) == 0;
}

}  // namespace platform
