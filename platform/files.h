// Files by the paths that the unit uses: "\" and "/" both separate, "Z:\" is the root of the file system, a relative
// name means the current folder. Upper and lower case name the same file. Any other drive, share or fixed name exists
// only when Map gives it a target; without one every operation on it fails at once.
// File contents pass byte for byte; only names on disk are Unicode, and a path is a name as text.h has them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

int LastError();  // the system's number for the latest failure of this layer; read it before the next call

std::string CurrentFolder();  // "Z:\home\unit", no "\" at the end

// Paths that begin with prefix ("C:\", "\\SIMPC\", "C:\simio.txt", "COM3") lie at target, a path of the system
// ("/srv/cockpit"). The longest prefix wins. An empty target takes the mapping back.
void Map(const std::string& prefix, const std::string& target);
std::string Mapped(const std::string& path);      // where the mappings put it; "" when none fits
std::string Native(const std::string& path);      // for calls of the system; "" when nothing maps it
void ReadMappings(const std::string& path);       // one "prefix=target" a line; a missing file gives none
std::string FromNative(const std::string& path);  // "Z:\home" for "/home"

struct Found {
  std::string name;  // without folder
  int64_t modified;  // nanoseconds since 1970
};

// Ordinary files that fit "*" and "?" in the last part of the path, sorted by upper-case name; "*.*" means all. Hidden
// files and names that code page 1252 cannot hold are left out. A missing folder gives an empty list.
std::vector<Found> List(const std::string& pattern);

// Waiting for the disk takes some milliseconds; then even after a power cut the old or the new file is there whole. A
// file that every run of the program makes anew need not wait.
enum class Lasts { always, thisRun };

struct Content {
  std::string path;
  std::string_view bytes;
  std::string rightsOf = path;  // the file whose access rights it gets, when there is one
};
// Makes the files anew beside their places, and puts them there when all are complete. A link in the place of one is
// replaced, never followed. false: a step failed; when it was the writing, all old files stand.
bool Save(const std::vector<Content>& files, Lasts lasts = Lasts::always);
bool SaveProgram(const std::string& path, std::string_view bytes);  // the same; it can run, and only its user may write

int64_t Length(const std::string& path);  // -1: no ordinary file, or not readable
bool IsLink(const std::string& path);
// Replaces to as Save does, and adds the right to execute where from has it; onto itself: true.
bool Copy(const std::string& from, const std::string& to, Lasts lasts = Lasts::always);
bool Rename(const std::string& from, const std::string& to);  // false when to exists
// Renames over an existing file in one step.
bool Replace(const std::string& from, const std::string& to, Lasts lasts = Lasts::always);
bool Delete(const std::string& path);      // false for a missing file
bool MakeFolder(const std::string& path);  // false when it exists

// An open file closes with its object. After CloseAll every use of it fails until it is opened again.
class File {
 public:
  File() = default;
  File(const File&) = delete;
  File& operator=(const File&) = delete;
  bool Close();  // false: was not open, or not all that was written got to the disk

 protected:
  ~File() { Close(); }
  bool Take(int descriptor, const char* mode);  // closes what was open before; false for descriptor -1

  std::FILE* stream = nullptr;

 private:
  friend void CloseAll();
  File* next = nullptr;  // of the open ones
};

class TextIn : public File {
 public:
  bool Open(const std::string& path);
  bool Line(std::string& line);  // without its end, which is CR LF, LF or CR; false: no further line
  // The next line that begins with this character, which stands behind a CR or LF. Many times faster than Line.
  bool LineBeginning(char first, std::string& line);
};

// For logs and devices: it writes in place, and refuses a link. What must not be lost is written by Save.
class TextOut : public File {
 public:
  bool Open(const std::string& path, bool append = false);  // creates, and truncates unless it appends
  void Put(std::string_view text);                          // Close tells whether it worked
  void Line(std::string_view text = {});                    // ends with CR LF
};

// Positions count from 1.
class Binary : public File {
 public:
  // Creates a missing file empty. Opens for reading alone when it may not write, and through a link.
  bool Open(const std::string& path);
  int64_t Length();                             // -1 when closed
  size_t Read(int64_t at, void* to, size_t n);  // how many bytes were there; the rest is filled with 0
  bool Write(int64_t at, const void* from, size_t n);
  bool SetLength(int64_t n);
};

void CloseAll();  // every open file object of this module

}  // namespace platform
