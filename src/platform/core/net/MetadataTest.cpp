/*
 * These tests pin down how `Metadata` treats repeated keys, letter case and invalid input, with
 * `Text` flattening the entries in order so that a single comparison covers both content and
 * sequence.
 */
#include "platform/core/net/Metadata.h"

#include <gtest/gtest.h>

#include "base/Exception.h"

namespace platform {
namespace {

std::string Text(const Metadata& metadata) {
    std::string text;
    for (const auto& [key, value] : metadata) text += key + "=" + value + ";";
    return text;
}

TEST(Metadata, KeepsOrderWhileKeysAreReplacedAndRemoved) {
    Metadata metadata;
    for (const char* key : {"a", "B", "a", "c", "a"}) metadata.Add(key, "1");
    EXPECT_EQ(Text(metadata), "a=1;b=1;a=1;c=1;a=1;");
    // `Set` drops all three `a` entries, whatever the case of the key, and puts the new one at the
    // end.
    metadata.Set("A", "2");
    EXPECT_EQ(Text(metadata), "b=1;c=1;a=2;");
    metadata.RemoveAll("b");
    EXPECT_EQ(Text(metadata), "c=1;a=2;");
}

TEST(Metadata, RejectsInvalidHeaders) {
    Metadata metadata;
    const std::pair<const char*, const char*> cases[] = {
        {"", "1"}, {"a b", "1"}, {"a", "line\nbreak"}, {"a", "\xc3\xa4"}};
    for (const auto& [key, value] : cases) {
        EXPECT_THROW(metadata.Add(key, value), base::ArgumentError) << key << "=" << value;
    }
    // gRPC reserves the `-bin` suffix for binary values, so the line break refused above is
    // accepted here.
    metadata.Add("a-bin", "line\nbreak");
    EXPECT_EQ(*metadata.Find("a-bin"), "line\nbreak");
}

}  // namespace
}  // namespace platform
