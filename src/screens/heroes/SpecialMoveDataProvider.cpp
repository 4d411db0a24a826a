/*
 * Builds cards for special moves and their tokens, and decides what a click on them opens. One
 * provider serves three entry types: it resolves the entry to a move, wraps the move as template
 * data and attaches a click handler for the matching modal. An entry that leads to no move gives
 * null instead of a card.
 */
#include "screens/heroes/SpecialMoveDataProvider.h"

#include "heroes/roster/CharactersManager.h"
#include "screens/heroes/SpecialMoveModals.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

namespace {

using heroes::CharactersManager;

// Returns false when there is no screen manager, so the click handlers report that nothing was
// opened.
template <class Modal>
bool Open(const ScreenDataPtr& data) {
    auto* const screens = ScreenManager::Instance();
    if (screens) screens->ShowOverlay<Modal>(data);
    return screens != nullptr;
}

/// Returns the move at the level that was won: for the hero named by the entry, or else for the
/// first hero who can have the move.
SpecialMovePtr MoveOf(const CharactersManager& heroes, const economy::IBrokerageEntry& entry) {
    // The lookup by level comes first because it can name a hero; the ID alone leads to several
    // heroes, of whom the first is taken.
    if (auto move = heroes.GetSpecialMoveFromAddLevel(entry)) return move;
    const auto all = heroes.GetSpecialMovesForID(entry.ID());
    if (all.empty()) return nullptr;
    // A move is obtained from a hero, so a proxy is created with this move in its data just to be
    // asked for it.
    const auto hero =
        heroes.CreateCharacterProxy(all.front().first, "", {1, 1, 0, {{entry.ID(), 1}}});
    return hero->GetSpecialMove(entry.ID());
}

}  // namespace

void SpecialMoveDataProvider::RegisterSpecialMoveDataProvider() {
    static const auto provider = std::make_shared<SpecialMoveDataProvider>();
    for (const char* const type : {economy::InventoryManager::ItemBrokerType,
                                   CharactersManager::SpecialMoveAddLevelBrokerType,
                                   CharactersManager::SpecialMoveBrokerType}) {
        BrokerageCardDataManager::Get().RegisterBrokerageTemplateProvider(type, provider);
    }
}

base::Task<BrokerageItemCardDataPtr> SpecialMoveDataProvider::TryGetBrokerageCardData(
    economy::PresentationEntryPtr entry) {
    const auto* const heroes = GameUIManager::ManagerOfType<CharactersManager>();
    if (!entry || !entry->Source || !heroes) co_return nullptr;
    // The reference stays valid across the function because the coroutine holds its own copy of
    // the entry pointer.
    const economy::IBrokerageEntry& source = *entry->Source;
    // This flag steers everything below: the lookup, the state, the quantity and the modal.
    const bool isToken = source.Type() == economy::InventoryManager::ItemBrokerType;
    const SpecialMovePtr move =
        isToken ? heroes->GetSpecialMoveForToken(source) : MoveOf(*heroes, source);
    if (!move) co_return nullptr;

    const auto shown = std::make_shared<SpecialMoveItemData>();
    shown->SetSpecialMove(move);
    shown->SetState(isToken ? SpecialMoveItemState::Token : SpecialMoveItemState::Equipped);
    const auto card = std::make_shared<BrokerageItemCardData>();
    card->SetTemplateKey("SpecialMoveItem");
    card->TemplateData = shown;
    // Tokens are counted, moves are not: an entry with quantity 3 gives 3 for a token and 1 for a
    // move.
    card->SetQuantity(isToken ? entry->Quantity : 1);
    if (isToken) {
        // The ID is copied into the handler, which can run long after the entry is gone.
        card->OnBrokerageItemCardClicked = [token = source.ID()](auto&) {
            return Open<SpecialMoveTokenDetailsModal>(
                std::make_shared<SpecialMoveTokenDetailsModalData>(token));
        };
    } else {
        // The handler keeps the resolved move itself, so the modal shows the same one as the card.
        card->OnBrokerageItemCardClicked = [move](auto&) {
            return Open<SpecialMoveDetailsModal>(
                std::make_shared<SpecialMoveDetailsModalData>(move));
        };
    }
    co_return card;
}

}  // namespace ui
