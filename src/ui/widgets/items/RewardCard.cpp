#include "ui/widgets/items/RewardCard.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/look/Documents.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

void RewardCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    ItemCard::DeclareAttributes(attributes);
    attributes.Add("rarity", &RewardCard::SetRarity);
}

void ShowRewards(toolkit::Element* container, const economy::PresentationEntries& rewards,
                 bool skipAnim, ItemCardSize size) {
    if (!container) return;
    container->Clear();
    for (const auto& reward : rewards) {
        const toolkit::ElementPtr instance =
            UserInterface::Current().Documents().Instantiate("RewardCard");
        auto* const card = instance ? instance->Q<RewardCard>() : nullptr;
        if (!card) continue;
        container->Add(instance);
        card->SetSize(size);
        card->SetData(*reward);
        card->Show(skipAnim);
    }
}

void ShowRewardsOf(economy::BrokerageListPtr rewards, toolkit::Element* container,
                   ItemCardSize size) {
    if (!container) return;
    container->Clear();
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!presentations) return;
    presentations->ConvertToPresentationCallback(
        std::move(rewards), WhileAlive(*container, [container, size](const auto& entries) {
            if (entries) ShowRewards(container, *entries, true, size);
        }));
}

}  // namespace ui
