#pragma once

#include "heroes/roster/ICharacter.h"
#include "screens/store/OfferLabels.h"
#include "screens/store/PricingButtonData.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

class ModalCloseButton;

struct BundleOfferModalScreenData : ScreenData {
    std::string Title, Subtitle, Description;
    OfferSubtitleType SubtitleType = OfferSubtitleType::Featured;
    int32_t AvailableCount = 0;
    bool HasPurchaseLimit = false;
    ui::Rarity Rarity = Rarity::Unspecified;
    economy::BrokerageListPtr OfferRewards;
    bool IsPinnable = false, IsSaved = false;
    /// The hero shown beside the offer; empty for none.
    std::string CharacterTemplateId;
    /// The hero's costume; null for the default look.
    heroes::CharacterTypes::CosmeticPtr CosmeticPresentable;
    bool ShowRole = true;
    std::string IconAddress;  ///< the offer's picture if there is no hero
    PricingButtons ButtonData;
    /// Called by the buttons that have no callback of their own.
    std::function<void(int32_t amount, const economy::PricingPtr& pricing)> StorePurchaseCallback;
    std::string BackgroundAddress;  ///< empty for the default background
    std::optional<TimerLabelData> TimerData;
};

/// Returns a button for each way to pay for the offer. The preferred one is the last.
PricingButtons PricingButtonsOf(const economy::OfferInstance& offer);
/// Describes an offer for the modal. The caller sets the callback for purchases.
std::shared_ptr<BundleOfferModalScreenData> MakeBundleOfferData(
    const economy::OfferInstancePtr& offer);

/// Shows everything that an offer contains, with its hero, before the player buys it. The names of
/// all parts begin with "bundle-modal__". Only the `StandardButtonRow` and the `ModalCloseButton`
/// are required.
class BundleOfferModal : public Screen<BundleOfferModalScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

    void SetTitle(const std::string& title);
    void SetDescription(const std::string& description);
    void SetHasTimer(bool has) { EnableClass("bundle-modal--has-timer", has); }
    void SetAvailableCount(int count);
    void SetHasPurchaseLimit(bool has);
    void SetHeroLogoAddress(const std::string& key);
    void SetHeroPoseAddress(const std::string& key);
    void SetIsSaved(bool saved);
    void SetRarity(Rarity rarity);
    void SetBackgroundAddress(const std::string& key);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnInit() override;

private:
    void ShowSubtitle();
    void ShowHero();
    void ShowRewards();
    void AddButtons();

    ModalCloseButton* _buttonClose = nullptr;
    Animation _animShowHide{*this};
};

}  // namespace ui
