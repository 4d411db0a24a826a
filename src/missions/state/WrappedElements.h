/*
 * Unpacks the data of attachments, gate conditions and mission lifecycles into typed messages.
 * Each wrapper does this once, in its constructor, and keeps the result as a constant optional,
 * which derived classes have to check before they read it. The concrete classes for text boxes and
 * constant conditions inherit these constructors and add accessors.
 */
#pragma once

#include <optional>
#include <string>

#include "missions/assets/missions/common/attachments/attachments.pb.h"
#include "missions/assets/missions/common/gateconditions/gateconditions.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/MissionKinds.h"

/// Base classes for elements with data of their own in the mission's definition, a message of type
/// `TData`, and the kinds of elements that every mission can have.
namespace missions {

template <class TData>
std::optional<TData> UnpackData(const zek::assets::providers::common::ProviderTypeData& data) {
    return zek::assets::proto2any::common::TryUnpack<TData>(data.data());
}

template <class TData>
class WrappedAttachment : public AttachmentWithState {
public:
    // The base class is initialized first and takes over `asset`, so the initializer of the data
    // has to read the member `Asset`; the moved parameter is empty by then. The asset must not be
    // null, as it is dereferenced here.
    WrappedAttachment(AnchorPtr anchor, AssetPtr asset)
        : AttachmentWithState(std::move(anchor), std::move(asset)),
          AttachmentAsset(UnpackData<TData>(Asset->attachment_data())) {}

    /// Not set if the data has another type.
    const std::optional<TData> AttachmentAsset;
};

template <class TData>
class WrappedGateCondition : public GateConditionWithState {
public:
    explicit WrappedGateCondition(AssetPtr asset)
        : GateConditionWithState(std::move(asset)),
          GateConditionAsset(UnpackData<TData>(Asset->condition_data())) {}

    // Empty if unpacking fails, as in the other wrappers.
    const std::optional<TData> GateConditionAsset;
};

template <class TData>
class WrappedMissionLifecycle : public MissionLifecycleWithState {
public:
    // The lifecycle's data lies one level deeper than that of the other wrappers, in `type_data`.
    explicit WrappedMissionLifecycle(AssetPtr asset)
        : MissionLifecycleWithState(std::move(asset)),
          MissionLifecycleAsset(UnpackData<TData>(Asset->lifecycle_data().type_data())) {}

    const std::optional<TData> MissionLifecycleAsset;
};

class TextBoxAttachment
    : public WrappedAttachment<assets::missions::common::attachments::TextBoxAttachment> {
public:
    static constexpr const char* TypeName = "missions:textbox";
    using WrappedAttachment::WrappedAttachment;

    // Without unpacked data, the text and both styles are empty strings, so callers can't tell
    // this case from fields that are really empty.
    std::string Text() const { return AttachmentAsset ? AttachmentAsset->text() : ""; }
    std::string TextStyle() const { return AttachmentAsset ? AttachmentAsset->text_style() : ""; }
    std::string BackgroundStyle() const {
        return AttachmentAsset ? AttachmentAsset->background_style() : "";
    }
};

/// For testing content: displays its configured value, although only the server can open the gate.
class ConstantGateCondition
    : public WrappedGateCondition<assets::missions::common::gateconditions::ConstantGateCondition> {
public:
    static constexpr const char* TypeName = "missions:constant";
    using WrappedGateCondition::WrappedGateCondition;

    bool ConstantValue() const;
    std::string Description() const;
};

class PassthroughEncounterOverrideProvider : public IEncounterOverrideProvider {
public:
    static constexpr const char* PROVIDER_TYPE = "passthrough";

    // Returns the same pointer, so null stays null and a comparison of pointers shows no override.
    EncounterPtr OverrideEncounter(const EncounterPtr& encounter) const override {
        return encounter;
    }
};

}  // namespace missions
