/*
 * Turns a store offer into the content of a purchase modal and shows it. MakeBundleOfferData
 * gathers texts, rewards, hero, timer and buttons from the offer, and the caller adds the callback
 * for purchases. OnInit then writes the data into the layout, mostly through setters that
 * DeclareAttributes also offers as attributes. Many parts of the layout are optional and are
 * skipped if they are absent. A click on a pricing button runs a callback and closes the modal.
 */
#include "screens/store/BundleOfferModal.h"

#include "heroes/roster/CharactersManager.h"
#include "screens/store/StoreListItem.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/ModalAnimation.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/RarityTag.h"
#include "ui/widgets/texts/TimerLabel.h"

namespace ui {

using trov::assets::trovpresentables::client::ASSET_OVERRIDE_TYPE_MODAL_BACKGROUND;

namespace {

constexpr const char* DefaultBackground = "screen_bg_gacha_regular";

// Leaves the picture as it is if the part is absent or the key is empty, so an empty key doesn't
// clear an earlier picture.
void ShowPicture(toolkit::Element& modal, const char* part, const std::string& key) {
    auto* const image = modal.Q<TrovImage>(part);
    if (image && !key.empty()) image->SetImage(key);
}

}  // namespace

// Walks through the pricings backwards: [A, B] gives the buttons [B, A], so the offer's first
// pricing ends up last in the row. A free pricing is labelled as a claim and not as a purchase.
PricingButtons PricingButtonsOf(const economy::OfferInstance& offer) {
    PricingButtons buttons;
    for (auto pricing = offer.Pricings.rbegin(); pricing != offer.Pricings.rend(); ++pricing) {
        PricingButtonData& button = buttons.emplace_back();
        button.Label = (*pricing)->IsFree() ? CommonStrings::ClaimText : StoreStrings::Buy;
        button.OfferPricing = *pricing;
        // The cost is for an amount of 1, the same amount that AddButtons passes on when the
        // button is clicked. If there is no cost data, the button keeps its default.
        if (const auto cost = StoreListItemFactory::CreateCostData(**pricing, 1)) {
            button.CostData = cost->Cost;
        }
    }
    return buttons;
}

// Expects an offer that isn't null. Most texts come from the store's list item and its card, so
// the modal agrees with what the store shows for the same offer.
std::shared_ptr<BundleOfferModalScreenData> MakeBundleOfferData(
    const economy::OfferInstancePtr& offer) {
    const StoreListItemData item = StoreListItemFactory::ConvertFromOffer(offer);
    const OfferCardData& card = item.OfferCardData;
    const auto data = std::make_shared<BundleOfferModalScreenData>();
    data->Title = card.Title;
    data->Subtitle = card.Subtitle;
    data->SubtitleType = card.SubtitleType;
    data->Rarity = card.Rarity;
    data->Description = item.Description;
    data->AvailableCount = offer->Asset().num_available();
    // An available count of 0 stands for no limit: 3 marks the offer as limited and shows "3",
    // while 0 leaves the mark off.
    data->HasPurchaseLimit = offer->Asset().num_available() > 0;
    data->IconAddress = item.Icon;
    data->OfferRewards = card.OfferRewards;
    data->IsPinnable = card.Pinnable;
    data->IsSaved = card.Saved;
    // Only an empty card title leads here. Title and description then both come from the first
    // item, even if the list item had a description, so that the two belong together.
    if (const auto& items = offer->ItemsPresentationEntryList;
        data->Title.empty() && items && !items->empty()) {  // for heroes the card has a logo
        data->Title = items->front()->Title;
        data->Description = items->front()->Description;
    }
    // Without a hero the template ID stays empty, which later makes ShowHero use the icon.
    if (const auto& hero = item.OfferCharacterData) {
        data->CharacterTemplateId = hero->CharacterTemplateID();
        data->CosmeticPresentable = hero->CosmeticPresentable;
        data->ShowRole = hero->ShowRole();
    }
    data->ButtonData = PricingButtonsOf(*offer);
    // Stays empty if the offer has no background of its own; OnInit then falls back to the default
    // one.
    data->BackgroundAddress =
        StoreUtils::GetAssetOverride(*offer, ASSET_OVERRIDE_TYPE_MODAL_BACKGROUND);
    data->TimerData = item.ExpiryData;
    return data;
}

void BundleOfferModal::OnInit() {
    _buttonClose = &MustQ<ModalCloseButton>(*this);
    _buttonClose->ButtonCallback = [this] { Close(); };
    // Hidden from the start, as ShowSequence hands the button to the animation that brings the
    // modal in.
    _buttonClose->Hide(true);
    // A click beside the modal doesn't dismiss it, so the player leaves through one of its
    // buttons.
    CloseOnBlockingScrimClick = false;
    WriteText(*this, "bundle-modal__available-label", StoreStrings::Limit);
    WriteText(*this, "bundle-modal__list-title", StoreStrings::WhatsIncluded);

    const BundleOfferModalScreenData& data = *Data();
    SetTitle(data.Title);
    SetDescription(data.Description);
    SetHasPurchaseLimit(data.HasPurchaseLimit);
    SetAvailableCount(data.AvailableCount);
    SetIsSaved(data.IsSaved);
    SetRarity(data.Rarity);
    SetBackgroundAddress(data.BackgroundAddress.empty() ? DefaultBackground
                                                        : data.BackgroundAddress);
    // The class depends on the data alone, whether or not the layout has a timer label to fill.
    SetHasTimer(data.TimerData.has_value());
    auto* const timer = Q<TimerLabel>();
    if (timer && data.TimerData) timer->SetTimerData(*data.TimerData);
    ShowSubtitle();
    ShowHero();
    ShowRewards();
    AddButtons();
}

// Hides the label's parent and not just the label when there is no subtitle, so that whatever
// surrounds the text goes with it. The line height tag is added only to a text that isn't empty.
void BundleOfferModal::ShowSubtitle() {
    auto* const label = TryQFromInstance<OfferSubtitleLabel>(*this, "bundle-modal__subtitle");
    if (!label) return;
    const std::string& text = Data()->Subtitle;
    label->SetType(Data()->SubtitleType);
    label->SetLabel(text.empty() ? "" : "<line-height=14>" + text);
    SetVisible(label->Parent(), !text.empty());
}

// Shows either the hero with logo and pose or the offer's icon. The icon is used if the offer
// names no hero, if there is no characters manager or if no character could be created.
void BundleOfferModal::ShowHero() {
    EnableClass("bundle-modal--show-details", Data()->ShowRole);
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const std::string& id = Data()->CharacterTemplateId;
    const heroes::ICharacterPtr hero =
        heroes && !id.empty() ? heroes->CreateCharacterProxy(id, "", {1, 0, 0}) : nullptr;
    // Also set when there is no hero, so the class is removed if it was there before.
    EnableClass("bundle-modal--has-hero", hero != nullptr);
    if (!hero) return ShowPicture(*this, "bundle-modal__icon", Data()->IconAddress);
    const auto config = hero->Template();
    const auto own = hero->Cosmetic();
    SetHeroLogoAddress(config->presentable().logo());
    // The costume from the offer takes precedence. Without one the hero appears in the cosmetic
    // that the created character has.
    SetHeroPoseAddress((Data()->CosmeticPresentable ? Data()->CosmeticPresentable : own)->pose());
    // The role is filled in even if ShowRole is false. Only the class set at the top of this
    // method depends on that flag.
    if (auto* const role = TryQFromInstance<HeroClassElement>(*this, "bundle-modal__role-label")) {
        role->SetHeroClass(config->class_());
    }
}

// A missing list of rewards and an empty one are treated alike: the whole element is hidden and
// gets no data.
void BundleOfferModal::ShowRewards() {
    auto* const list =
        TryQFromInstance<BrokerageList>(*this, "bundle-modal__rewards-brokerage-list");
    if (!list) return;
    const economy::BrokerageListPtr& rewards = Data()->OfferRewards;
    const bool hasAny = rewards && !rewards->BrokerageEntries().empty();
    SetVisible(list, hasAny);
    if (!hasAny) return;
    const auto cards = std::make_shared<BrokerageListData>();
    cards->SetBrokerageList(rewards);
    list->SetDataSource(cards);
}

void BundleOfferModal::AddButtons() {
    auto& row = MustQ<StandardButtonRow>(*this);
    // Removes whatever buttons the row already holds, so it ends up with exactly those from the
    // data, in their order.
    row.ClearButtons();
    for (const PricingButtonData& button : Data()->ButtonData) {
        // The button is captured by value, so each click has its own pricing and callback,
        // independent of the loop.
        AddPricingButton(row, button, [this, button] {
            // The button's own callback comes first, and the general one is used only if there is
            // none and a pricing is known. It is read from the data at the time of the click, so
            // the caller may still set it after the buttons were made.
            if (button.Callback) {
                button.Callback();
            } else if (button.OfferPricing && Data()->StorePurchaseCallback) {
                Data()->StorePurchaseCallback(1, button.OfferPricing);
            }
            // Closes after either callback and also if neither was there. The callbacks return
            // nothing, so the modal doesn't learn how the purchase went.
            Close();
        });
    }
}

// Showing and hiding share one animation object, and the direction is ignored, so the modal moves
// the same way whichever screen it comes from.
std::shared_ptr<engine::Sequence> BundleOfferModal::ShowSequence(Callback done, Direction) {
    return ModalAnimation::Show(_animShowHide, *this, _buttonClose, std::move(done));
}

std::shared_ptr<engine::Sequence> BundleOfferModal::HideSequence(Callback done, Direction) {
    return ModalAnimation::Hide(_animShowHide, *this, std::move(done));
}

// The line height tag precedes every title, so callers pass the plain text.
void BundleOfferModal::SetTitle(const std::string& title) {
    WriteText(*this, "bundle-modal__title", "<line-height=26>" + title);
}

void BundleOfferModal::SetDescription(const std::string& description) {
    WriteText(*this, "bundle-modal__description", description);
}

void BundleOfferModal::SetAvailableCount(int count) {
    WriteText(*this, "bundle-modal__available-count", std::to_string(count));
}

// The class goes on the container of the subtitle and not on the modal itself, unlike the classes
// for timer and hero.
void BundleOfferModal::SetHasPurchaseLimit(bool has) {
    if (Element* const line = Q("bundle-modal__subtitle-container")) {
        line->EnableClass("bundle-modal--has-limit", has);
    }
}

void BundleOfferModal::SetHeroLogoAddress(const std::string& key) {
    ShowPicture(*this, "bundle-modal__hero-logo", key);
}

void BundleOfferModal::SetHeroPoseAddress(const std::string& key) {
    ShowPicture(*this, "bundle-modal__hero-pose", key);
}

void BundleOfferModal::SetBackgroundAddress(const std::string& key) {
    ShowPicture(*this, "bundle-modal__background", key);
}

void BundleOfferModal::SetIsSaved(bool saved) {
    SetVisible(Q("bundle-modal__saved-container"), saved);
}

void BundleOfferModal::SetRarity(Rarity rarity) {
    if (auto* const tag = Q<RarityTag>()) tag->SetRarity(rarity);
}

// Adds to the attributes of the base class. Subtitle, timer data, rewards and buttons have no
// attribute here and come from the screen data alone. A new attribute needs a setter that works
// without that data.
void BundleOfferModal::DeclareAttributes(toolkit::Attributes& attributes) const {
    Screen::DeclareAttributes(attributes);
    attributes.Add("title", &BundleOfferModal::SetTitle);
    attributes.Add("description", &BundleOfferModal::SetDescription);
    attributes.Add("has-timer", &BundleOfferModal::SetHasTimer);
    attributes.Add("available-count", &BundleOfferModal::SetAvailableCount);
    attributes.Add("has-purchase-limit", &BundleOfferModal::SetHasPurchaseLimit);
    attributes.Add("hero-logo-address", &BundleOfferModal::SetHeroLogoAddress);
    attributes.Add("hero-pose-address", &BundleOfferModal::SetHeroPoseAddress);
    attributes.Add("is-saved", &BundleOfferModal::SetIsSaved);
    attributes.Add("rarity", &BundleOfferModal::SetRarity);
    attributes.Add("background-address", &BundleOfferModal::SetBackgroundAddress);
}

}  // namespace ui
