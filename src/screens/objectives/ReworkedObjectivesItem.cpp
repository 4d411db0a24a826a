/*
 * Wraps objectives in data for the lists and connects the elements that show them. CreateFrom
 * subscribes an item to its objective, so state and steps flow into properties, from which
 * UpdateComputedProperties derives the progress text and whether the link is offered.
 * SortedObjectiveItems orders such items anew when a state changes. The buttons send messages and
 * don't change the item; the result of a claim comes back through the objective's state.
 */
#include "screens/objectives/ReworkedObjectivesItem.h"

#include <algorithm>

#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/SortByText.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/assets/calltoaction/common/calltoaction.pb.h"

namespace ui {

using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectiveState;

ReworkedObjectivesItemData::ReworkedObjectivesItemData(ObjectivePtr source)
    : Source(std::move(source)) {
    // These values are read once; state and steps follow through the subscriptions made in
    // CreateFrom.
    SetTitle(Source->Title());
    if (const auto action = Source->CallToAction()) SetCallToActionLink(action->url());
    SetProgressMax(Source->NumSteps());
    UpdateComputedProperties();
}

ObjectiveItemPtr ReworkedObjectivesItemData::CreateFrom(ObjectivePtr source) {
    const auto item = std::make_shared<ReworkedObjectivesItemData>(std::move(source));
    const ObjectivePtr& objective = item->Source;
    const std::weak_ptr weak(item);
    // The item holds these subscriptions, so a plain pointer is enough; a shared one would keep
    // the item alive through its own callbacks.
    item->_subscriptions.Add(
        objective->StateAsObservable().Subscribe([data = item.get()](ObjectiveState state) {
            data->SetIsClaimed(state == ObjectiveState::Complete);
            data->SetCanClaimReward(state == ObjectiveState::Claimable);
        }));
    item->_subscriptions.Add(objective->CompletedStepsAsObservable().Subscribe(
        [data = item.get()](int steps) { data->SetProgress(steps); }));
    // The cards can arrive after the item is gone, and no subscription of the item ends this
    // callback, hence the weak pointer.
    BrokerageCardDataManager::Instance().ConvertToBrokerageItemCardData(
        objective->Rewards(), [weak](const BrokerageItemCards& cards) {
            if (const auto item = weak.lock()) item->SetRewardItems(toolkit::MakeItems(cards));
        });
    return item;
}

void ReworkedObjectivesItemData::UpdateComputedProperties() {
    // The link gives way to the claim button, and stays away once the reward is claimed.
    SetShowCallToAction(!CallToActionLink().empty() && !CanClaimReward() && !IsClaimed());
    // Objectives that consist of others have no progress of their own.
    SetProgressTxt(ProgressMax() > 0 ? StringUtils::Format(ObjectivesStrings::ProgressFormat,
                                                           Progress(), ProgressMax())
                                     : "");
    ItemVisualElementData::UpdateComputedProperties();
}

ObjectiveItems MakeObjectiveItems(const ObjectiveList& objectives) {
    ObjectiveItems items;
    for (const ObjectivePtr& objective : objectives) {
        items.push_back(ReworkedObjectivesItemData::CreateFrom(objective));
    }
    return items;
}

base::Observable<ObjectiveItems> SortedObjectiveItems(const ObjectiveList& objectives) {
    ObjectiveItems items = MakeObjectiveItems(objectives);
    // Sorting by ID first settles the order within a rank, since the sort by rank is stable. With
    // a Complete, b Active, c Claimable and d Active, the result is c, b, d, a.
    SortByText(items, [](const ObjectiveItemPtr& item) { return item->Source->ID(); });
    // The states just signal a change; the rank reads the current state from the objective itself.
    return StatesOf(objectives).Select([items](const std::vector<ObjectiveState>&) {
        const auto rank = [](const ObjectiveItemPtr& item) {
            const ObjectiveState state = item->Source->State();
            return state == ObjectiveState::Claimable  ? 0
                   : state == ObjectiveState::Complete ? 2
                                                       : 1;
        };
        // Starts from the ID order each time, so earlier ranks leave no trace. The lists share the
        // same items.
        ObjectiveItems sorted = items;
        std::ranges::stable_sort(sorted, {}, rank);
        return sorted;
    });
}

void ReworkedObjectivesItem::Bind() {
    // A layout may lack either button. The data source is read at the click, so the buttons act on
    // the item shown then.
    if (auto* const claim =
            TryQFromInstance<StandardButton>(*this, "objectives-state-item__button-claim")) {
        claim->SetUp(StandardButtonStyle::Primary, CommonStrings::ClaimText, [this] {
            using Claim = TrovClaimObjectiveMessage;
            return GameUIManager::Ask(
                Claim(Claim::ClaimType::Claim, DataSourceOfType()->Source->ID()));
        });
    }
    if (auto* const go =
            TryQFromInstance<StandardButton>(*this, "objectives-state-item__button-cta")) {
        go->SetUp(StandardButtonStyle::Tertiary, CommonStrings::GoText, [this] {
            GameUIManager::SendUIMessage(TrovLinkMessage(DataSourceOfType()->CallToActionLink()));
        });
    }
    RegisterPropertyChangeCallback("IsClaimed", [this](ReworkedObjectivesItemData& data) {
        EnableClass("objective--is-complete", data.IsClaimed());
    });
    if (auto* const fill = Q("objectives-state-item__progress-fill")) {
        RegisterPropertyChangeCallback("Progress", [fill](ReworkedObjectivesItemData& data) {
            // The maximum can be 0, for objectives made of others, so it is raised to 1 for the
            // division. 2 of 5 steps give 40 percent, and 7 of 5 would stay at 100.
            const float share =
                static_cast<float>(data.Progress()) / std::max(data.ProgressMax(), 1);
            fill->InlineStyle().SetWidth(toolkit::Length::Percent(std::min(share, 1.f) * 100));
        });
    }
}

}  // namespace ui
