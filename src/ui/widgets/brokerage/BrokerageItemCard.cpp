/*
 * Fills an item card from its data and handles clicks on it. Property callbacks registered in Bind
 * turn numbers, flags and the template key into style classes, label texts and an instantiated
 * layout, while the rarity is left to a nested frame that gets the same data object. A click goes
 * first to the data's own handler, and otherwise may open a details overlay whose texts come from
 * the presentation resolvers.
 */
#include "ui/widgets/brokerage/BrokerageItemCard.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/brokerage/BrokeragePresentations.h"

namespace ui {

void BrokerageItemCardFrame::Bind() {
    RegisterPropertyChangeCallback("Rarity", [this](const BrokerageItemCardFrameData& data) {
        using enum BrokerageItemCardRarity;
        // Cards know three levels, so the frame picks one representative tier for each: Legendary
        // gives T5, Rare gives T3, and Common as well as Unknown give T1.
        const Rarity rarity = data.Rarity() == Legendary ? Rarity::T5
                              : data.Rarity() == Rare    ? Rarity::T3
                                                         : Rarity::T1;
        SetRarityClass(*this, "card--", rarity, &RarityLook::KeyEnding);
    });
}

void BrokerageItemCard::Bind() {
    // The three numbers share one handler because the requirement class compares two of them, so a
    // change of either must evaluate it again.
    for (const char* const number : {"Quantity", "RequiredQuantity", "Balance"}) {
        RegisterPropertyChangeCallback(
            number, [this](const BrokerageItemCardData& data) { ShowNumbers(data); });
    }
    RegisterPropertyChangeCallback(
        "TemplateKey", [this](const BrokerageItemCardData& data) { ShowTemplate(&data); });
    RegisterPropertyChangeCallback("Overflow", [this](const BrokerageItemCardData& data) {
        EnableClass("brokerage-item-card--overflow", data.Overflow());
    });
    RegisterPropertyChangeCallback("Highlight", [this](const BrokerageItemCardData& data) {
        EnableClass("brokerage-item-card--highlight", data.Highlight());
    });
    AddSubscription(On<toolkit::ClickEvent>([this](toolkit::ClickEvent& e) { Clicked(e); }));
}

bool BrokerageItemCard::OnDataSourceChanged(BrokerageItemCardData* data) {
    // The frame can use the card's data as it is, since BrokerageItemCardData derives from
    // BrokerageItemCardFrameData.
    if (auto* const frame = Q<BrokerageItemCardFrame>()) frame->SetDataSource(OwnDataSource());
    // The property callbacks take the data by reference and so can't handle its absence. The old
    // template is removed here instead.
    if (!data) ShowTemplate(nullptr);
    return data != nullptr;
}

void BrokerageItemCard::ShowNumbers(const BrokerageItemCardData& data) {
    // With Quantity 3 and RequiredQuantity 5 neither class is set. With 0 and 0 both are, since a
    // requirement of nothing counts as met.
    EnableClass("brokerage-item-card--no-quantity", data.Quantity() < 1);
    EnableClass("brokerage-item-card--requirement-met", data.RequirementMet());
    WriteText(*this, "brokerage-item-card__quantity", data.QuantityLabel());
    WriteText(*this, "brokerage-item-card__balance", data.BalanceLabel());
}

void BrokerageItemCard::ShowTemplate(const BrokerageItemCardData* data) {
    auto& content = MustQ(*this, "brokerage-item-card__content-overlay");
    // Clearing comes before the checks, so a null data source or an empty key leaves the overlay
    // empty instead of showing the previous template.
    content.Clear();
    const toolkit::ElementPtr shown =
        data && !data->TemplateKey().empty()
            ? UserInterface::Current().Documents().Instantiate(data->TemplateKey())
            : nullptr;
    if (!shown) return;
    shown->AddClass("layer");
    // TemplateData is a plain field without a change callback. It must be set before TemplateKey,
    // because it is read when the key's callback runs.
    VisualElementFromTemplate(shown.get())->SetDataSource(data->TemplateData);
    content.Add(shown);
}

void BrokerageItemCard::Clicked(toolkit::ClickEvent& click) {
    const auto data = std::dynamic_pointer_cast<BrokerageItemCardData>(OwnDataSource());
    if (!data) return;
    // A handler replaces the modal even if it returns false. Its result decides just whether
    // parent elements still get the click.
    if (data->OnBrokerageItemCardClicked) {
        if (data->OnBrokerageItemCardClicked(*this)) click.StopPropagation();
        return;
    }
    auto* const screens = ScreenManager::Instance();
    // When no modal opens, the click goes on to the parents and no sound is played.
    if (data->SuppressDetailsModal || !screens) return;
    PlayAudioEvent(AudioEvents::Click);
    screens->ShowOverlay("BrokerageItemDetailsModal",
                         std::make_shared<BrokerageItemDetailsModalData>(data));
    click.StopPropagation();
}

// Members are initialized in the order of their declaration, so both texts are resolved before
// `card` is moved into CardData. A null card, or one without a presentation, gives empty texts.
BrokerageItemDetailsModalData::BrokerageItemDetailsModalData(BrokerageItemCardDataPtr card)
    : Name(BrokeragePresentationResolvers::ResolveTitle(card ? card->Presentation.get() : nullptr)),
      Description(BrokeragePresentationResolvers::ResolveDescription(card ? card->Presentation.get()
                                                                          : nullptr)),
      CardData(std::move(card)) {}

}  // namespace ui
