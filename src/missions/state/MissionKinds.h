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

/// May put another encounter into the place of one that a mission's definition has.
class IEncounterOverrideProvider {
public:
    virtual ~IEncounterOverrideProvider() = default;
    /// Null for the one that it was given.
    virtual EncounterPtr OverrideEncounter(const EncounterPtr& encounter) const = 0;
};

/// The kinds of things that missions consist of, by the type codes in their definitions. Features
/// add theirs in their `Init`. A code that nobody knows makes a plain element.
class MissionKinds {
public:
    explicit MissionKinds(platform::Root& root);

    // T is made of the arguments that `Create…` takes, a lifecycle of the root and its asset. It
    // replaces an earlier kind of that code.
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

    // What registering and unregistering return is null or the error: of a code that is taken, or
    // of one that nobody registered.
    std::exception_ptr TryRegisterEncounterOverrideProvider(
        const std::string& providerType,
        std::shared_ptr<const IEncounterOverrideProvider> provider);
    std::exception_ptr TryUnregisterEncounterOverrideProvider(const std::string& providerType);
    /// Null for a code that nobody registered.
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
