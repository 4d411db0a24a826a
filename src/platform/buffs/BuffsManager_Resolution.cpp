/*
 * Turns buff templates into instances whose texts carry values, and manages the two registries of
 * providers that do the type-specific work. Templates are grouped by type, the sources they need
 * are collected in the context, source providers fill in the values, and only then does each
 * group's provider resolve its members and supply their formatting. A failure is added to a list
 * while the remaining work goes on, so callers get partial results together with one combined
 * error. Registry access here takes `_lock`, but providers are called without holding it.
 */
#include <algorithm>

#include "base/Exception.h"
#include "platform/buffs/Buffs.h"
#include "platform/buffs/BuffsManager.h"

namespace platform {

using google::protobuf::Value;
using zek::assets::buffs::common::BuffInstancesContainer;

namespace {

std::exception_ptr InvalidOperation(const std::string& message, std::exception_ptr cause = {}) {
    return std::make_exception_ptr(base::InvalidOperationError(message, std::move(cause)));
}
std::exception_ptr NotFound(const std::string& message) {
    return std::make_exception_ptr(base::NotFoundError(message));
}

// An existing entry is kept, even if the new provider differs. Registering "mine" twice with one
// object yields "IBuffProvider mine already registered"; a different object adds " with a
// different provider".
template <class Provider>
std::exception_ptr Register(std::map<std::string, std::shared_ptr<const Provider>>& registry,
                            const char* interfaceName, const std::string& type,
                            std::shared_ptr<const Provider> provider) {
    // Passes a copy of the pointer, because `provider` is compared below if the type is taken.
    const auto [known, isNew] = registry.try_emplace(type, provider);
    if (isNew) return nullptr;
    return InvalidOperation(interfaceName + (" " + type) + " already registered" +
                            (known->second == provider ? "" : " with a different provider"));
}

template <class Provider>
std::exception_ptr Unregister(std::map<std::string, std::shared_ptr<const Provider>>& registry,
                              const char* interfaceName, const std::string& type) {
    return registry.erase(type) ? nullptr
                                : NotFound(interfaceName + (" " + type) + " is not registered");
}

// No errors give null rather than an empty aggregate, so callers can test the result for failure.
std::exception_ptr Together(std::vector<std::exception_ptr> errors) {
    return errors.empty() ? nullptr
                          : std::make_exception_ptr(base::AggregateError(std::move(errors)));
}

// Takes the result by value so that the instances can be moved out. The error is passed on even if
// there are instances.
IBuffTemplateResolver::Containers ToContainer(ResolvedBuffs resolved) {
    BuffInstancesContainer container;
    for (auto& instance : resolved.first) *container.add_buffs() = std::move(instance);
    return {std::move(container), resolved.second};
}

// The pointers refer to elements of the given container, which must outlive them and stay
// unchanged while they are in use.
BuffsManager::Templates TemplatesOf(const IBuffTemplateResolver::BuffTemplatesContainer& buffs) {
    BuffsManager::Templates templates;
    for (const auto& buff : buffs.templates()) templates.push_back(&buff);
    return templates;
}

}  // namespace

std::exception_ptr BuffsManager::TryRegisterBuffProvider(
    const std::string& providerType, std::shared_ptr<const IBuffProvider> provider) {
    // Needs the exclusive lock, because `FindProvider` may read the map on another thread.
    const std::unique_lock guard(_lock);
    return Register(_buffProviders, "IBuffProvider", providerType, std::move(provider));
}

std::exception_ptr BuffsManager::TryRegisterTemplateSourceProvider(
    const std::string& providerType, std::shared_ptr<const ITemplateSourceProvider> provider) {
    const std::unique_lock guard(_lock);
    return Register(_sourceProviders, "ITemplateSourceProvider", providerType, std::move(provider));
}

std::exception_ptr BuffsManager::TryUnregisterBuffProvider(const std::string& providerType) {
    const std::unique_lock guard(_lock);
    return Unregister(_buffProviders, "IBuffProvider", providerType);
}

std::exception_ptr BuffsManager::TryUnregisterTemplateSourceProvider(
    const std::string& providerType) {
    const std::unique_lock guard(_lock);
    return Unregister(_sourceProviders, "ITemplateSourceProvider", providerType);
}

// Returns null for an unknown type. The lock covers just the lookup; the returned pointer shares
// ownership, so the provider stays alive even if it is unregistered while in use.
template <class Provider>
std::shared_ptr<const Provider> BuffsManager::FindProvider(const Registry<Provider>& registry,
                                                           const std::string& type) const {
    const std::shared_lock guard(_lock);
    const auto found = registry.find(type);
    return found == registry.end() ? nullptr : found->second;
}

// Groups follow the order in which their types first appear. Types x, y, x give x with two members
// and y with one, so instances come out by group rather than in template order. The provider is
// looked up once for each group, so later steps use the same one even if the registry changes
// meanwhile.
std::vector<BuffsManager::Group> BuffsManager::GroupTemplatesByBuffType(
    const Templates& buffTemplates) const {
    std::vector<Group> groups;
    for (const BuffTemplate* buff : buffTemplates) {
        const std::string& type = buff->buff_data().type();
        auto group = std::ranges::find(groups, type, &Group::Type);
        if (group == groups.end()) {
            // Insertion can invalidate iterators, so `group` takes the returned position before it
            // is used below.
            group = groups.insert(group, {type, {}, FindProvider(_buffProviders, type)});
        }
        group->Members.push_back(buff);
    }
    return groups;
}

// Reports errors for each template, not for each group: two templates with payloads of an unknown
// type give two errors here, but one in `Resolve`.
void BuffsManager::GatherSourceRequirements(BuffTemplateResolutionContext& context,
                                            const std::vector<Group>& groups,
                                            Errors& errors) const {
    for (const Group& group : groups) {
        for (const BuffTemplate* buff : group.Members) {
            const auto* const payload = zek::assets::buffs::common::Payload(*buff);
            // Without a payload there is nothing to search for sources. The template stays in its
            // group and is still passed to the provider.
            if (!payload) continue;
            if (!group.Provider) {
                errors.push_back(NotFound("Buff provider not found for type: " + group.Type));
                continue;
            }
            // The cache is keyed by buff type and payload bytes, so a hit skips both unpacking and
            // searching. Failures aren't stored and are tried again on the next call.
            auto sources = _sources.Find(group.Type, payload->value());
            if (!sources) {
                std::exception_ptr cause;
                std::unique_ptr<google::protobuf::Message> data;
                try {
                    data = group.Provider->TryUnpackBuffTemplateProviderData(*payload);
                } catch (...) {
                    cause = std::current_exception();
                }
                // Covers both ways to fail: after an exception `cause` is set, and if the provider
                // returned null it stays null.
                if (!data) {
                    errors.push_back(InvalidOperation(
                        "Failed to unpack template provider data for type: " + group.Type, cause));
                    continue;
                }
                sources =
                    std::make_shared<const BuffTemplateSources>(FindBuffTemplateSources(*data));
                _sources.Add(group.Type, payload->value(), sources);
            }
            for (const auto& [type, key] : *sources) context.AddSourceRequirement(type, key);
        }
    }
}

// Hands each source provider all keys of its type at once. A missing or failing provider adds an
// error, and the other types are still filled.
void BuffsManager::FillSources(BuffTemplateResolutionContext& context, Errors& errors) const {
    // Iterate over a copy, because providers may add requirements.
    const auto requirements = context.SourceRequirements();
    for (const auto& [type, keys] : requirements) {
        const auto provider = FindProvider(_sourceProviders, type);
        if (!provider) {
            errors.push_back(NotFound("Source provider not found for type: " + type));
            continue;
        }
        std::exception_ptr error;
        try {
            error = provider->FillSources(context, keys);
        } catch (...) {
            error = std::current_exception();
        }
        if (error) {
            errors.push_back(
                InvalidOperation("Failed to fill sources for provider type: " + type, error));
        }
    }
}

// Gives the group's instances or nothing: an error drops even the instances that came with it. An
// empty optional therefore means failure, while an empty list is a valid result.
std::optional<std::vector<BuffsManager::BuffInstance>> BuffsManager::Resolve(
    const BuffTemplateResolutionContext& context, const Group& group, Errors& errors) const {
    if (!group.Provider) {
        errors.push_back(NotFound("Buff provider not found for buff type: " + group.Type));
        return std::nullopt;
    }
    ResolvedBuffs resolved;
    try {
        resolved = group.Provider->ResolveTemplates(context, group.Members);
    } catch (...) {
        resolved.second = std::current_exception();
    }
    if (!resolved.second) return std::move(resolved.first);
    errors.push_back(InvalidOperation("Failed to resolve templates for buff type: " + group.Type,
                                      resolved.second));
    return std::nullopt;
}

// The order of the steps matters: sources must be known before they can be filled, and filled
// before a group is resolved. `context` gains the requirements and values on the way.
ResolvedBuffs BuffsManager::ResolveBuffTemplatesToBuffInstances(
    BuffTemplateResolutionContext& context, const Templates& buffTemplates) const {
    std::vector<BuffInstance> instances;
    instances.reserve(buffTemplates.size());
    Errors errors;
    const std::vector<Group> groups = GroupTemplatesByBuffType(buffTemplates);
    GatherSourceRequirements(context, groups, errors);
    FillSources(context, errors);
    for (const Group& group : groups) {
        auto resolved = Resolve(context, group, errors);
        if (!resolved) continue;
        for (BuffInstance& instance : *resolved) {
            // The instance is kept even if formatting it fails; the error is recorded beside it.
            try {
                ApplyFormatting(instance,
                                group.Provider->GetLocalizedFormattingForBuffInstance(instance));
            } catch (...) {
                errors.push_back(std::current_exception());
            }
            instances.push_back(std::move(instance));
        }
    }
    return {std::move(instances), Together(std::move(errors))};
}

// Resolves each group in both contexts but returns the instances of the current one, with changed
// values added to their formatting. A group that fails in either context is left out, whereas a
// formatting failure keeps the instance.
ResolvedBuffs BuffsManager::ResolvePreviewBuffTemplatesToBuffInstances(
    BuffTemplateResolutionContext& context, BuffTemplateResolutionContext& proposed,
    const Templates& buffTemplates) const {
    std::vector<BuffInstance> instances;
    instances.reserve(buffTemplates.size());
    Errors errors;
    const std::vector<Group> groups = GroupTemplatesByBuffType(buffTemplates);
    GatherSourceRequirements(context, groups, errors);
    FillSources(context, errors);
    // Comes after the first fill, so requirements that providers added there are copied too.
    // Gathering again for `proposed` would list the same template errors twice.
    proposed.CopySourceRequirementsFrom(context);
    FillSources(proposed, errors);
    for (const Group& group : groups) {
        auto present = Resolve(context, group, errors);
        if (!present) continue;
        const auto next = Resolve(proposed, group, errors);
        if (!next) continue;
        // Instances are paired by position below, which needs lists of equal size.
        if (next->size() != present->size()) {
            errors.push_back(InvalidOperation(
                "Mismatch in resolved instances count for buff type: " + group.Type));
            continue;
        }
        for (size_t i = 0; i < present->size(); ++i) {
            BuffInstance& instance = (*present)[i];
            try {
                auto formatting = group.Provider->GetLocalizedFormattingForBuffInstance(instance);
                const auto changed =
                    group.Provider->GetLocalizedFormattingForBuffInstance((*next)[i]);
                if (formatting.fields_size() != changed.fields_size()) {
                    // Caught below, so the error is listed and the instance is still returned.
                    throw base::InvalidOperationError(
                        "Mismatch in formatting fields count for buff type: " + group.Type);
                }
                for (int field = 0; field < formatting.fields_size(); ++field) {
                    Value& value = *formatting.mutable_fields(field)->mutable_value();
                    const Value& other = changed.fields(field).value();
                    // Equal values stay single. If a value goes from 10 to 20, the field becomes
                    // the list [10, 20], with the current value first.
                    if (value.SerializeAsString() == other.SerializeAsString()) continue;
                    // Built separately, because turning `value` itself into a list would discard
                    // the number it holds.
                    Value both;
                    *both.mutable_list_value()->add_values() = value;
                    *both.mutable_list_value()->add_values() = other;
                    value = std::move(both);
                }
                ApplyFormatting(instance, formatting);
            } catch (...) {
                errors.push_back(std::current_exception());
            }
            instances.push_back(std::move(instance));
        }
    }
    return {std::move(instances), Together(std::move(errors))};
}

IBuffTemplateResolver::Containers BuffsManager::ResolveBuffTemplateContainerToBuffInstanceContainer(
    BuffTemplateResolutionContext& context, const BuffTemplatesContainer& buffTemplates) {
    return ToContainer(ResolveBuffTemplatesToBuffInstances(context, TemplatesOf(buffTemplates)));
}

IBuffTemplateResolver::Containers
BuffsManager::ResolvePreviewBuffTemplateContainerToBuffInstanceContainer(
    BuffTemplateResolutionContext& context, BuffTemplateResolutionContext& proposed,
    const BuffTemplatesContainer& buffTemplates) {
    return ToContainer(
        ResolvePreviewBuffTemplatesToBuffInstances(context, proposed, TemplatesOf(buffTemplates)));
}

}  // namespace platform
