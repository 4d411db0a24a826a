#include "ui/widgets/items/RewardCard.h"

#include "toolkit/core/Attributes.h"
#include "toolkit/look/Documents.h"
#include "ui/foundation/UserInterface.h"

namespace ui {

void RewardCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    ItemCard::DeclareAttributes(attributes);
    attributes.Add("rarity", &RewardCard::SetRarity);
}

void ShowRewards(toolkit::Element* container, const economy::PresentationEntries& rewards,
                 bool skipAnim) {
    if (!container) return;
    container->Clear();
    for (const auto& reward : rewards) {
        const toolkit::ElementPtr instance =
            UserInterface::Current().Documents().Instantiate("RewardCard");
        auto* const card = instance ? instance->Q<RewardCard>() : nullptr;
        if (!card) continue;
        container->Add(instance);
        card->SetData(*reward);
        card->Show(skipAnim);
    }
}

}  // namespace ui
