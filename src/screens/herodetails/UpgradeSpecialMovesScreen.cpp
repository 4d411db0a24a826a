/*
 * Runs the dialog that unlocks a special move or raises it by one level. The data prepares the
 * title and the rows of levels at once, whereas the price is requested when the data is set and
 * reaches the button and the list of costs later, through ShowPrice. Confirm sends the purchase
 * and closes the dialog without waiting for the answer.
 */
#include "screens/herodetails/UpgradeSpecialMovesScreen.h"

#include "economy/brokerage/BrokerageEntry.h"
#include "engine/device/Log.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "ui/widgets/items/ResourceBar.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

namespace {

constexpr Text UnlockTitle{"ID_SCREENS_SPECIALMOVE_BASE_UNLOCK_MODAL_TITLE_FORMAT"};
constexpr Text UpgradeTitle{"ID_SCREENS_SPECIALMOVE_BASE_UPGRADE_MODAL_TITLE_FORMAT"};

// Takes the strings by value, since references could dangle while the coroutine is suspended.
// `tell` is also called if there is no manager or no price, and then gets a cost without cards. An
// exception on the way skips it.
base::Task<> AskPrice(std::string characterId, std::string specialMoveId,
                      std::function<void(const BrokerageCostData&)> tell) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const auto price =
        heroes ? co_await heroes->GetSpecialMoveLevelPrice(std::move(specialMoveId)) : nullptr;
    BrokerageItemCards cards;
    if (price && price->has_buy_price()) {
        // This pointer shares ownership of the whole price but points to the part inside it, so
        // the message lives as long as the costs are in use.
        const std::shared_ptr<const economy::BrokerageListAsset::Message> costs(
            price, &price->buy_price());
        cards = co_await BrokerageCardDataManager::Get().ConvertToBrokerageItemCardDataAsync(
            std::make_shared<const economy::BrokerageListAsset>(costs),
            heroes::CharacterUtils::NewCharacterContext(characterId), true);
    }
    tell(BrokerageCostData(cards));
}

}  // namespace

// Returns without waiting for the price. A failure is logged and `tell` is then not called, so
// callers shouldn't rely on an answer. They also have to make sure that `tell` can still run
// later, as the screen below does with WhileLatest.
void PriceOfNextLevel(const std::string& characterId, const std::string& specialMoveId,
                      std::function<void(const BrokerageCostData&)> tell) {
    base::FireAndForget(AskPrice(characterId, specialMoveId, std::move(tell)),
                        [](const std::exception_ptr& error) {
                            engine::Log::Exception(error, "Showing the price of a special move");
                        });
}

UpgradeSpecialMovesScreenData::UpgradeSpecialMovesScreenData(std::string characterId,
                                                             SpecialMovePtr move)
    : CharacterID(std::move(characterId)), SpecialMove(std::move(move)) {
    // Data without a move gets neither title nor rows, and the screen checks for this case too.
    if (!SpecialMove) return;
    // A move at level 0 isn't unlocked yet, so its next level is 1 and the title speaks of
    // unlocking. From level 4 the title speaks of an upgrade to 5.
    const int next = SpecialMove->Level + 1;
    SetTitleText(
        StringUtils::Format(next == 1 ? UnlockTitle : UpgradeTitle, SpecialMove->Name(), next));
    std::vector<std::shared_ptr<LevelRowData>> rows;
    // The first level gets no row, because the screen shows its description separately.
    for (size_t i = 1; i < SpecialMove->Levels.size(); ++i) {
        const auto& level = SpecialMove->Levels[i];
        rows.push_back(std::make_shared<LevelRowData>(level));
        // Includes the level that is on offer: for a move at level 2, the rows up to level 3
        // appear as unlocked.
        rows.back()->SetUnlocked(level.Level <= next);
    }
    SetRows(toolkit::MakeItems(std::move(rows)));
}

bool UpgradeSpecialMovesScreen::OnDataSourceChanged(UpgradeSpecialMovesScreenData* data) {
    if (data && data->SpecialMove) {
        const heroes::SpecialMoveBuffs& move = *data->SpecialMove;
        MustQ<RichTextElement>(*this, "upgrade-special-moves-screen__level-scaling-damage")
            .SetRichText(move.Levels.empty() ? "" : move.Levels.front().Description());
        const auto button = std::make_shared<StandardResourceCostButtonData>();
        button->SetLabelText(CommonStrings::ConfirmText);
        button->SetSize(StandardButtonSize::Medium);
        // At the highest level there is nothing left to buy, so the button is hidden and no price
        // is requested.
        button->SetIsVisible(move.Level < move.MaxLevel());
        button->OnClick = [this] { return Confirm(); };
        MustQ<StandardResourceCostButton>(*this).SetDataSource(button);
        if (button->IsVisible()) {
            // The answer can arrive late. WhileLatest ties it to the screen and to `_price`, so
            // that a price requested for earlier data doesn't replace a newer one.
            PriceOfNextLevel(
                data->CharacterID, move.SpecialMoveId(),
                WhileLatest(*this, _price, [this, button](const BrokerageCostData& price) {
                    button->SetRequirementCardData(price.ResourceCostItemData());
                    ShowPrice(price);
                }));
        }
    }
    return DialogWithCloseTemplate::OnDataSourceChanged(data);
}

void UpgradeSpecialMovesScreen::ShowPrice(const BrokerageCostData& price) {
    if (const auto& resource = price.ResourceCostItemData()) {
        MustQ<ResourceItem>(*this).SetDataFromPlayer(resource->Source);
    }
    Element& items = MustQ(*this, "upgrade-special-moves-screen__cost-items");
    // A new price replaces the items of the previous one instead of adding to them.
    items.Clear();
    for (const auto& item : price.BrokerageCostItems()) {
        auto& display = AddInstance<BrokerageResourceDisplay>(items);
        display.AddClass("resource-display-style--x-of-y");
        display.SetDataSource(item);
    }
}

// Reports the start before the purchase is sent, and completion only from the callback of that
// message. The callback holds a copy of `tell`, which captures nothing of the screen, so it can
// run after the dialog has closed.
base::Task<> UpgradeSpecialMovesScreen::Confirm() {
    const auto tell = [](FteEventType event) {
        GameUIManager::SendUIMessage(TrovFteEventMessage(event));
    };
    tell(FteEventType::EquipSpecialMoveStarted);
    GameUIManager::SendUIMessage(
        TrovBuySpecialMoveLevelMessage(Data()->CharacterID, Data()->SpecialMove->SpecialMoveId()),
        [tell](const auto&) { tell(FteEventType::EquipSpecialMoveComplete); });
    OnClose();
    return LeadingAway(*this);
}

}  // namespace ui
