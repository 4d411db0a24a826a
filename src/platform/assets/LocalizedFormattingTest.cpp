/*
 * Checks how texts are filled from fields that are given as protobuf text. One test covers the
 * built-in output for the kinds of values and the cases without values; the other installs a
 * process-wide formatter and checks when it is used.
 */
#include "platform/assets/LocalizedFormatting.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace zek::assets::localization::common {
namespace {

LocalizedFormatting Values(const std::string& fields) {
    LocalizedFormatting formatting;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &formatting)) << fields;
    return formatting;
}

TEST(LocalizedFormatting, FillsItemsByPosition) {
    struct Case {
        std::string text, fields, result;
    };
    // The third and fourth texts show that the position counts and not the key: `{0}` takes the
    // first field although its key is `z`, and `{1}` takes the field with key `a`, which has no
    // value and prints nothing.
    const Case cases[] = {
        {"Win {0} fights", "", "Win {0} fights"},
        {"", "fields { }", ""},
        {"Win {0} fights", "fields { value { number_value: 3 } }", "Win 3 fights"},
        {"{1}{0}", "fields { key: 'z' value { string_value: 'a' } } fields { key: 'a' }", "a"},
        {"{0} {1} {2}",
         "fields { value { bool_value: true } } fields { value { } } "
         "fields { value { struct_value { } } }",
         "True Unknown Type {Struct Value}"},
    };
    for (const auto& [text, fields, result] : cases) {
        EXPECT_EQ(Format(text, Values(fields)), result) << text;
    }
    // There is one field, so `{0}` would be valid and `{1}` has no argument. With no fields at
    // all, the text would come back unchanged.
    EXPECT_THROW(Format("{1}", Values("fields { }")), base::FormatError);
}

TEST(LocalizedFormatting, PrefersCustomFormatters) {
    SetFormatProvider(std::make_shared<const base::CustomFormatter>(
        [](std::string_view format, const base::FormatArg& arg) -> std::optional<std::string> {
            const auto* list = std::get_if<std::vector<base::FormatArg>>(&arg.Variant());
            // Returning nullopt leaves the item to the default formatting, which is why the 3
            // appears as usual. The list of two items with the format `term` gives `term2`.
            if (!list) return std::nullopt;
            return std::string(format) + std::to_string(list->size());
        }));
    const auto formatting = Values(
        "fields { value { list_value { values { number_value: 1 } values { number_value: 2 } } } } "
        "fields { value { number_value: 3 } }");
    EXPECT_EQ(Format("{0:term} {1}", formatting), "term2 3");
    // The provider is shared by the whole process and would otherwise affect tests that run later.
    SetFormatProvider(nullptr);
}

}  // namespace
}  // namespace zek::assets::localization::common
