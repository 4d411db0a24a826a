/*
 * Looks up factories and override providers by the type codes in mission definitions. The
 * constructor fills in the built-in kinds, and features add theirs through the templates in the
 * header. The Create functions search for the exact code and fall back to the plain base element,
 * so an element with an unknown code is still built. Override providers follow a stricter rule: a
 * code that is taken is refused, not replaced.
 */
#include "missions/state/MissionKinds.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/WrappedElements.h"

namespace missions {

MissionKinds::MissionKinds(platform::Root& root) : _root(root) {
    AddSpecificAttachmentProvider<TextBoxAttachment>(TextBoxAttachment::TypeName);
    AddSpecificGateConditionProvider<ConstantGateCondition>(ConstantGateCondition::TypeName);
    // The returned error can be ignored because _overrides is still empty here. A later Add call
    // can replace the two kinds above, but this code must be unregistered first.
    TryRegisterEncounterOverrideProvider(PassthroughEncounterOverrideProvider::PROVIDER_TYPE,
                                         std::make_shared<PassthroughEncounterOverrideProvider>());
}

std::shared_ptr<AttachmentWithState> MissionKinds::CreateSpecificAttachment(
    AnchorPtr anchor, AttachmentWithState::AssetPtr asset) const {
    const auto kind = _attachments.find(asset->attachment_type());
    if (kind != _attachments.end()) return kind->second(std::move(anchor), std::move(asset));
    return std::make_shared<AttachmentWithState>(std::move(anchor), std::move(asset));
}

std::shared_ptr<GateConditionWithState> MissionKinds::CreateSpecificGateCondition(
    GateConditionWithState::AssetPtr asset) const {
    const auto kind = _gateConditions.find(asset->condition_type());
    if (kind != _gateConditions.end()) return kind->second(std::move(asset));
    return std::make_shared<GateConditionWithState>(std::move(asset));
}

std::shared_ptr<const MissionLifecycleWithState> MissionKinds::CreateSpecificMissionLifecycle(
    MissionLifecycleWithState::AssetPtr asset) const {
    // Protobuf returns a default message for unset lifecycle_data, so a lifecycle without it is
    // looked up by the empty code.
    const auto kind = _lifecycles.find(asset->lifecycle_data().type());
    if (kind != _lifecycles.end()) return kind->second(std::move(asset));
    return std::make_shared<const MissionLifecycleWithState>(std::move(asset));
}

std::exception_ptr MissionKinds::TryRegisterEncounterOverrideProvider(
    const std::string& providerType, std::shared_ptr<const IEncounterOverrideProvider> provider) {
    // try_emplace leaves an existing entry untouched, so the first provider stays in use after a
    // refused call.
    const auto [entry, isNew] = _overrides.try_emplace(providerType, provider);
    if (isNew) return nullptr;
    // The message depends on a comparison of pointers: two separate objects of the same class
    // count as different providers.
    return std::make_exception_ptr(base::InvalidOperationError(
        "IEncounterOverrideProvider " + providerType + " already registered" +
        (entry->second == provider ? "" : " with a different provider")));
}

std::exception_ptr MissionKinds::TryUnregisterEncounterOverrideProvider(
    const std::string& providerType) {
    if (_overrides.erase(providerType) > 0) return nullptr;
    return std::make_exception_ptr(
        base::NotFoundError("IEncounterOverrideProvider " + providerType + " is not registered"));
}

std::shared_ptr<const IEncounterOverrideProvider> MissionKinds::TryGetEncounterOverrideProvider(
    const std::string& providerType) const {
    const auto found = _overrides.find(providerType);
    return found == _overrides.end() ? nullptr : found->second;
}

bool ConstantGateCondition::ConstantValue() const {
    using namespace assets::missions::common::gateconditions;
    // Without an asset the condition counts as not satisfied.
    return GateConditionAsset && GateConditionAsset->value() == GATE_CONDITION_RESULT_SATISFIED;
}

std::string ConstantGateCondition::Description() const {
    return base::CompositeFormat("Constant value: {0}", ConstantValue());
}

}  // namespace missions
