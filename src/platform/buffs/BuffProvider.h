#pragma once

#include "base/Exception.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/IBuffProvider.h"

namespace platform {

/// The part that all types of buffs share: the conversion of templates to instances.
class BuffProviderBase : public IBuffProvider {
public:
    ResolvedBuffs ResolveTemplates(const BuffTemplateResolutionContext& context,
                                   std::span<const BuffTemplate* const> templates) const final;
    LocalizedFormatting GetLocalizedFormattingForBuffInstance(
        const BuffInstance& instance) const final;

protected:
    /// If `needsPayload` is true, a template without a payload yields no instance.
    explicit BuffProviderBase(bool needsPayload) : _needsPayload(needsPayload) {}

    virtual std::unique_ptr<google::protobuf::Message> ResolveData(
        const BuffTemplateResolutionContext& context, const google::protobuf::Message& data,
        std::vector<std::exception_ptr>& errors) const = 0;
    virtual void AddFields(const google::protobuf::Message& data,
                           LocalizedFormatting& formatting) const = 0;
    /// True if the texts contain values at all. If not, the payload isn't parsed again.
    virtual bool ShowsValues() const { return false; }

private:
    const bool _needsPayload;
};

/// Base class for the provider of one type of buff. Defines the messages of its templates and
/// instances and converts one to the other. Override what differs from the defaults.
template <class TemplateData, class InstanceData = TemplateData>
class BuffProvider : public BuffProviderBase {
public:
    explicit BuffProvider(bool needsPayload = false) : BuffProviderBase(needsPayload) {}

    std::unique_ptr<google::protobuf::Message> TryUnpackBuffTemplateProviderData(
        const Any& providerData) const final {
        return Unpack<TemplateData>(providerData);
    }
    std::unique_ptr<google::protobuf::Message> TryUnpackBuffInstanceProviderData(
        const Any& providerData) const final {
        return Unpack<InstanceData>(providerData);
    }

protected:
    /// Returns an instance's data with its values. If one of several values can't be determined,
    /// add the error to `errors` and keep the rest. If this throws, the instance keeps the
    /// template's data.
    virtual InstanceData Resolve(const BuffTemplateResolutionContext& context,
                                 const TemplateData& data,
                                 std::vector<std::exception_ptr>& errors) const {
        if constexpr (std::is_same_v<TemplateData, InstanceData>) {
            return data;
        } else {
            throw base::InvalidOperationError("Templates of this type have to be resolved first");
        }
    }
    /// Adds the values for the instance's texts. Needed only if `ShowsValues` returns true.
    virtual void AddFormatting(const InstanceData& data, LocalizedFormatting& formatting) const {}

private:
    template <class T>
    static std::unique_ptr<google::protobuf::Message> Unpack(const Any& providerData) {
        if (!zek::assets::proto2any::common::Is<T>(providerData)) return nullptr;
        auto message = std::make_unique<T>();
        zek::assets::proto2any::common::Read(providerData, *message);
        return message;
    }
    std::unique_ptr<google::protobuf::Message> ResolveData(
        const BuffTemplateResolutionContext& context, const google::protobuf::Message& data,
        std::vector<std::exception_ptr>& errors) const final {
        return std::make_unique<InstanceData>(
            Resolve(context, static_cast<const TemplateData&>(data), errors));
    }
    void AddFields(const google::protobuf::Message& data,
                   LocalizedFormatting& formatting) const final {
        AddFormatting(static_cast<const InstanceData&>(data), formatting);
    }
};

/// Returns the curve's value for the current value of its source. Throws if either is missing.
base::FP ResolveCurve(const BuffTemplateResolutionContext& context,
                      const zek::assets::buffs::common::BuffTemplateCurveWithSource& curve);

/// Replaces the `curve_value` of a message by its current value, as `fixed_value`. Does nothing if
/// there is no curve.
template <class Value>
void ResolveCurveValue(const BuffTemplateResolutionContext& context, Value& value) {
    if (!value.has_curve_value()) return;
    const base::FP resolved = ResolveCurve(context, value.curve_value());
    *value.mutable_fixed_value() = zek::assets::fixedpoint::common::ToFixed(resolved);
}

}  // namespace platform
