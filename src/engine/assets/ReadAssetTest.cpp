/*
 * Runs both reading steps in a row, from file name and bytes to the finished object, with a small
 * data class and a finder that knows a single asset. It checks the chosen types, a resolved
 * reference and that broken input throws.
 */
#include "engine/assets/ReadAsset.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "engine/core/DataAsset.h"

namespace engine {
namespace {

struct Rules final : DataAsset {
    float Speed = 0;
    Ref<BytesAsset> Text;
    OBJECT_FIELDS(Rules, DataAsset, Speed, Text)
};

TEST(ReadAsset, ChoosesTheAssetTypeByFileExtension) {
    // Must come before the first read, because data assets are created by the name of their class.
    DataAssetClasses::Add<Rules>();
    BytesAsset text("hello");
    const auto read = [&](const char* name, const char* bytes) {
        return FinishAsset(name, PrepareAsset(name, bytes),
                           [&](std::string_view address) -> Object* {
                               return address == "text" ? &text : nullptr;
                           });
    };
    const auto data = read("a/b.data.json", R"({"class": "Rules", "Speed": 2, "Text": "text"})");
    ASSERT_TRUE(dynamic_cast<Rules*>(data.get()));
    EXPECT_EQ(static_cast<Rules&>(*data).Text->Bytes, "hello");
    EXPECT_EQ(data->Name(), "b");
    EXPECT_TRUE(dynamic_cast<BytesAsset*>(read("list.json", "[1]").get()));

    // Among these are an unknown class, a missing class, a reference that isn't found and one to
    // an asset of the wrong type.
    const std::pair<const char*, const char*> broken[] = {
        {"x.data.json", R"({"class": "Ghost"})"},
        {"x.data.json", "{}"},
        {"x.data.json", R"({"class": "Rules", "Text": "none"})"},
        {"x.png", "?"},
        {"x.sprite.json", R"({"texture": "text"})"},
        {"x.glsl", "void main() {}"}};
    for (const auto& [name, bytes] : broken) {
        EXPECT_THROW(read(name, bytes), base::FormatError) << name << " " << bytes;
    }
}

}  // namespace
}  // namespace engine
