/*
 * Drives three small badges by writing values onto child elements that are looked up by name or
 * type, and skips a part that isn't there. CostBadge and EquipBadge keep their values in fields,
 * so UpdateElement can apply them again at any time, while VariableBadge passes its values
 * straight on. In EquipBadge, the type and the icon go through UpdateElement, but showing and
 * hiding go through SetShowing, which animates the scale.
 */
#include "ui/widgets/heroes/Badges.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using engine::Ease;

void CostBadge::SetCostSize(SpecialMoveSize size) {
    static const std::map<SpecialMoveSize, std::string> classes = {
        {SpecialMoveSize::Mini, "cost--mini"},
        {SpecialMoveSize::Small, "cost--small"},
        {SpecialMoveSize::Medium, "cost--medium"},
        {SpecialMoveSize::Large, "cost--large"}};
    SwapInClassList(*this, size, classes);
}

void CostBadge::SetCost(int cost) {
    // Out-of-range costs are pulled into 1 to 3, so 0 counts as 1. The first pip needs no
    // switching, since the lowest cost already includes it. A cost of 2 lights "pip-2" (2 >= 2)
    // but not "pip-3" (2 < 3).
    _cost = std::clamp(cost, 1, 3);
    for (const auto& [name, from] : {std::pair("pip-2", 2), {"pip-3", 3}}) {
        if (Element* const pip = Q(name)) pip->EnableClass("cost--active", _cost >= from);
    }
}

void CostBadge::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("cost-size", &CostBadge::SetCostSize);
    attributes.Add("cost", &CostBadge::SetCost);
}

void EquipBadge::SetType(EquipBadgeStyle type) {
    _type = type;
    UpdateElement();
}

void EquipBadge::SetHeroIcon(const std::string& key) {
    _heroIcon = key;
    UpdateElement();
}

void EquipBadge::UpdateElement() {
    EnableClass("is-selected", _type == EquipBadgeStyle::Selected);
    if (auto* const hero = Q<TrovImage>()) hero->SetImageOrNone(_heroIcon);
    // The flag doubles as the scale, 0 or 1. A running animation is left alone, or a new type or
    // icon would make the badge jump in the middle of it.
    if (!_animShowHide.IsPlaying()) SetTransformScale({float(_isShowing), float(_isShowing), 1});
}

void EquipBadge::SetShowing(bool show, bool skipAnim) {
    if (show == _isShowing) return;
    _isShowing = show;
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, show ? MarbolenTween::ScaleFromTo(*this, 0.25f, 0.25f, 1, Ease::OutBack)
                             : MarbolenTween::Scale(*this, 0, 0.25f, Ease::InBack));
    if (Element* const check = Q("icon-check"); check && show) {
        // The fade starts only after 0.15 seconds, so the check mark has to be hidden until then.
        check->InlineStyle().SetOpacity(0);
        sequence->Insert(0.15f, MarbolenTween::FadeFromTo(*check, 0, 1, 0.15f));
        sequence->Insert(0.15f, MarbolenTween::ScaleFromTo(*check, 0.25f, 0.25f, 1, Ease::OutBack));
    }
    if (skipAnim) sequence->Complete();
}

std::string EquipBadge::MapSocketTagToClassConstant(const std::string& tag) {
    for (const char* const heroClass : {"might", "resilience", "agility", "tactics"}) {
        // The whole tag must equal the first letter: "a" gives "agility", but "agility" itself
        // gives an empty text.
        if (tag == std::string(1, heroClass[0])) return heroClass;
    }
    return {};
}

void EquipBadge::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("type", &EquipBadge::SetType);
    attributes.Add("rarity", &EquipBadge::SetRarity);
    attributes.Add("hero-icon", &EquipBadge::SetHeroIcon);
}

void VariableBadge::SetValue(const std::string& value) {
    if (auto* const label = Q<toolkit::Label>()) label->SetText(value);
}

void VariableBadge::SetIsUnavailable(bool unavailable) {
    if (auto* const image = Q<TrovImage>()) image->EnableClass("desaturate", unavailable);
}

}  // namespace ui
