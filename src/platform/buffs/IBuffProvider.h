#pragma once

#include <exception>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "platform/buffs/BuffTemplateResolutionContext.h"
#include "platform/core/Logger.h"
#include "zek/assets/buffs/common/buffs.pb.h"
#include "zek/assets/localization/common/localization.pb.h"

/// Buff templates become instances with values and texts by way of two kinds of plug-ins, which
/// features register with the `BuffsManager`: one for each type of buff, one for each type of
/// source that values come from. They may be called from any thread.
namespace platform {

/// What could be resolved, and what went wrong beside it; no error where nothing did.
using ResolvedBuffs =
    std::pair<std::vector<zek::assets::buffs::common::BuffInstance>, std::exception_ptr>;

/// Knows one type of buff. Derive from `BuffProvider` rather than from this.
class IBuffProvider {
public:
    using Any = zek::assets::proto2any::common::Any;
    using BuffInstance = zek::assets::buffs::common::BuffInstance;
    using BuffTemplate = zek::assets::buffs::common::BuffTemplate;
    using LocalizedFormatting = zek::assets::localization::common::LocalizedFormatting;

    virtual ~IBuffProvider() = default;
    /// Null for a payload of another type.
    virtual std::unique_ptr<google::protobuf::Message> TryUnpackBuffTemplateProviderData(
        const Any& providerData) const = 0;
    virtual std::unique_ptr<google::protobuf::Message> TryUnpackBuffInstanceProviderData(
        const Any& providerData) const = 0;
    /// With an error, all instances are dropped.
    virtual ResolvedBuffs ResolveTemplates(
        const BuffTemplateResolutionContext& context,
        std::span<const BuffTemplate* const> templates) const = 0;
    /// The values that the instance's texts show.
    virtual LocalizedFormatting GetLocalizedFormattingForBuffInstance(
        const BuffInstance& instance) const = 0;
};

/// Knows one type of source.
class ITemplateSourceProvider {
public:
    virtual ~ITemplateSourceProvider() = default;
    /// Adds a value under its own type for each key that it can serve; returns an error for the
    /// others.
    virtual std::exception_ptr FillSources(BuffTemplateResolutionContext& context,
                                           const std::vector<std::string>& sourceKeys) const = 0;
};

/// Turns templates into instances. It never throws: the result holds every instance that could be
/// resolved.
class IBuffTemplateResolver : public IWithLogger {
public:
    using Containers =
        std::pair<zek::assets::buffs::common::BuffInstancesContainer, std::exception_ptr>;
    using BuffTemplatesContainer = zek::assets::buffs::common::BuffTemplatesContainer;

    virtual Containers ResolveBuffTemplateContainerToBuffInstanceContainer(
        BuffTemplateResolutionContext& context, const BuffTemplatesContainer& buffTemplates) = 0;
    /// The instances of the present state; where a text's value would change in the proposed one,
    /// it holds both.
    virtual Containers ResolvePreviewBuffTemplateContainerToBuffInstanceContainer(
        BuffTemplateResolutionContext& context, BuffTemplateResolutionContext& proposed,
        const BuffTemplatesContainer& buffTemplates) = 0;
};

}  // namespace platform
