#include "screens/fightsetup/MissionInfoElements.h"

#include "missions/assets/missions/common/mission_map.pb.h"
#include "platform/assets/StandardPresentables.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

bool MissionRewardsElement::OnDataSourceChanged(MissionRewardsElementData* data) {
    if (!data) return false;
    const bool hasRewards = data->Rewards && !data->Rewards->BrokerageEntries().empty();
    EnableClass("hidden", data->HideWhenEmpty && !hasRewards);
    EnableClass("without-amounts", !data->WithAmounts);
    if (hasRewards) {
        ShowRewardsOf(data->Rewards, Q("mission-rewards-element__rewards"), ItemCardSize::Small);
    }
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

MissionStatusEffectElementData::List MissionStatusEffectElementData::ListFromMission(
    const missions::MissionWithState& mission) {
    List effects;
    for (const auto& buff : mission.MissionBuffs()) {
        for (const BuffTemplate& part : buff.buff_templates().templates()) {
            effects.push_back(FromTemplate(part));
        }
    }
    return effects;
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
        cards->SetCharacters(
            base::Constant(std::vector<heroes::ICharacterPtr>(opponents.begin(), opponents.end())));
        grid.SetDataSource(cards);
    });
}

}  // namespace ui
