#include "base/Json.h"

#include <gtest/gtest.h>

#include "base/Exception.h"

namespace base {
namespace {

TEST(Json, KeepsTheOrderOfMembersAndTheLastValueOfEach) {
    const std::string text = R"({"b":[1,-2,2.5,null,true,"x"],"a":{"c":{}},"b":{"d":[]}})";
    EXPECT_EQ(WriteJson(ParseJson(text)), R"({"b":{"d":[]},"a":{"c":{}}})");
    std::string large = "{", expected = "{";
    for (int i = 0; i < 50'000; ++i) {  // takes minutes if every member is compared with all others
        large += "\"" + std::to_string(i) + "\":0,";
        expected += "\"" + std::to_string(i) + "\":" + (i == 7 ? "1," : "0,");
    }
    EXPECT_TRUE(WriteJson(ParseJson(large + R"("7":1,"z":2})")) == expected + R"("z":2})");
}

TEST(Json, ReportsLineAndColumnOfSyntaxErrors) {
    const std::pair<const char*, const char*> cases[] = {
        {"{\n \"a\": }", "JSON line 2, column 7: syntax error"},
        {"[1, 2", "JSON line 1, column 6: syntax error"},
        {"", "JSON line 1, column 1: syntax error"},
        {"1e999", "JSON line 1, column 1: number out of range"},
        {"[] x", "JSON line 1, column 4: syntax error"}};
    for (const auto& [text, message] : cases) {
        try {
            ParseJson(text);
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
    for (const char* noSize : {"-1", "1e300", "0.5", "\"1\"", "null"}) {
        EXPECT_THROW(ReadSize(ParseJson(noSize)), FormatError) << noSize;
    }
}

}  // namespace
}  // namespace base
