#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "missions/state/MissionWithState.h"
#include "missions/state/WrappedElements.h"
#include "trov/assets/fighting/common/attachments/attachments.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/assets/fighting/common/gateconditions/gateconditions.pb.h"

/// What missions have on their maps and beside them for the sake of fights.
namespace modes {

/// A story in pictures.
class ComicStripAttachment
    : public missions::WrappedAttachment<
          trov::assets::fighting::common::attachments::ComicStripAttachment> {
public:
    using Panel = trov::assets::fighting::common::panels::ComicStripPanel;
    static constexpr const char* TypeName = "fighting:comicstrip";
    using WrappedAttachment::WrappedAttachment;

    std::vector<std::shared_ptr<const Panel>> Panels() const;
};

/// Opens for heroes with such tags. The server decides whether it does.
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

/// The rules of a mission's fights.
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

/// How many heroes the player may bring into the mission; 0 where it doesn't say.
int32_t GetMaxTeamSize(const missions::MissionWithState& mission);

}  // namespace modes
