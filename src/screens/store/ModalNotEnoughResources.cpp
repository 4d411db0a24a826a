/*
 * Fills the modal that tells the player which resource is missing and offers a way to get it.
 * `OnInit` writes what is known at once: the owned amount and the list of sources. `OnInitAsync`
 * then resolves the missing resource and its price to presentable entries, and from these picks
 * the title, the message and a single button. Both read the same screen data, whose `HideCallback`
 * makes closing count as canceling unless `BuyMore` clears it first.
 */
#include "screens/store/ModalNotEnoughResources.h"

#include <cmath>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engagement/links/LinkRoutingManager.h"
#include "screens/store/StoreItem.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/LabelFormat.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

using economy::StandardPresentationEntry;

namespace {

constexpr const char *PremiumCurrency = "currency/hc", *CurrenciesTab = "currencies";

// Resolves to the first presentation of the entry, or to null if there is no manager, no entry or
// no result. Callers may therefore pass a null `ConfirmCosts`.
base::Task<economy::PresentationEntryPtr> Present(economy::BrokerageEntryPtr entry) {
    auto* const manager = GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!manager || !entry) co_return nullptr;
    const auto shown = co_await manager->ConvertToPresentation(entry);
    co_return shown && !shown->empty() ? shown->front() : nullptr;
}

std::string TitleOf(const StandardPresentationEntry* shown) {
    return shown ? shown->Title : std::string(StoreStrings::NsfResources);
}

}  // namespace

void ModalNotEnoughResources::OnInit() {
    ModalBase::OnInit();
    // The label is formatted with an empty value, so a space left at its end is trimmed; the count
    // has a label of its own.
    const std::string owned = Labeled(InventoryStrings::Owned, "");
    WriteText(*this, "nsf__owned-label", std::string(StringUtils::TrimSuffix(owned, " ")));
    WriteText(*this, "nsf__where-to-acquire-header", StoreStrings::WhereToAcquire);
    SetWarningText("");
    const auto data = Shortage();
    if (!data) return;
    // Set before any button exists, so that each way of closing reports a cancellation by default.
    data->HideCallback = data->OnCancel;
    WriteText(*this, "nsf__owned-count-label", StringUtils::FormatNumber(data->OwnedAmount));
    ShowSources(*data);
}

base::Task<> ModalNotEnoughResources::OnInitAsync() {
    // Keeps the modal alive while the coroutine is suspended.
    const auto self = shared_from_this();
    const auto data = Shortage();
    if (!data || !data->CostBrokerageEntry) co_return;
    const auto missing = co_await Present(data->CostBrokerageEntry);
    const auto price = co_await Present(data->ConfirmCosts);
    // The modal may have been given other data during the waits; results for the old data must not
    // be shown.
    if (Data() != data) co_return;
    ShowCost(*data, missing.get(), price.get());
    AddButton(*data, price.get());
}

void ModalNotEnoughResources::ShowCost(const NsfData& data,
                                       const StandardPresentationEntry* missing,
                                       const StandardPresentationEntry* price) {
    // The data holds the missing amount, not the full one, so the two parts are added: 30 missing
    // and 20 owned give 50 required. The sum is made in 64 bits so that it can't overflow.
    WriteText(
        *this, "nsf__required-label",
        missing ? StringUtils::FormatNumber(int64_t{missing->Quantity} + data.OwnedAmount) : "");
    if (auto* const item = TryQFromInstance<StoreItem>(*this, "nsf__store-item"); item && missing) {
        item->SetData(missing->Icon, missing->Quantity);
    }
    SetTitle(StringUtils::Format(StoreStrings::NsfTitle, TitleOf(missing)));
    // Three cases: the resource isn't for sale, the player can't pay its price, or the purchase
    // only needs confirmation. Only the last one uses the description instead of the warning,
    // which `OnInit` has emptied.
    if (!data.ConfirmCosts || !data.ConfirmBalance) {
        SetWarningText(
            StringUtils::Format(StoreStrings::NsfTopUpInsufficientWarning, TitleOf(missing)));
    } else if (data.ConfirmBalance->NSF()) {
        // `Remaining()` is negative here. Rounding up keeps the message from naming too little:
        // -12.3 becomes 13.
        const double more = std::ceil(-data.ConfirmBalance->Remaining());
        SetWarningText(StringUtils::Format(StoreStrings::NsfTopUpPurchaseRequiredWarning,
                                           TitleOf(price), economy::WholeQuantity(more)));
    } else {
        SetDescription(StringUtils::Format(StoreStrings::NsfTopUpConfirmation,
                                           missing ? missing->Quantity : 0));
    }
}

