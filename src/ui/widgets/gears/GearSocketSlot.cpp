/*
 * Shows a hero's socket with its class, the gear in it and the gear's rarity. `SetData` takes
 * class and rarity from the gear, derives the picture's key from them, and lets `UpdateElement`
 * write everything into the parts. A new picture is then celebrated with a short animation.
 * Selection runs separately as an endless pulse, so socketing a gear and being selected each have
 * their own `Animation` and don't stop each other.
 */
#include "ui/widgets/gears/GearSocketSlot.h"

#include "heroes/gears/GearWithState.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/HeroUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/items/GearElement.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

using engine::Ease;

void GearSocketSlot::SetStatClass(const std::string& statClass) {
    const auto title = HeroUtils::RoleStringLookup.find(statClass);
    // A class that isn't in the lookup leaves the previous one in place, with its style, icon and
    // title.
    if (title == HeroUtils::RoleStringLookup.end()) return;
    // `UpdateElement` passes `_statClass` itself. The style class is then removed and added again,
    // and the assignment changes nothing.
    if (!_statClass.empty()) RemoveClass("gear-slot--" + _statClass);
    _statClass = statClass;
    AddClass("gear-slot--" + statClass);
    if (auto* const icon = Q<TrovImage>("gear-slot__class-icon")) {
        icon->SetImage(HeroClassUtility::GetHeroClassIconAddress(statClass));
    }
    WriteText(*this, "title", StringUtils::ToUpper(std::string(title->second)));
}

void GearSocketSlot::SetGearRarity(Rarity rarity) {
    _rarity = rarity;
    if (auto* const pips = Q<GearRarityElement>()) pips->SetGearRarity(rarity);
}

void GearSocketSlot::SetData(std::shared_ptr<const heroes::GearWithState> gear,
                             PressHandler::Callback clicked) {
    ButtonCallback = std::move(clicked);
    SetIsEquipped(gear != nullptr);
    std::string icon;
    if (gear) {
        const auto now = gear->Now();
        // The gear's class replaces the one set before: a socket set to "agility" that gets a gear
        // with the tag "m" becomes "might". An emptied socket keeps its last class.
        SetStatClass(EquipBadge::MapSocketTagToClassConstant(now->Template->socket_tag()));
        SetGearRarity(RarityOf(now->Template->presentables()).value_or(Rarity::Unspecified));
        const RarityLook* const look = LookOf(_rarity);
        // A "might" gear of rarity T4 gives "icon-gear-might-t4". Without a look for the rarity
        // the key stays empty, so the socket counts as equipped but shows no picture.
        if (look && !_statClass.empty()) icon = "icon-gear-" + _statClass + "-" + look->KeyEnding;
    } else {
        SetGearRarity(Rarity::Unspecified);
    }
    // Compares pictures, not gears: filling the socket again with the same gear doesn't celebrate,
    // and neither does a gear with the same class and rarity.
    const bool isNew = std::exchange(_gearIcon, icon) != icon;
    // Must come before `Celebrate`, so that the animation moves the new picture.
    UpdateElement();
    if (isNew && !icon.empty()) Celebrate();
}

void GearSocketSlot::UpdateElement() {
    AnimatedButtonBase::UpdateElement();
    // This and the next call pass values that are already stored. They serve to write them into
    // the parts.
    SetStatClass(_statClass);
    SetGearRarity(_rarity);
    if (auto* const icon = Q<TrovImage>("gear-slot__icon")) icon->SetImageOrNone(_gearIcon);
    // Updates can come at any time, and starting a running pulse again would make it jump back to
    // its beginning.
    if (_isSelected && !_animHighlight.IsPlaying()) Pulse();
}

