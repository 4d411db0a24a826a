/*
 * Fills containers with reward cards, either directly from presentation entries or from a
 * brokerage list whose presentation is looked up first. The second way ends in the first once the
 * answer arrives, and a request stored in the container makes sure that only the latest list is
 * shown.
 */
#include "ui/widgets/items/RewardCard.h"

#include <any>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/core/Attributes.h"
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
        // An entry whose card can't be created is skipped, and the others are still shown.
        if (!card) continue;
        container->Add(instance);
        card->SetSize(size);
        card->SetData(*reward);
        card->Show(skipAnim);
    }
}

void ShowRewardsOf(economy::BrokerageListPtr rewards, toolkit::Element* container,
                   ItemCardSize size, bool skipAnim) {
    if (!container) return;
    container->Clear();
    // The container stores the request, because different callers may fill it.
    if (!std::any_cast<LatestRequest>(&container->UserData())) {
        // This replaces a value of any other type, so a container filled here can't use its user
        // data for something else.
        container->UserData() = LatestRequest();
    }
    auto& request = *std::any_cast<LatestRequest>(&container->UserData());
    // Comes before the null checks, so that passing a null list also cancels an earlier request.
    // Otherwise its cards could still appear in the emptied container.
    request.Drop();
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!presentations || !rewards) return;
    presentations->ConvertToPresentationCallback(
        std::move(rewards),
        WhileLatest(*container, request, [container, size, skipAnim](const auto& entries) {
            if (entries) ShowRewards(container, *entries, skipAnim, size);
        }));
}

}  // namespace ui
