/*
 * Checks the color conversion on messages parsed from protobuf text.
 */
#include "platform/assets/Colors.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "zek/assets/utility/common/color.pb.h"

namespace platform {
namespace {

TEST(Colors, AreOpaqueByDefault) {
    // In the last case the alpha wrapper is present but holds 0, so the color is transparent. In
    // the first two it is absent, which gives 1.
    const std::pair<const char*, engine::Color> cases[] = {
        {"", {0, 0, 0, 1}},
        {"red: 2 green: -1 blue: 0.5", {2, -1, 0.5, 1}},
        {"red: 1 alpha {}", {1, 0, 0, 0}},
    };
    for (const auto& [text, expected] : cases) {
        zek::assets::utility::common::Color color;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &color)) << text;
        EXPECT_EQ(ZekToColor(&color), expected) << text;
    }
    EXPECT_FALSE(ZekToColor(nullptr));
}

}  // namespace
}  // namespace platform
