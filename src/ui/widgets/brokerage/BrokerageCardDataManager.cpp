/*
 * Turns lists of rewards or costs into item cards. A list first becomes presentation entries,
 * through the presentation manager if there is one. Each entry that isn't skipped is then offered
 * to the providers registered for its type, and gets a standard card if none of them makes one.
 * Claimed state, balances and requirements are added to the finished cards, whoever made them. The
 * rest of the code merges cards, makes cards directly from items or entries, and splits a cost
 * into one resource and the other items.
 */
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "engine/device/Log.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/brokerage/BrokeragePresentations.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"

namespace ui {

using economy::PresentationEntries, economy::PresentationEntryPtr;
using economy::StandardPresentationEntry;
using namespace zek::assets::brokerage::common::presentables;

namespace {

/// Objectives get no card, because they are progress rather than items.
constexpr const char* ObjectiveBrokerType = "obj";

// Makes an entry without the presentation manager. The ID also serves as the icon.
PresentationEntryPtr Plain(const economy::BrokerageEntryPtr& entry) {
    return std::make_shared<StandardPresentationEntry>(entry, entry->ID(), entry->Q());
}

// Fills a card from the entry alone, without asking providers. The entry must not be null; layout
// selects the template that shows it.
BrokerageItemCardDataPtr StandardCard(const PresentationEntryPtr& entry, const char* layout) {
    const auto card = std::make_shared<BrokerageItemCardData>();
    card->Source = entry->Source;
    card->Presentation = entry;
    card->TemplateData = std::make_shared<StandardBrokeragePresentationData>(entry);
    card->SetTemplateKey(layout);
    card->SetRarity(BrokeragePresentationResolvers::ResolveCardRarity(entry.get()));
    card->SetQuantity(entry->Quantity);
    return card;
}

// Changes the meaning of the quantity from what is asked to what the player has. With a price of
// 100 and a balance of 40, the card ends with a quantity of 40 and a required quantity of 100.
// Cards without a balance stay as they are.
void MakeRequirement(BrokerageItemCardData& card) {
    if (!card.HasBalance()) return;
    // Has to come first, because the next line overwrites the quantity that is read here.
    card.SetRequiredQuantity(card.Quantity());
    card.SetQuantity(card.Balance());
    card.QuantityNumberFormatter = StringUtils::FormatNumberAbbreviated;
    card.RequiredQuantityNumberFormatter = StringUtils::FormatNumberAbbreviated;
}

}  // namespace

void BrokerageCardDataManager::RegisterBrokerageTemplateProvider(const std::string& type,
                                                                 const ProviderPtr& provider) {
    auto& providers = _providers[type];
    // Registering a provider again for the same type has no effect, so it isn't asked twice. One
    // provider may serve several types.
    if (std::ranges::find(providers, provider) == providers.end()) providers.push_back(provider);
}

void BrokerageCardDataManager::UnregisterBrokerageTemplateProvider(const ProviderPtr& provider) {
    // Removes the provider from every type it was registered for. A type may be left with an empty
    // list, which AskProviders treats like an unknown type.
    for (auto& [type, providers] : _providers) std::erase(providers, provider);
}

base::Task<BrokerageItemCards> BrokerageCardDataManager::ConvertToBrokerageItemCardDataAsync(
    economy::BrokerageListPtr list, std::optional<economy::BrokerageContext> context,
    bool isRequirement) {
    if (!list) co_return {};
    PresentationEntries entries;
    if (auto* const manager =
            GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>()) {
        // Without a result from the manager, the list is treated as empty and gives no cards.
        entries = (co_await manager->ConvertToPresentation(list, std::move(context)))
                      .value_or(PresentationEntries());
    } else {
        for (const auto& entry : list->BrokerageEntries()) {
            entries.push_back(Plain(entry));
            // The entry has already been added, so its index is the new size minus 1: the first
            // entry gets 0.
            entries.back()->IndexInBrokerageList = static_cast<int>(entries.size()) - 1;
        }
    }
    BrokerageItemCards cards = co_await ConvertToPresentationAsync(std::move(entries));
    // Has to follow the conversion, which is what puts the balances on the cards.
    if (isRequirement) {
        for (const auto& card : cards) MakeRequirement(*card);
    }
    co_return cards;
}

void BrokerageCardDataManager::ConvertToBrokerageItemCardData(
    economy::BrokerageListPtr list, Converted callback, BrokerageCardOrigin origin,
    std::optional<economy::BrokerageContext> context, bool isRequirement) {
    base::FireAndForget<BrokerageItemCards>(
        ConvertToBrokerageItemCardDataAsync(std::move(list), std::move(context), isRequirement),
        [](const std::exception_ptr& error) { engine::Log::Exception(error, "Making item cards"); },
        [callback = std::move(callback), origin](const BrokerageItemCards& cards) {
            // The origin is set before the callback, so the receiver can already rely on it.
            for (const auto& card : cards) card->CardOrigin = origin;
            callback(cards);
        });
}

base::Task<BrokerageItemCards> BrokerageCardDataManager::ConvertToPresentationAsync(
    PresentationEntries entries) {
    BrokerageItemCards cards;
    cards.reserve(entries.size());
    // Entries are awaited one after the other, so the cards keep the order of the entries even if
    // a provider takes long.
    for (const PresentationEntryPtr& entry : entries) {
        // The check for a source has to precede AskProviders, which reads the type from it.
        if (!entry->Source || entry->Source->Type() == ObjectiveBrokerType) continue;
        BrokerageItemCardDataPtr card = co_await AskProviders(entry);
        if (!card) card = StandardCard(entry, "StandardBrokeragePresentation");
        // From here on, cards from providers are treated like standard ones. Their quantity is not
        // set here, though, so a provider has to set it itself if the card should show one.
        if (entry->TryGetPresentable<BrokerageClaimedPresentable>()) card->SetIsItemSelected(true);
        if (const auto balance = entry->TryGetPresentable<BrokerageBalancePresentable>()) {
            card->SetHasBalance(true);
            card->SetBalance(economy::WholeQuantity(balance->balance()));
        }
        cards.push_back(std::move(card));
    }
    co_return cards;
}

base::Task<BrokerageItemCardDataPtr> BrokerageCardDataManager::TryGetProviderCardAsync(
    economy::BrokerageEntryPtr entry) {
    // Uses a plain entry, so providers see only the type, ID and quantity, without any
    // presentables.
    return AskProviders(Plain(entry));
}

base::Task<BrokerageItemCardDataPtr> BrokerageCardDataManager::AskProviders(
    PresentationEntryPtr entry) {
    const auto known = _providers.find(entry->Source->Type());
    if (known == _providers.end()) co_return nullptr;
    // Iterates over a copy, because providers may be registered or removed while this coroutine is
    // suspended, which would invalidate the iterators of the original list.
    for (const ProviderPtr& provider : std::vector(known->second)) {
        // The try block is inside the loop, so that after a failure the next provider is still
        // asked.
        try {
            if (const auto card = co_await provider->TryGetBrokerageCardData(entry)) {
                // Set here so that providers needn't do it. MergeEquivalentCards compares cards by
                // their Presentation.
                card->Source = entry->Source;
                card->Presentation = entry;
                co_return card;
            }
        } catch (const std::exception&) {
            engine::Log::Exception(
                std::current_exception(),
                "Making the card of " + entry->Source->Type() + ":" + entry->Source->ID());
        }
    }
    co_return nullptr;
}

// Keeps the order in which looks first appear: a with 2, b with 1 and a with 3 become a with 5 and
// b with 1. The result shares its cards with the input, so the first card of a group carries the
// total there too. Cards without a presentation are not merged.
BrokerageItemCards BrokerageCardDataManager::MergeEquivalentCards(const BrokerageItemCards& cards) {
    BrokerageItemCards merged;
    for (const auto& card : cards) {
        const auto same = std::ranges::find_if(merged, [&](const auto& other) {
            return card->Presentation && other->Presentation &&
                   other->Presentation->Look() == card->Presentation->Look();
        });
        if (same == merged.end()) {
            merged.push_back(card);
        } else {
            (*same)->SetQuantity(economy::WholeQuantity(static_cast<double>((*same)->Quantity()) +
                                                        card->Quantity()));
        }
    }
    return merged;
}

BrokerageItemCardDataPtr ToCardData(const economy::InventoryItemState& item,
                                    int32_t requiredQuantity, int32_t quantityOverride) {
    // Only negative values select the item's own quantity. An override of 0 is shown as 0.
    const int32_t quantity = quantityOverride < 0
                                 ? economy::WholeQuantity(static_cast<double>(item.Quantity()))
                                 : quantityOverride;
    const auto card = std::make_shared<BrokerageItemCardData>();
    card->Source = std::make_shared<economy::SimpleBrokerageEntry>("itm", item.ID(), quantity);
    card->Presentation = std::make_shared<StandardPresentationEntry>(card->Source, item, quantity);
    card->Presentation->AddPresentables(item);
    card->SetQuantity(quantity);
    card->SetRequiredQuantity(requiredQuantity);
    return card;
}

BrokerageItemCardDataPtr CreateRichBrokerageCard(const PresentationEntryPtr& entry) {
    return StandardCard(entry, "RichBrokeragePresentation");
}

BrokerageItemCards CreateRichBrokerageCards(const PresentationEntries& entries) {
    BrokerageItemCards cards;
    for (const auto& entry : entries) cards.push_back(CreateRichBrokerageCard(entry));
    return cards;
}

BrokerageCostData::BrokerageCostData(const BrokerageItemCards& cards) {
    BrokerageItemCards asked;
    // Looks at both numbers, because a player who owns nothing has a quantity of 0 but still has
    // to see the price. A card with 0 of 100 stays, one with 0 and no requirement is dropped.
    std::ranges::copy_if(cards, std::back_inserter(asked), [](const auto& card) {
        return card->Quantity() > 0 || card->RequiredQuantity() > 0;
    });
    SetBrokerageCostItems(std::move(asked));
}

void BrokerageCostData::SetBrokerageCostItems(BrokerageItemCards cards) {
    // Only the first resource is shown separately. Further ones remain among the items.
    const auto resource =
        std::ranges::find_if(cards, [](const auto& card) { return card->EntryType() == "rss"; });
    // The pointer is copied before the erasure, which invalidates the iterator.
    _resource = resource == cards.end() ? nullptr : *resource;
    if (_resource) cards.erase(resource);
    _items = std::move(cards);
    // Comes last, so that listeners see the new resource together with the new items.
    NotifyAndPublish("BrokerageCostItems");
}

}  // namespace ui
