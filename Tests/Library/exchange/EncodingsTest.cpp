#include "Library/exchange/Encodings.h"
#include "Platform/values/Errors.h"

#include <gtest/gtest.h>

TEST(Encodings, DigestsAreTheStandardOnes)
{
    EXPECT_EQ(SHA1Hex("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(MD5Hex(""), "D41D8CD98F00B204E9800998ECF8427E");
    EXPECT_EQ(HashStringHex("abc", QCryptographicHash::Md5), "900150983cd24fb0d6963f7d28e17f72");
}

TEST(Encodings, HexReadsPairsAndRefusesOtherCharacters)
{
    EXPECT_EQ(HexToBytes("abc"), QByteArray("\xAB\x00", 2));
    EXPECT_EQ(BytesToHex(HexToBytes("00fF")), "00FF");
    for (const char* Hex : {"0g", "a b0", "0x12"})
        EXPECT_THROW(HexToBytes(Hex), EConvertError) << Hex;
}

TEST(Encodings, Base64BreaksLinesOnlyInItsMailForm)
{
    const QByteArray Bytes(60, '\xFF');
    EXPECT_EQ(Base64EncodeText(Bytes), QByteArray(80, '/'));
    EXPECT_EQ(BytesToBase64(Bytes), QByteArray(76, '/') + "\r\n////");
    EXPECT_EQ(QByteArray::fromBase64(BytesToBase64(Bytes)), Bytes);
    EXPECT_EQ(Base64EncodeText("ab"), "YWI=");
    EXPECT_EQ(Base64DecodeText("YWI="), "ab");
    for (const char* Text : {"", "YWI", "YW\r\n", "YWI=YWI=", "Y=I=", "===="})
        EXPECT_EQ(Base64DecodeText(Text), "") << Text;
}
