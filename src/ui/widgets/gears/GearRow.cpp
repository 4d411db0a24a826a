/*
 * Shows a gear as a pressable row and as the header of its details. Both `SetData` overloads of
 * the row store their data and end in `UpdateElement`, which writes it into the parts, while the
 * setters store a flag and refresh what depends on it. Pictures, pips, the badge and the animated
 * parts are looked up at each use and skipped if the document lacks them. Highlight and tooltip
 * are applied again whenever the row is attached. The header remembers the last gear and level, so
 * that it can tell a level-up from a change of gear.
 */
#include "ui/widgets/gears/GearRow.h"

#include "heroes/gears/GearWithState.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/items/GearElement.h"

namespace ui {

using engine::Ease;

namespace {

void ShowPicture(toolkit::Element& element, const char* image, const std::string& key) {
    if (auto* const found = element.Q<TrovImage>(image)) found->SetImageOrNone(key);
}

std::string LevelText(const heroes::GearWithState::Values& gear) {
    return StringUtils::Format(SpecialMovesStrings::LevelWithValue, gear.LevelXP.Level);
}

/// Returns an empty key if the player has no hero with that id.
std::string PictureOfHero(const std::string& id) {
    if (id.empty()) return {};
    // Reads the store once, so a badge shows a later change of the hero only after the next
    // `UpdateEquipBadge`.
    const auto hero = RootSelectors::CharactersConnector.SelectCharacter.Apply(
        *GameUIManager::Instance().Store.State(), id);
    return hero ? hero->Template()->presentable().icon() : "";
}

}  // namespace

void GearRow::SetData(const heroes::GearWithState& gear, PressHandler::Callback selected,
                      bool isSelectedByAnotherHero, bool isSelected, bool isChecked) {
    const auto now = gear.Now();
    // Both flags must be set before the inner `SetData`, which updates the badge from them.
    _isSelectedByAnotherHero = isSelectedByAnotherHero;
    _isChecked = isChecked;
    SetData({.IconAddress = now->Presentable.Icon,
             .Title = StringUtils::ToUpper(now->Presentable.Name),
             .Subtitle = LevelText(*now),
             .GearRarity = RarityOf(now->Template->presentables()),
             .EquipId = now->Equip.EquipId},
            std::move(selected));
    // Must follow the inner `SetData`, which clears the ID.
    GearID = gear.ID();
    SetSelected(isSelected);
}

void GearRow::SetData(GearRowData data, PressHandler::Callback selected) {
    GearID.clear();
    _data = std::move(data);
    ButtonCallback = std::move(selected);
    UpdateElement();
}

void GearRow::OnAttach() {
    AnimatedButtonBase::OnAttach();
    // The row may have been selected before it had a panel, so the highlight starts again here.
    if (_isSelected) Highlight();
    AttachTooltip();
}

void GearRow::UpdateElement() {
    // Both conditions count, so filling a disabled row again with a callback doesn't make it
    // pressable.
    SetIsEnabled(ButtonCallback && !_isDisabled);
    ShowPicture(*this, "gear-row__icon", _data.IconAddress);
    if (auto* const pips = Q<GearRarityElement>()) {
        // Gears without a rarity also write to the pips, or a reused row would keep those of the
        // previous gear.
        pips->SetGearRarity(_data.GearRarity.value_or(Rarity::Unspecified));
    }
    WriteText(*this, "title", _data.Title);
    WriteText(*this, "subtitle", _data.Subtitle);
    UpdateEquipBadge();
}

void GearRow::UpdateEquipBadge() {
    auto* const badge = Q<EquipBadge>();
    if (!badge) return;
    badge->SetHeroIcon(PictureOfHero(_data.EquipId));
    if (_isChecked || _isSelectedByAnotherHero) {
        // Being checked wins: a row that is checked and also selected by another hero gets the
        // `Selected` style.
        badge->SetType(_isChecked ? EquipBadgeStyle::Selected : EquipBadgeStyle::Equipped);
        badge->Show();
    } else {
        badge->Hide(true);
    }
}

void GearRow::SetChecked(bool checked) {
    _isChecked = checked;
    UpdateEquipBadge();
}

void GearRow::SetIsSelectedByAnotherHero(bool selected) {
    _isSelectedByAnotherHero = selected;
    UpdateEquipBadge();
}

void GearRow::SetDisabled(bool disabled) {
    // The flag must be stored before `UpdateElement`, which derives the enabled state from it.
    _isDisabled = disabled;
    EnableClass("gear-row--disabled", disabled);
    UpdateElement();
}

void GearRow::SetSelected(bool selected) {
    // Stores the new state and compares it with the old one. A row that is filled again with the
    // same selection doesn't restart its highlight.
    if (std::exchange(_isSelected, selected) == selected) return;
    EnableClass("gear-row--selected", selected);
    Highlight();
}

// Runs for both directions. Each part is first made transparent, and only a selected row adds the
// fades that bring it back, so deselecting hides the parts at once.
void GearRow::Highlight() {
    const auto sequence = _animSelected.Begin();
    const auto light = [&](const char* part, float opacity, float seconds) {
        Element* const element = Q(part);
        if (!element) return element;
        element->InlineStyle().SetOpacity(0);
        if (!_isSelected) return element;
        sequence->Insert(0,
                         MarbolenTween::FadeFromTo(*element, 0, opacity, seconds, Ease::OutSine));
        return element;
    };
    light("gear-row__background-gradient", 0.4f, 0.7f);
    Element* const dots = light("gear-row__halftone", 0.8f, 0.6f);
    if (dots && _isSelected) {
        // `ScaleFromTo` takes the duration before the two sizes, unlike `FadeFromTo`: the dots
        // grow from 0.5 to 1 in 0.3 seconds, while they fade in over 0.6.
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*dots, 0.3f, 0.5f, 1, Ease::OutBack));
    }
}

