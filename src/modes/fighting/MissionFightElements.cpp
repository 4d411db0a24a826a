/*
 * Registers the kinds of mission elements that fights add, each under its type name, and reads
 * comic panels and team sizes from such elements.
 */
#include "modes/fighting/MissionFightElements.h"

#include <algorithm>

namespace modes {

std::vector<std::shared_ptr<const ComicStripAttachment::Panel>> ComicStripAttachment::Panels()
    const {
    std::vector<std::shared_ptr<const Panel>> panels;
    if (!AttachmentAsset) return panels;
    for (const Panel& panel : AttachmentAsset->panels()) {
        // The pointer refers to a panel inside the asset but shares ownership of the attachment,
        // so a panel keeps its attachment alive. The attachment itself must be owned by a
        // shared_ptr.
        panels.emplace_back(shared_from_this(), &panel);
    }
    return panels;
}

void AddMissionFightElements(missions::MissionKinds& kinds) {
    kinds.AddSpecificAttachmentProvider<ComicStripAttachment>(ComicStripAttachment::TypeName);
    kinds.AddSpecificGateConditionProvider<CharacterTagsGateCondition>(
        CharacterTagsGateCondition::TypeName);
    kinds.AddSpecificMissionLifecycleProvider<MissionFightLifecycle>(
        MissionFightLifecycle::TypeName);
}

int32_t GetMaxTeamSize(const missions::MissionWithState& mission) {
    int32_t most = 0;
    for (const auto& lifecycle : mission.Lifecycles()) {
        // Lifecycles of other kinds are skipped. With several for fights the largest size wins: 3
        // and 5 give 5.
        if (const auto* const fights =
                dynamic_cast<const MissionFightLifecycle*>(lifecycle.get())) {
            most = std::max(most, fights->MaxTeamSize().value_or(0));
        }
    }
    return most;
}

}  // namespace modes
