/*
 * Fills the parts of a mission's description: its rewards, its buffs and the opponents. Data
 * objects are built from mission state or protobuf templates, and the elements react to a new data
 * source or a changed property by handing it on to cards, a tooltip or a hero grid. Reward cards
 * are delivered to a callback, which adds them to a container emptied beforehand.
 */
#include "screens/fightsetup/MissionInfoElements.h"

#include "missions/assets/missions/common/mission_map.pb.h"
#include "platform/assets/StandardPresentables.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"

namespace ui {

bool MissionRewardsElement::OnDataSourceChanged(MissionRewardsElementData* data) {
    if (!data) return false;
    const bool hasRewards = data->Rewards && !data->Rewards->BrokerageEntries().empty();
    // Null and empty rewards are treated alike: both hide the element, unless `HideWhenEmpty` is
    // false.
    EnableClass("hidden", data->HideWhenEmpty && !hasRewards);
    EnableClass("without-amounts", !data->WithAmounts);
    auto& rewards = MustQ(*this, "mission-rewards-element__rewards");
    // `show` appends, so the cards of the previous data must go first.
    rewards.Clear();
    const auto show = [&rewards](const BrokerageItemCards& cards) {
        for (const auto& card : cards) {
            AddInstance<BrokerageItemCard>(rewards).SetDataSource(card);
        }
    };
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        data->Rewards, WhileLatest(*this, _cards, show), BrokerageCardOrigin::Reward);
    return true;
}

std::shared_ptr<MissionStatusEffectElementData> MissionStatusEffectElementData::FromTemplate(
    const BuffTemplate& buff) {
    auto effect = std::make_shared<MissionStatusEffectElementData>();
    effect->SetIconAddressable(buff.presentable().icon());
    effect->SetName(zek::assets::presentables::common::presentables::Name(buff.presentable()));
    effect->SetDescription(
        zek::assets::presentables::common::presentables::Description(buff.presentable()));
    effect->TooltipID = buff.template_i_d();
    return effect;
}

// Reads the templates during the call and keeps no pointer to them, so they need not outlive it.
static MissionStatusEffectElementData::List ListFrom(
    const std::vector<const MissionStatusEffectElementData::BuffTemplate*>& buffs) {
    MissionStatusEffectElementData::List effects;
    for (const auto* const buff : buffs) {
        effects.push_back(MissionStatusEffectElementData::FromTemplate(*buff));
    }
    return effects;
}

MissionStatusEffectElementData::List MissionStatusEffectElementData::ListFromMission(
    const missions::MissionWithState& mission) {
    return ListFrom(MissionMapUtils::TemplatesOf(mission.MissionBuffs()));
}

MissionStatusEffectElementData::List MissionStatusEffectElementData::ListFromNode(
    const MissionMapNodeInfo& node) {
    return ListFrom(node.Buffs);
}

bool MissionStatusEffectElement::OnDataSourceChanged(MissionStatusEffectElementData* data) {
    if (data) {
        _explanation.Set(data->TooltipID, data->Name(), data->Description(), UIPosition::Top);
    }
    return true;
}

void MissionOpponents::Bind() {
    auto& grid = MustQ<HeroCardGrid>(*this);
    RegisterPropertyChangeCallback("Characters", [&grid](OpponentData& data) {
        const auto cards = std::make_shared<HeroCardGridData>();
        const modes::CharactersWithHealth& opponents = data.Characters();
        // The characters are copied into a list of the pointer type that the grid takes. A
        // `Constant` doesn't change, so each new value of "Characters" gets a new grid data
        // object.
        cards->SetCharacters(
            base::Constant(std::vector<heroes::ICharacterPtr>(opponents.begin(), opponents.end())));
        grid.SetDataSource(cards);
    });
}

}  // namespace ui
