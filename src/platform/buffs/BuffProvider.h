#pragma once

#include "base/Exception.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/IBuffProvider.h"

namespace platform {

/// What all types of buffs have in common: the way from templates to instances.
class BuffProviderBase : public IBuffProvider {
public:
    ResolvedBuffs ResolveTemplates(const BuffTemplateResolutionContext& context,
                                   std::span<const BuffTemplate* const> templates) const final;
    LocalizedFormatting GetLocalizedFormattingForBuffInstance(
        const BuffInstance& instance) const final;

protected:
    /// `needsPayload`: a template without a payload yields no instance.
    explicit BuffProviderBase(bool needsPayload) : _needsPayload(needsPayload) {}

    virtual std::unique_ptr<google::protobuf::Message> ResolveData(
        const BuffTemplateResolutionContext& context, const google::protobuf::Message& data,
        std::vector<std::exception_ptr>& errors) const = 0;
    virtual void AddFields(const google::protobuf::Message& data,
                           LocalizedFormatting& formatting) const = 0;
    /// Whether the texts show values at all; saves reading the payload once more.
    virtual bool ShowsValues() const { return false; }

private:
    const bool _needsPayload;
};

/// One type of buff: its messages, and how one becomes the other. Override what differs.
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
    /// An instance's data with its values. Where one of several can't be had, that goes to `errors`
    /// and leaves the rest whole; an error thrown leaves the instance with the template's data.
    virtual InstanceData Resolve(const BuffTemplateResolutionContext& context,
                                 const TemplateData& data,
                                 std::vector<std::exception_ptr>& errors) const {
        if constexpr (std::is_same_v<TemplateData, InstanceData>) {
            return data;
        } else {
            throw base::InvalidOperationError("Templates of this type have to be resolved");
        }
    }
    /// The values for the instance's texts, for a type that `ShowsValues`.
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

/// The curve's value where its source is now. Throws if there is no source or no value.
base::FP ResolveCurve(const BuffTemplateResolutionContext& context,
                      const zek::assets::buffs::common::BuffTemplateCurveWithSource& curve);

/// Puts that value in the curve's place, for a message with the two as `curve_value` and
/// `fixed_value`. Nothing without a curve.
template <class Value>
void ResolveCurveValue(const BuffTemplateResolutionContext& context, Value& value) {
    if (!value.has_curve_value()) return;
    const base::FP resolved = ResolveCurve(context, value.curve_value());
    *value.mutable_fixed_value() = zek::assets::fixedpoint::common::ToFixed(resolved);
}

}  // namespace platform