void GearRow::SetTooltip(std::shared_ptr<const TrovTooltipData> data) {
    _tooltipData = std::move(data);
    // Without a panel the data is only stored, and `OnAttach` creates the tooltip later.
    if (GetPanel()) AttachTooltip();
}

void GearRow::AttachTooltip() {
    // Comes before the early return, so that removing the tooltip hides its icon too.
    SetVisible(Q("gear-row__info-icon"), _tooltipData != nullptr);
    _tooltip = nullptr;  // must end first, because the new one has the same id
    if (!_tooltipData) return;
    _tooltip = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(
        *this, "rune", _tooltipData, TooltipOptions{.AssetKey = "RuneTooltip"});
}

void GearRow::AnimateDown() {
    // The base class goes first, so that the icon's tween joins the sequence that is current after
    // it. The same order holds in `AnimateLeave` and `AnimateUp`.
    AnimatedButtonBase::AnimateDown();
    if (Element* const icon = Q("gear-row__icon")) {
        AnimButtonPress.Current()->Insert(0, MarbolenTween::ScaleFromTo(*icon, 0.5f, 1, 0.65f));
    }
}

void GearRow::AnimateLeave() {
    AnimatedButtonBase::AnimateLeave();
    if (Element* const icon = Q("gear-row__icon")) {
        // Names only the target size, so an icon that is left halfway through the press returns
        // from the size it has then.
        AnimButtonPress.Current()->Insert(0, MarbolenTween::Scale(*icon, 1, 0.2f));
    }
}

void GearRow::AnimateUp() {
    AnimatedButtonBase::AnimateUp();
    if (Element* const icon = Q("gear-row__icon")) {
        // Starts at 0.65, the size at which `AnimateDown` ends, even if the press was too short to
        // get there.
        AnimButtonPress.Current()->Insert(
            0, MarbolenTween::ScaleFromTo(*icon, 0.1f, 0.65f, 1, Ease::OutBack));
    }
}

void GearRow::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    attributes.Add("is-selected", &GearRow::SetSelected);
    attributes.Add("is-disabled", &GearRow::SetDisabled);
    attributes.Add("is-checked", &GearRow::SetChecked);
    attributes.Add("is-selected-by-another-hero", &GearRow::SetIsSelectedByAnotherHero);
}

void HeroDetailsGearHeader::SetIconAddress(const std::string& key) {
    ShowPicture(*this, "details-gear-header__icon", key);
}

void HeroDetailsGearHeader::SetData(const heroes::GearWithState& gear, bool showSubtitle,
                                    bool showLevelUpAnimation) {
    const auto now = gear.Now();
    SetIconAddress(now->Presentable.Icon);
    WriteText(*this, "details-gear-header__title", StringUtils::ToUpper(now->Presentable.Name));
    WriteText(*this, "details-gear-header__subtitle", LevelText(*now));
    if (auto* const pips = Q<GearRarityElement>()) {
        pips->SetGearRarity(RarityOf(now->Template->presentables()).value_or(Rarity::Unspecified));
    }
    SetShowSubtitle(showSubtitle);
    // Gear and level are stored at each call, even if no animation is wanted, so the next call
    // compares with what was shown last. If a gear goes from level 12 to 13, the animation can
    // play. On the first call, or with another gear, `isSame` is false and a higher level doesn't
    // count.
    const bool isSame = std::exchange(_gearId, gear.ID()) == gear.ID();
    const int previous = std::exchange(_level, now->LevelXP.Level);
    if (showLevelUpAnimation && isSame && previous < _level) LevelUp();
}

// Takes one second: the icon shrinks to 0.65 in the first quarter, the dots burst at its smallest
// size, and it grows back in the remaining 0.75 seconds.
void HeroDetailsGearHeader::LevelUp() {
    Element* const icon = Q("details-gear-header__icon");
    if (!icon) return;
    const auto sequence = _animLevelUp.Begin();
    sequence->Insert(0, MarbolenTween::Scale(*icon, 0.65f, 0.25f, Ease::OutQuad));
    sequence->InsertCallback(0.25f, [this] {
        // This runs a quarter of a second later, when the header may have left its panel, so dots
        // and panel are checked only now.
        if (auto* const dots = Q<HalftoneParticles>(); dots && GetPanel()) dots->Explode();
    });
    sequence->Insert(0.25f, MarbolenTween::Scale(*icon, 1, 0.75f, Ease::OutBack));
}

void HeroDetailsGearHeader::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("show-subtitle", &HeroDetailsGearHeader::SetShowSubtitle);
    attributes.Add("icon-address", &HeroDetailsGearHeader::SetIconAddress);
}

}  // namespace ui
