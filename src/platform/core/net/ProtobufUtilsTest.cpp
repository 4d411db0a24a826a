/*
 * Checks the order in which nested messages are visited and which record fields reach a `Struct`.
 * Both tests build small inputs whose expected result can be traced by hand.
 */
#include "platform/core/net/ProtobufUtils.h"

#include <gtest/gtest.h>

#include "base/Exception.h"

namespace platform {
namespace {

using google::protobuf::Struct;
using google::protobuf::Value;

TEST(ProtobufUtils, VisitsOuterMessagesBeforeNestedOnes) {
    Value root;
    root.mutable_list_value()->add_values()->set_string_value("a");
    auto& fields =
        *root.mutable_list_value()->add_values()->mutable_struct_value()->mutable_fields();
    fields["key"].set_string_value("b");
    root.mutable_list_value()->add_values()->set_string_value("c");

    std::string visited;
    // Each `Value` adds one mark: `[` for a list, `{` for a struct, otherwise its text. The map
    // entry between `{` and `b` is walked too, but it isn't a `Value` and so leaves no mark.
    ZEKProtobufUtils::WalkProtoMessageType<Value>(root, [&visited](const Value& value) {
        visited += value.has_string_value() ? value.string_value()
                   : value.has_list_value() ? "["
                                            : "{";
    });
    EXPECT_EQ(visited, "[a{bc");
}

struct Inner {
    int32_t Number = 1;
    FIELDS(Inner, Number)
};

struct Record {
    std::string Text = "text";
    std::optional<std::string> Nothing;
    std::optional<bool> Something = true;
    int64_t Signed = -7;
    uint32_t Unsigned = 7;
    float Real = 0.5f;
    std::vector<int32_t> List = {1};
    Inner Nested;
    FIELDS(Record, Text, Nothing, Something, Signed, Unsigned, Real, List, Nested)
};

TEST(StructUtils, ConvertsSupportedFields) {
    const std::map<std::string, double> more = {{"More", 2}};
    const Struct result = StructUtils::ConvertToStruct(Record(), more);
    // Five fields of the record and `More` make six. `Unsigned`, `List` and `Nested` have
    // unsupported types and are missing, whereas the empty `Nothing` is kept as null.
    EXPECT_EQ(result.fields_size(), 6);
    EXPECT_EQ(result.fields().at("Text").string_value(), "text");
    EXPECT_TRUE(result.fields().at("Nothing").has_null_value());
    EXPECT_TRUE(result.fields().at("Something").bool_value());
    EXPECT_EQ(result.fields().at("Signed").number_value(), -7);
    EXPECT_EQ(result.fields().at("Real").number_value(), 0.5);
    EXPECT_EQ(result.fields().at("More").number_value(), 2);

    // An additional field can't replace one of the record.
    const std::map<std::string, double> taken = {{"Text", 2}};
    EXPECT_THROW(StructUtils::ConvertToStruct(Record(), taken), base::ArgumentError);
}

}  // namespace
}  // namespace platform
