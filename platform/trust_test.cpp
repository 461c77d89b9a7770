/*
 * Runs signing and password hashing against real files and the real library. One test pins the
 * results to published vectors, and the others damage one thing at a time and expect a refusal.
 */
#include "platform/trust.h"

#include <gtest/gtest.h>

#include <fstream>

#include "platform/files.h"
#include "platform/test_folder.h"
#include "platform/text.h"

namespace platform {
namespace {

class Trust : public testing::Test {
 protected:
  // The stream is a temporary, so the file is closed at the end of the statement and complete for
  // the next call. Earlier content is replaced.
  static void Write(const char* name, const std::string& content) { std::ofstream(name, std::ios::binary) << content; }

  TestFolder folder;
};

// The first two test vectors of RFC 8032: they keep signatures made elsewhere valid.
TEST_F(Trust, TheSignatureIsPlainEd25519) {
  EXPECT_EQ(PublicKey("4ccd089b28ff96da9db6c346ec114e0f5b8a319f35aba624da8cf6ed4fb8a6fb"),
            "3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c");
  Write("mcdu.update", "\x72");
  ASSERT_TRUE(Sign("mcdu.update", "4ccd089b28ff96da9db6c346ec114e0f5b8a319f35aba624da8cf6ed4fb8a6fb"));
  std::ifstream file("mcdu.update.sig", std::ios::binary);
  const std::string signature((std::istreambuf_iterator<char>(file)), {});
  ASSERT_EQ(signature.size(), 64U);
  // Ed25519 draws no random numbers when signing, so the same key and message must give these
  // bytes on each run.
  EXPECT_EQ(signature.substr(0, 4), "\x92\xA0\x09\xA9");
}

TEST_F(Trust, OnlyExactlyTheSignedBytesAreTrusted) {
  const std::string key = NewSecretKey(), publicKey = PublicKey(key);
  Write("mcdu.update", "program");
  // There is no signature file yet.
  EXPECT_FALSE(Signed("mcdu.update", publicKey));
  ASSERT_TRUE(Sign("mcdu.update", key));
  EXPECT_TRUE(Signed("mcdu.update", publicKey));
  EXPECT_TRUE(Signed("mcdu.update", Upper(publicKey)));
  // In turn: no key, a valid key of another pair, one byte too many, one too few, and the right
  // length with characters that are no digits.
  for (const std::string& wrong :
       {std::string(), PublicKey(NewSecretKey()), publicKey + "00", publicKey.substr(2), "zz" + publicKey.substr(2)}) {
    EXPECT_FALSE(Signed("mcdu.update", wrong)) << wrong;
  }

  Write("mcdu.update", "program ");
  EXPECT_FALSE(Signed("mcdu.update", publicKey));
  // The signed content is put back, so that the refusal below can only come from the length of the
  // signature.
  Write("mcdu.update", "program");
  std::filesystem::resize_file("mcdu.update.sig", 65);
  EXPECT_FALSE(Signed("mcdu.update", publicKey));
  EXPECT_FALSE(Signed("missing", publicKey));
  // Asking for a missing file must not leave an empty one behind.
  EXPECT_FALSE(std::filesystem::exists("missing"));
}

TEST_F(Trust, AStoredPasswordSurvivesLowerCaseAndHidesTheText) {
  const std::string stored = HashPassword("SECRET");
  EXPECT_TRUE(IsHash(stored));
  // The settings are read in lower case, which must not alter a stored hash.
  EXPECT_EQ(stored, Lower(stored));
  // Same password, different salt.
  EXPECT_NE(stored, HashPassword("SECRET"));
  EXPECT_TRUE(CheckPassword("SECRET", stored));
  for (const char* text : {"", "secret", "SECRET "}) EXPECT_FALSE(CheckPassword(text, stored)) << text;

  EXPECT_FALSE(IsHash("secret"));
  // The last two are one digit short and one too long, so the mark is intact and the count of
  // digits decides.
  for (const std::string& damaged :
       {std::string(), std::string("secret"), stored.substr(0, stored.size() - 1), stored + "0"}) {
    EXPECT_FALSE(CheckPassword("SECRET", damaged)) << damaged;
  }
}

}  // namespace
}  // namespace platform
