// Signs an update of the unit, so that the unit installs it.
//   sign_update KEYFILE FILE   writes FILE.sig; makes KEYFILE when it is missing
// It prints the public key that belongs into "updatekey=" of mcdu.ini. Whoever has KEYFILE can sign updates.
#include <sys/stat.h>

#include <cstdio>
#include <string>

#include "platform/files.h"
#include "platform/text.h"
#include "platform/trust.h"

namespace {

bool SecretKey(const std::string& path, std::string& key) {
  if (platform::Length(path) >= 0) {
    platform::TextIn file;
    return file.Open(path) && file.Line(key) && !platform::PublicKey(key).empty();
  }
  key = platform::NewSecretKey();
  const mode_t usual = umask(077);  // for its owner alone
  platform::TextOut file;
  const bool open = file.Open(path);
  umask(usual);
  file.Line(key);
  return open && file.Close();
}

}  // namespace

int main(int count, char** words) {
  if (count != 3) {
    std::fprintf(stderr, "usage: sign_update KEYFILE FILE\n");
    return 2;
  }
  std::string key;
  if (!SecretKey(platform::NameFromUtf8(words[1]), key)) {
    std::fprintf(stderr, "%s holds no key and cannot be made\n", words[1]);
    return 1;
  }
  if (!platform::Sign(platform::NameFromUtf8(words[2]), key)) {
    std::fprintf(stderr, "%s cannot be signed\n", words[2]);
    return 1;
  }
  std::printf("%s\n", platform::PublicKey(key).c_str());
  return 0;
}
