#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "missions/state/MapElements.h"
#include "missions/state/NodeWithState.h"

namespace platform {
class Root;
}

namespace missions {

/// Can replace encounters of a mission's definition.
class IEncounterOverrideProvider {
public:
    virtual ~IEncounterOverrideProvider() = default;
    /// Returns the replacement, or null to keep the given encounter.
    virtual EncounterPtr OverrideEncounter(const EncounterPtr& encounter) const = 0;
};

/// The kinds of elements that missions consist of, by their type codes in the definitions. Features
/// register theirs in `Init`. Unknown codes result in plain elements.
class MissionKinds {
public:
    explicit MissionKinds(platform::Root& root);

    // Register `T`, which is constructed from the arguments of the matching `Create…` function;
    // lifecycles are constructed from the root and their asset. Replace an earlier kind with the
    // same code.
    template <class T>
    void AddSpecificAttachmentProvider(const std::string& attachmentType) {
        _attachments[attachmentType] = [](AnchorPtr anchor, AttachmentWithState::AssetPtr asset) {
            return std::make_shared<T>(std::move(anchor), std::move(asset));
        };
    }
    template <class T>
    void AddSpecificGateConditionProvider(const std::string& conditionType) {
        _gateConditions[conditionType] = [](GateConditionWithState::AssetPtr asset) {
            return std::make_shared<T>(std::move(asset));
        };
    }
    template <class T>
    void AddSpecificMissionLifecycleProvider(const std::string& lifecycleType) {
        _lifecycles[lifecycleType] = [this](MissionLifecycleWithState::AssetPtr asset) {
            return std::make_shared<T>(_root, std::move(asset));
        };
    }

    std::shared_ptr<AttachmentWithState> CreateSpecificAttachment(
        AnchorPtr anchor, AttachmentWithState::AssetPtr asset) const;
    std::shared_ptr<GateConditionWithState> CreateSpecificGateCondition(
        GateConditionWithState::AssetPtr asset) const;
    std::shared_ptr<const MissionLifecycleWithState> CreateSpecificMissionLifecycle(
        MissionLifecycleWithState::AssetPtr asset) const;

    // Registering and unregistering return null on success. Otherwise they return the error: the
    // code is already registered, or it isn't registered.
    std::exception_ptr TryRegisterEncounterOverrideProvider(
        const std::string& providerType,
        std::shared_ptr<const IEncounterOverrideProvider> provider);
    std::exception_ptr TryUnregisterEncounterOverrideProvider(const std::string& providerType);
    /// Returns null if the code isn't registered.
    std::shared_ptr<const IEncounterOverrideProvider> TryGetEncounterOverrideProvider(
        const std::string& providerType) const;

private:
    template <class Result, class... Args>
    using Kinds = std::map<std::string, std::function<std::shared_ptr<Result>(Args...)>>;

    platform::Root& _root;
    Kinds<AttachmentWithState, AnchorPtr, AttachmentWithState::AssetPtr> _attachments;
    Kinds<GateConditionWithState, GateConditionWithState::AssetPtr> _gateConditions;
    Kinds<const MissionLifecycleWithState, MissionLifecycleWithState::AssetPtr> _lifecycles;
    std::map<std::string, std::shared_ptr<const IEncounterOverrideProvider>> _overrides;
};

}  // namespace missions
