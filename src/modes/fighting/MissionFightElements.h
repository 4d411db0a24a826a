#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "missions/state/MissionWithState.h"
#include "missions/state/WrappedElements.h"
#include "trov/assets/fighting/common/attachments/attachments.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/assets/fighting/common/gateconditions/gateconditions.pb.h"

/// The parts of missions that only exist for fights.
namespace modes {

/// A story told as a comic strip.
class ComicStripAttachment
    : public missions::WrappedAttachment<
          trov::assets::fighting::common::attachments::ComicStripAttachment> {
public:
    using Panel = trov::assets::fighting::common::panels::ComicStripPanel;
    static constexpr const char* TypeName = "fighting:comicstrip";
    using WrappedAttachment::WrappedAttachment;

    std::vector<std::shared_ptr<const Panel>> Panels() const;
};

/// Opens a gate for heroes with certain tags. The server evaluates the condition.
class CharacterTagsGateCondition
    : public missions::WrappedGateCondition<
          trov::assets::fighting::common::gateconditions::CharacterTagsGateCondition> {
public:
    static constexpr const char* TypeName = "fighting:charactertags";
    using WrappedGateCondition::WrappedGateCondition;

    const auto& TagRuleSets() const {
        return (GateConditionAsset
                    ? *GateConditionAsset
                    : std::decay_t<decltype(*GateConditionAsset)>::default_instance())
            .tag_rule_sets();
    }
};

/// The settings that apply to all fights of a mission.
class MissionFightLifecycle
    : public missions::WrappedMissionLifecycle<
          trov::assets::fighting::common::encounters::FightingLifecycleData> {
public:
    static constexpr const char* TypeName = "fighting";
    MissionFightLifecycle(platform::Root&, AssetPtr asset)
        : WrappedMissionLifecycle(std::move(asset)) {}

    std::optional<int32_t> MaxTeamSize() const {
        if (!MissionLifecycleAsset) return std::nullopt;
        return MissionLifecycleAsset->max_team_size();
    }
};

void AddMissionFightElements(missions::MissionKinds& kinds);

/// Returns how many heroes the player may bring into the mission, or 0 if the mission doesn't
/// define it.
int32_t GetMaxTeamSize(const missions::MissionWithState& mission);

}  // namespace modes
