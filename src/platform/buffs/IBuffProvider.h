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

/// Two kinds of plug-ins convert buff templates to instances with values and texts: one for each
/// type of buff, and one for each type of source that provides values. Features register them with
/// the `BuffsManager`. They may be called on any thread.
namespace platform {

/// The instances that could be resolved, and the error if something went wrong, or null.
using ResolvedBuffs =
    std::pair<std::vector<zek::assets::buffs::common::BuffInstance>, std::exception_ptr>;

/// Handles one type of buff. Derive from `BuffProvider` rather than from this interface.
class IBuffProvider {
public:
    using Any = zek::assets::proto2any::common::Any;
    using BuffInstance = zek::assets::buffs::common::BuffInstance;
    using BuffTemplate = zek::assets::buffs::common::BuffTemplate;
    using LocalizedFormatting = zek::assets::localization::common::LocalizedFormatting;

    virtual ~IBuffProvider() = default;
    /// Returns null for a payload of another type.
    virtual std::unique_ptr<google::protobuf::Message> TryUnpackBuffTemplateProviderData(
        const Any& providerData) const = 0;
    virtual std::unique_ptr<google::protobuf::Message> TryUnpackBuffInstanceProviderData(
        const Any& providerData) const = 0;
    /// If an error is returned, all instances are dropped.
    virtual ResolvedBuffs ResolveTemplates(
        const BuffTemplateResolutionContext& context,
        std::span<const BuffTemplate* const> templates) const = 0;
    /// Returns the values that the instance's texts show.
    virtual LocalizedFormatting GetLocalizedFormattingForBuffInstance(
        const BuffInstance& instance) const = 0;
};

/// Handles one type of source.
class ITemplateSourceProvider {
public:
    virtual ~ITemplateSourceProvider() = default;
    /// Adds a value, under the provider's own source type, for each key that it supports. Returns
    /// an error for the other keys.
    virtual std::exception_ptr FillSources(BuffTemplateResolutionContext& context,
                                           const std::vector<std::string>& sourceKeys) const = 0;
};

/// Converts templates to instances. Never throws: the result contains every instance that could be
/// resolved.
class IBuffTemplateResolver : public IWithLogger {
public:
    using Containers =
        std::pair<zek::assets::buffs::common::BuffInstancesContainer, std::exception_ptr>;
    using BuffTemplatesContainer = zek::assets::buffs::common::BuffTemplatesContainer;

    virtual Containers ResolveBuffTemplateContainerToBuffInstanceContainer(
        BuffTemplateResolutionContext& context, const BuffTemplatesContainer& buffTemplates) = 0;
    /// Returns the instances for the current state. If a value in a text would change in the
    /// proposed state, the text shows both values.
    virtual Containers ResolvePreviewBuffTemplateContainerToBuffInstanceContainer(
        BuffTemplateResolutionContext& context, BuffTemplateResolutionContext& proposed,
        const BuffTemplatesContainer& buffTemplates) = 0;
};

}  // namespace platform
