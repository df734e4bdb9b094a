/*
 * Holds the ciphers and checksums to fixed results, so that data exchanged with other programs
 * stays readable, and checks that damaged input is reported and not returned as text. The AES
 * tests share one key of 32 characters.
 */
#include <gtest/gtest.h>

#include "framework/core/objects/Tools.h"
#include "framework/data/Crc16.h"
#include "framework/data/DataClasses.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/GameEncryption.h"

using namespace Module;

static const std::string key = "0123456789abcdef0123456789abcdef";

TEST(Ciphers, AgreeWithOtherPrograms) {
    EXPECT_EQ(EncryptionHelper::AesEncrypt("[]", key), "TfE7cAHN4KXOOw1H64GgOQ==");
    EXPECT_EQ(
        EncryptionHelper::AesDecrypt("L2bfXBznwjORAwUw9pYK5UZZQAQVErmqspJJWJ9PuQNeTJqYwaiuuyc3UXFj7B1O", key),
        "灯笼 lantern, sixteen bytes and more");
    EXPECT_EQ(EncryptionHelper::MD5Encrypt(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(EncryptionHelper::MD5Encrypt("灯"), "7ccb13782a11837296a1789558c80a57");
    AddDataClasses();
    // These three bytes are the UTF-8 form of the character hashed above, so both ways must agree.
    EXPECT_EQ(Tools::GetFileMD5(std::vector<uint8_t>{0xE7, 0x81, 0xAF}), "7ccb13782a11837296a1789558c80a57");
    EXPECT_THROW(Tools::GetFileMD5("/nowhere"), std::runtime_error);
    EXPECT_EQ(Crc16::CalculateCrc16("123456789"), 0x374B);
    EXPECT_EQ(Crc16::CalculateCrc16(""), 0xFFFF);
}

TEST(Ciphers, EmptyTextsHaveNoCipher) {
    // An empty text gives an empty optional rather than an exception.
    EXPECT_FALSE(EncryptionHelper::AesEncrypt("", key));
    EXPECT_FALSE(EncryptionHelper::AesDecrypt("", key));
}

TEST(Ciphers, ReportWhatTheyCannotRead) {
    std::string secret = *EncryptionHelper::AesEncrypt("the key lies below the third stone", key);
    // The 34 characters fill 48 bytes, which are 64 characters of Base64 without padding. Dropping
    // four leaves 45 bytes and adding four makes 51, neither a multiple of the 16-byte block;
    // dropping one breaks the groups of four.
    for (std::string damaged :
         {secret.substr(4), secret.substr(1), std::string("no Base64 at all"), std::string("===="),
          std::string(64, '='), std::string("\0\0\0\0", 4), secret + "AAAA"})
        EXPECT_ANY_THROW(EncryptionHelper::AesDecrypt(damaged, key)) << damaged;
    EXPECT_ANY_THROW(EncryptionHelper::AesEncrypt("text", "a key of a wrong length"));
}

TEST(Ciphers, TheSocketsKeyHas32Characters) {
    // Short keys are filled up with the digit 0, long ones cut.
    EXPECT_EQ(GameEncryption::GetAesKey("abc"), "abc" + std::string(29, '0'));
    EXPECT_EQ(GameEncryption::GetAesKey(std::string(40, 'x')), std::string(32, 'x'));
    EXPECT_THROW(GameEncryption::GetAesKey(""), std::invalid_argument);
    // The length is given because the literal begins with a zero byte, which would otherwise end
    // it.
    std::string frame("\0\1\2 any bytes \xFF", 15);
    EXPECT_EQ(GameEncryption::AESDecryptionByte(GameEncryption::AESEncryptionByte(frame)), frame);
}

TEST(Ciphers, ScrambledTextsComeBack) {
    // 0x41 ^ 1 is 0x40, the @, and 0x42 ^ 1 is 0x43. Applying the same key again undoes this.
    EXPECT_EQ(EncryptionHelper::Xor(u"AB", u"\x01"), u"@C");
    EXPECT_EQ(EncryptionHelper::Xor(std::string("text"), ""), "text");
    // A character outside the basic plane falls apart into halves, which no key may lose.
    for (std::string text : {"{\"1801\": \"提示\"}", "𠮷 and 🏮", "short"})
        for (std::string secret : {"vorpelund", "k", "灯火通明", "a key that is much longer than the text"})
            EXPECT_EQ(EncryptionHelper::Xor(EncryptionHelper::Xor(text, secret), secret), text)
                << text << ", " << secret;
}
