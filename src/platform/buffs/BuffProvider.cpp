/*
 * Converts buff templates to instances and collects the values for an instance's texts. The base
 * class runs the steps and leaves unpacking, resolving and adding fields to virtual methods of the
 * type's provider. Errors in resolving a template's data are gathered, so the caller gets the
 * instances together with one combined error.
 */
#include "platform/buffs/BuffProvider.h"

#include "platform/buffs/Buffs.h"

namespace platform {

using namespace zek::assets::buffs::common;

ResolvedBuffs BuffProviderBase::ResolveTemplates(
    const BuffTemplateResolutionContext& context,
    std::span<const BuffTemplate* const> templates) const {
    std::vector<BuffInstance> instances;
    instances.reserve(templates.size());
    std::vector<std::exception_ptr> errors;
    for (const BuffTemplate* buff : templates) {
        const Any* const payload = Payload(*buff);
        // Skipped templates cause no error, so there can be fewer instances than templates.
        if (!buff->has_buff_data() || (_needsPayload && !payload)) continue;
        BuffInstance& instance = instances.emplace_back(ToInstanceWithoutPayload(*buff));
        if (!payload) continue;
        try {
            const auto data = TryUnpackBuffTemplateProviderData(*payload);
            if (!data) {
                throw base::InvalidOperationError("Failed to unpack template provider data");
            }
            *instance.mutable_buff_data()->mutable_type_data()->mutable_data() =
                zek::assets::proto2any::common::Pack(*ResolveData(context, *data, errors));
        } catch (...) {
            // Ends the work on this template only. If one of three fails, the result still has
            // three instances, as each was added before its data was resolved. `ResolveData` may
            // also add errors to this list without throwing.
            errors.push_back(std::current_exception());
        }
    }
    std::exception_ptr error;
    if (!errors.empty()) error = std::make_exception_ptr(base::AggregateError(std::move(errors)));
    return {std::move(instances), error};
}

IBuffProvider::LocalizedFormatting BuffProviderBase::GetLocalizedFormattingForBuffInstance(
    const BuffInstance& instance) const {
    LocalizedFormatting formatting;
    const Any* const payload = ShowsValues() ? Payload(instance) : nullptr;
    // Unlike for templates, data that can't be unpacked isn't an error here: the formatting just
    // stays empty.
    const auto data = payload ? TryUnpackBuffInstanceProviderData(*payload) : nullptr;
    if (data) AddFields(*data, formatting);
    return formatting;
}

base::FP ResolveCurve(const BuffTemplateResolutionContext& context,
                      const BuffTemplateCurveWithSource& curve) {
    const BuffTemplateResolvedValue* const x = context.TryResolveValueForCurve(curve);
    if (!x) throw base::NotFoundError("Failed to resolve source value for curve");
    // Only a missing result is an error. A curve value of zero is returned like any other.
    const std::optional<base::FP> value = Evaluate(curve, x->CurveXValue);
    if (!value) throw base::InvalidOperationError("Failed to evaluate curve");
    return *value;
}

}  // namespace platform
