/*
 * Fills the values of a protobuf message into a text. `AsArgs` turns the fields into format
 * arguments by position, and `Format` passes them on with the device's culture and a custom
 * formatter. That formatter is the caller's or else the process-wide one, which is shared state
 * and may be null.
 */
#include "platform/assets/LocalizedFormatting.h"

#include <atomic>

#include "zek/assets/localization/common/localization.pb.h"

namespace zek::assets::localization::common {

namespace {

// Atomic, so that one thread can replace the provider while others are formatting.
std::atomic<std::shared_ptr<const base::CustomFormatter>> formatProvider;

// Calls itself for the items of a list, so nested lists become nested arguments. A value with no
// kind set takes the default branch.
base::FormatArg Unwrap(const google::protobuf::Value& value) {
    switch (value.kind_case()) {
        case google::protobuf::Value::kNullValue:
            return {};
        case google::protobuf::Value::kNumberValue:
            return value.number_value();
        case google::protobuf::Value::kStringValue:
            return value.string_value();
        case google::protobuf::Value::kBoolValue:
            return value.bool_value();
        case google::protobuf::Value::kStructValue:
            return "{Struct Value}";
        case google::protobuf::Value::kListValue: {
            std::vector<base::FormatArg> items;
            for (const auto& item : value.list_value().values()) items.push_back(Unwrap(item));
            return items;
        }
        default:
            return "Unknown Type";
    }
}

}  // namespace

std::string Format(const LocalizedString& text, const LocalizedFormatting& formatting,
                   const std::shared_ptr<const base::CustomFormatter>& instanceProvider) {
    return Format(text.translated(), formatting, instanceProvider);
}

std::string Format(const std::string& text, const LocalizedFormatting& formatting,
                   const std::shared_ptr<const base::CustomFormatter>& instanceProvider) {
    // Returns before the text is parsed, so braces stay as they are and can't cause a
    // `FormatError`.
    if (formatting.fields().empty()) return text;
    // This copy of the pointer keeps the formatter alive until the call ends, even if
    // `SetFormatProvider` replaces it meanwhile.
    const auto provider = instanceProvider ? instanceProvider : FormatProvider();
    return base::FormatArgs(text, AsArgs(formatting), base::Culture::Device(),
                            provider ? *provider : nullptr);
}

std::vector<base::FormatArg> AsArgs(const LocalizedFormatting& formatting) {
    std::vector<base::FormatArg> args;
    for (const auto& field : formatting.fields()) {
        // A field without a value still takes up its position. Skipping it would shift the
        // arguments after it.
        args.push_back(field.has_value() ? Unwrap(field.value()) : base::FormatArg());
    }
    return args;
}

std::shared_ptr<const base::CustomFormatter> FormatProvider() { return formatProvider.load(); }

void SetFormatProvider(std::shared_ptr<const base::CustomFormatter> provider) {
    formatProvider.store(std::move(provider));
}

}  // namespace zek::assets::localization::common
