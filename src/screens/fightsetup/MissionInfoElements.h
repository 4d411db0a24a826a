#pragma once

#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "screens/heroes/HeroCardGrid.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/texts/Explanation.h"
#include "zek/assets/buffs/common/buffs.fwd.h"

namespace ui {

struct MissionMapNodeInfo;

class MissionRewardsElementData : public VisualElementData {
public:
    MissionRewardsElementData() : MissionRewardsElementData(CommonStrings::RewardsText, nullptr) {}
    MissionRewardsElementData(std::string heading, economy::BrokerageListPtr rewards,
                              bool withAmounts = true)
        : Rewards(std::move(rewards)), WithAmounts(withAmounts) {
        SetHeading(std::move(heading));
    }

    const economy::BrokerageListPtr Rewards;
    const bool WithAmounts;
    bool HideWhenEmpty = true;

    UI_PROP(std::string, Heading)
};

/// Shows rewards in "mission-rewards-element__rewards", below a heading that the document binds.
/// Marks the rewards that the player already has.
class MissionRewardsElement
    : public VisualElementWithEditorConfigSwitch<MissionRewardsElementData> {
protected:
    bool OnDataSourceChanged(MissionRewardsElementData* data) override;

private:
    LatestRequest _cards;
};

/// A buff of a mission or of one of its fights.
class MissionStatusEffectElementData : public ItemVisualElementData {
public:
    using BuffTemplate = zek::assets::buffs::common::BuffTemplate;
    using List = std::vector<std::shared_ptr<MissionStatusEffectElementData>>;

    static std::shared_ptr<MissionStatusEffectElementData> FromTemplate(const BuffTemplate& buff);
    static List ListFromMission(const missions::MissionWithState& mission);
    /// Returns the buffs of a fight.
    static List ListFromNode(const MissionMapNodeInfo& node);

    std::string TooltipID;

    UI_PROP(std::string, IconAddressable)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Description)
};

/// Shows the buff's icon, which the document binds, with a tooltip.
class MissionStatusEffectElement
    : public VisualElementWithEditorConfigSwitch<MissionStatusEffectElementData> {
protected:
    void OnAttach() override { _explanation.Attach(); }
    bool OnDataSourceChanged(MissionStatusEffectElementData* data) override;

private:
    Explanation _explanation{*this};
};

class OpponentData : public VisualElementData {
    UI_PROP(modes::CharactersWithHealth, Characters)
};

/// Shows the player's next opponents in a `HeroCardGrid`.
class MissionOpponents : public VisualElementWithEditorConfigSwitch<OpponentData> {
protected:
    void Bind() override;
};

}  // namespace ui