void GearSocketSlot::Celebrate() {
    const auto sequence = _animSocket.Begin();
    // The moment of impact. The icon swells to 1.75 in 0.15 seconds and falls back between 0.2 and
    // 0.4, so shaking, dots and background start at 0.4. Without an icon they start at once.
    float at = 0;
    if (Element* const icon = Q("gear-slot__icon")) {
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*icon, 0.15f, 1, 1.75f));
        sequence->Insert(0.2f, MarbolenTween::Scale(*icon, 1, 0.2f, Ease::InCirc));
        at = 0.4f;
    }
    sequence->Insert(at, MarbolenTween::Shake(*this, {}, 0.35f, {1.5f, 1.5f, 0}, 20, 1));
    sequence->InsertCallback(at, [this] {
        // Looked up when the callback runs, because the socket may have left its panel by then.
        if (auto* const dots = Q<HalftoneParticles>(); dots && GetPanel())
            dots->Explode(Rarity::T1);
    });
    if (Element* const ground = Q("gear-slot__background-holder")) {
        sequence->Insert(at, MarbolenTween::Scale(*ground, 0.85f, 0.15f));
        sequence->Insert(at + 0.15f, MarbolenTween::Scale(*ground, 1, 0.35f, Ease::OutBack));
    }
}

void GearSocketSlot::SetIsSelected(bool selected) {
    _isSelected = selected;
    EnableClass("gear-slot--selected", selected);
    selected ? Pulse() : _animHighlight.End();
}

void GearSocketSlot::Pulse() {
    const auto sequence = _animHighlight.Begin();
    const auto pulse = [&](const char* part, float from, float to) {
        // A document may have several elements with the same part class, and all of them pulse
        // together.
        for (Element* const found : All<>({}, part)) {
            sequence->Insert(0,
                             MarbolenTween::FadeFromTo(*found, from, to, 1.25f, Ease::InOutSine));
        }
    };
    pulse("gear-slot__glow", 0.75f, 0);
    pulse("gear-slot__highlight", 1, 0.5f);
    sequence->Loops = -1;
    // Each pass of 1.25 seconds starts where the last one ended. Otherwise the glow would jump
    // from 0 back to 0.75.
    sequence->LoopType = engine::LoopType::BackAndForth;
}

// Without `from`, the icons start at their current size. The two tweens take their arguments in a
// different order: `ScaleFromTo` wants the duration first, `Scale` the target.
void GearSocketSlot::AddIconTweens(std::optional<float> from, float to, float seconds, Ease ease) {
    for (const char* const part : {"gear-slot__icon", "gear-slot__class-icon"}) {
        Element* const icon = Q(part);
        if (!icon || !AnimButtonPress.Current()) continue;
        AnimButtonPress.Current()->Insert(
            0, from ? MarbolenTween::ScaleFromTo(*icon, seconds, *from, to, ease)
                    : MarbolenTween::Scale(*icon, to, seconds, ease));
    }
}

void GearSocketSlot::AnimateDown() {
    // A socket without a callback can't be clicked, so it doesn't react as if it could.
    if (!ButtonCallback) return;
    AnimatedButtonBase::AnimateDown();
    AddIconTweens(1, 0.65f, 0.5f, Ease::OutCirc);
}

void GearSocketSlot::AnimateLeave() {
    // Has no check for a callback, unlike the other two, so the icons return to full size even if
    // the callback was removed during a press.
    AnimatedButtonBase::AnimateLeave();
    AddIconTweens({}, 1, 0.2f, Ease::OutCirc);
}

void GearSocketSlot::AnimateUp() {
    if (!ButtonCallback) return;
    AnimatedButtonBase::AnimateUp();
    AddIconTweens(0.65f, 1, 0.1f, Ease::OutBack);
}

void GearSocketSlot::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    attributes.Add("is-equipped", &GearSocketSlot::SetIsEquipped);
    attributes.Add("is-selected", &GearSocketSlot::SetIsSelected);
    attributes.Add("show-title", &GearSocketSlot::SetShowTitle);
    attributes.Add("is-locked", &GearSocketSlot::SetIsLocked);
    attributes.Add("stat-class", &GearSocketSlot::SetStatClass);
    attributes.Add("gear-rarity", &GearSocketSlot::SetGearRarity);
}

}  // namespace ui
