/*
 * Checks the text helpers, the byte encodings and the JSON reader and writer against fixed inputs.
 * Most cases sit at a boundary: a cut inside a character, an empty text, incomplete padding or a
 * number out of range. Decoders and parser must reject bad input with a `FormatError`, not return
 * part of it.
 */
#include "base/Text.h"

#include <gtest/gtest.h>

#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Json.h"

TEST(Text, TruncatesOnlyBetweenCharacters) {
    const std::string text = "aé漢😀";  // 1, 2, 3 and 4 bytes
    // Indexed by `max`. The characters end at bytes 1, 3, 6 and 10, so a limit of 5 falls inside
    // the third one and gives 3. The last limit, 11, exceeds the text.
    const size_t lengths[] = {0, 1, 1, 3, 3, 3, 6, 6, 6, 6, 10, 10};
    for (size_t max = 0; max < std::size(lengths); ++max) {
        EXPECT_EQ(base::CutUtf8(text, max).size(), lengths[max]) << max;
    }
    EXPECT_EQ(base::CountCharacters(text), 4u);
}

TEST(Text, SplitsTrimsAndReplaces) {
    EXPECT_EQ(base::Join(base::Split(",a,,b", ','), "|"), "|a||b");
    EXPECT_EQ(base::Split("", ',').size(), 1u);
    EXPECT_EQ(base::Trim(" \t a b\r\n"), "a b");
    EXPECT_EQ(base::Trim(" \n"), "");
    // Matches don't overlap: the first two letters become "b" and the third is left over.
    EXPECT_EQ(base::ReplaceAll("aaa", "aa", "b"), "ba");
    // One letter may become two, and Turkish keeps the dot on a capital "i".
    EXPECT_EQ(base::ToUpper("straße é"), "STRASSE É");
    EXPECT_EQ(base::ToUpper("iki", "tr"), "İKİ");
    EXPECT_EQ(base::ToTitle("ÉTÉ inDIEN"), "Été Indien");
    EXPECT_TRUE(base::EqualsIgnoreCase("Content-Type", "content-type"));
    EXPECT_EQ(base::ParseNumber<int>("12x"), std::nullopt);
    EXPECT_EQ(base::ParseNumber<int>("99999999999"), std::nullopt);
    EXPECT_EQ(base::ParseNumber<int>("-12"), -12);
}

TEST(Encoding, WritesAndReadsBytes) {
    // Covers every remainder of the length divided by 3, and bytes that need both "+" and "/".
    const std::pair<std::string, std::string> base64[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xfb\xff\xfe", "+//+"}};
    for (const auto& [bytes, text] : base64) {
        EXPECT_EQ(base::ToBase64(bytes), text);
        EXPECT_EQ(base::FromBase64(text), bytes);
        EXPECT_EQ(base::FromBase64Url(base::ToBase64Url(bytes)), bytes);
    }
    EXPECT_EQ(base::ToBase64Url("\xfb\xff\xfe\x01"), "-__-AQ");
    EXPECT_EQ(base::FromBase64("Zm\r\n9v"), "foo");
    EXPECT_EQ(base::ToHex("\x01\xfe"), "01fe");
    EXPECT_EQ(base::FromHex("01FE"), "\x01\xfe");
    // In turn: padding missing, padding too short, too much padding, foreign characters, the URL
    // alphabet, and padding in front.
    for (const char* bad : {"Zg", "Zg=", "Z===", "Zm9v!!!!", "-__-", "=Zg="}) {
        EXPECT_THROW(base::FromBase64(bad), base::FormatError) << bad;
    }
    // A space becomes "+", so a real plus sign has to be escaped to survive the way back.
    EXPECT_EQ(base::EscapeQuery("a b+é&~"), "a+b%2B%C3%A9%26~");
    EXPECT_EQ(base::UnescapeQuery("a+b%2B%c3%A9"), "a b+é");
    EXPECT_THROW(base::UnescapeQuery("a%2"), base::FormatError);
    for (const char* bad : {"0", "0g"}) EXPECT_THROW(base::FromHex(bad), base::FormatError) << bad;
}

TEST(Json, KeepsTheOrderAndLocatesErrors) {
    EXPECT_EQ(base::WriteJson(base::ParseJson(R"({"b": [1, 2.5], "a": "[[["})", 2)),
              R"({"b":[1,2.5],"a":"[[["})");
    // A byte that isn't valid UTF-8 is written as the replacement character.
    EXPECT_EQ(base::WriteJson(base::Json("\xff")), "\"\uFFFD\"");

    const std::tuple<std::string, std::string> faults[] = {
        {"{\n \"a\": secret}", "JSON line 2, column 7"},
        {"", "JSON line 1, column 1"},
        {"[1", "JSON line 1, column 3"},
        {std::string(100'000, '['), "JSON line 1, column 101: nested too deeply"},
    };
    for (const auto& [text, place] : faults) {
        try {
            base::ParseJson(text);
            ADD_FAILURE() << text;
        } catch (const base::FormatError& error) {
            EXPECT_TRUE(std::string_view(error.what()).starts_with(place)) << error.what();
            // The message gives the place of the fault but must not quote the input.
            EXPECT_EQ(std::string_view(error.what()).find("secret"), std::string_view::npos);
        }
    }
}