// Adds one button, for the first case that applies: buy the missing amount, get premium currency,
// return to the store or open it. `CostBrokerageEntry` must be set, which `OnInitAsync` checks.
void ModalNotEnoughResources::AddButton(const NsfData& data,
                                        const StandardPresentationEntry* price) {
    if (!Buttons) return;
    constexpr auto style = StandardButtonStyle::Primary;
    if (price && data.ConfirmBalance && !data.ConfirmBalance->NSF()) {
        Buttons->AddCostButton(
            style, StoreStrings::Buy, [this] { BuyMore(); },
            CostData::FromBrokeragePresentation(*price));
    } else if (data.ConfirmCosts || data.CostBrokerageEntry->ID() == PremiumCurrency) {
        Buttons->AddButton(style, StoreStrings::ViewGemPacks, [this] { GoToStore(CurrenciesTab); });
    } else if (ScreenManager::Instance()->ActiveScreen() == "StoreScreen") {
        // The store is already below the modal, so closing is enough.
        Buttons->AddButton(style, StoreStrings::ReturnToStore, [this] { OnClose(); });
    } else {
        Buttons->AddButton(style, StoreStrings::GoToStore, [this] { GoToStore(""); });
    }
}

void ModalNotEnoughResources::ShowSources(const NsfData& data) {
    Element* const list = Q("nsf__where-to-acquire-list");
    if (!list) return;
    list->Clear();
    for (const auto& source : data.WhereToAcquire) {
        const std::string& text = source.where_to_acquire_localized().translated();
        // A source without text gets no row, even if it has a link. If no row remains, the whole
        // section is hidden below.
        if (text.empty()) continue;
        const auto row = std::make_shared<Element>();
        row->AddClass("nsf__acquire-row");
        const auto label = std::make_shared<toolkit::Label>();
        label->SetText(text);
        label->AddClass("nsf__acquire-source");
        label->AddClass("trov-paragraph-sm-strong");
        row->Add(label);
        if (!source.link().empty()) {
            Element& instance = AddInstance(*row, "StandardButton");
            instance.AddClass("nsf__acquire-go");
            // The link is copied into the callback, which therefore doesn't depend on the screen
            // data.
            MustQ<StandardButton>(instance).SetUp(StandardButtonStyle::Secondary,
                                                  StoreStrings::WhereToAcquireGo,
                                                  [this, link = source.link()] { Follow(link); });
        }
        list->Add(row);
    }
    SetVisible(Q("nsf__where-to-acquire"), list->ChildCount() > 0);
}

void ModalNotEnoughResources::BuyMore() {
    // This pointer keeps the data alive past `OnClose`, so that `OnBuyMore` can still be called.
    const auto data = Shortage();
    data->HideCallback = {};  // buying doesn't count as canceling
    OnClose();
    if (data->OnBuyMore) data->OnBuyMore();
}

void ModalNotEnoughResources::GoToStore(const std::string& tabId) {
    ScreenManager::Instance()->CloseOverlay("ChangeNameModal");
    Follow("store?storeTabId=" + tabId);
}

// Closes the modal before routing. A link with a scheme is processed as a URL; one without, such
// as "store?storeTabId=currencies", goes to `ProcessForBundle`.
void ModalNotEnoughResources::Follow(const std::string& link) {
    OnClose();
    auto& links = engagement::LinkRoutingManager::Instance();
    link.find("://") == std::string::npos ? links.ProcessForBundle(link) : links.ProcessURL(link);
}

void ModalNotEnoughResources::SetWarningText(const std::string& text) {
    ShowText(*this, "nsf__warning-label", text);
}

void ModalNotEnoughResources::DeclareAttributes(toolkit::Attributes& attributes) const {
    ModalBase::DeclareAttributes(attributes);
    attributes.Add("warning-text", &ModalNotEnoughResources::SetWarningText);
}

}  // namespace ui
