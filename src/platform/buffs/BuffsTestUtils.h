/*
 * Supplies a buff provider and a source provider with results that are easy to predict, and
 * registers both with a manager. The source provider puts a number into the context for each key,
 * and the buff provider then evaluates the template's curve with it and exposes the result as a
 * formatting field.
 */
#pragma once

#include <google/protobuf/wrappers.pb.h>

#include "platform/buffs/BuffProvider.h"
#include "platform/buffs/BuffsManager.h"

/// Sample providers for testing the resolution of buff templates independently of any feature. For
/// tests only.
namespace platform::BuffsTestUtils {

/// Converts a curve to a number, which the buff's texts show.
class TestBuffProvider
    : public BuffProvider<zek::assets::buffs::common::BuffTemplateCurveWithSource,
                          google::protobuf::FloatValue> {
protected:
    google::protobuf::FloatValue Resolve(
        const BuffTemplateResolutionContext& context,
        const zek::assets::buffs::common::BuffTemplateCurveWithSource& data,
        std::vector<std::exception_ptr>& errors) const override {
        google::protobuf::FloatValue value;
        value.set_value(ResolveCurve(context, data).ToFloat());
        return value;
    }
    bool ShowsValues() const override { return true; }
    void AddFormatting(const google::protobuf::FloatValue& data,
                       LocalizedFormatting& formatting) const override {
        // This is the only field added, so texts refer to it as `{0}`.
        formatting.add_fields()->mutable_value()->set_number_value(data.value());
    }
};

/// The value of a key is its length.
class TestSourceProvider : public ITemplateSourceProvider {
public:
    // Passing false makes `FillSources` fail before it adds a value.
    explicit TestSourceProvider(bool fillSourcesResult = true) : _succeeds(fillSourcesResult) {}

    std::exception_ptr FillSources(BuffTemplateResolutionContext& context,
                                   const std::vector<std::string>& sourceKeys) const override {
        if (!_succeeds) {
            return std::make_exception_ptr(base::InvalidOperationError("Failed to fill sources"));
        }
        for (const std::string& key : sourceKeys) {
            google::protobuf::StringValue data;
            data.set_value(key);
            // The key "four" gets the value 4, with the key itself as data. The source type is
            // fixed, so templates must name "buffs:source:test" to find the value.
            context.AddSourceValue("buffs:source:test", key,
                                   {zek::assets::proto2any::common::Pack(data), key.size()});
        }
        return nullptr;
    }

private:
    const bool _succeeds;
};

// Meant to be called once for each manager: a second call would keep the first providers, and the
// returned errors are ignored.
inline void RegisterTestProviders(BuffsManager& manager) {
    manager.TryRegisterBuffProvider("buffs:test", std::make_shared<TestBuffProvider>());
    manager.TryRegisterTemplateSourceProvider("buffs:source:test",
                                              std::make_shared<TestSourceProvider>());
}

}  // namespace platform::BuffsTestUtils
