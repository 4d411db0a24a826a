/*
 * Writes a special move into whichever of the known parts a widget's document has. Moves of a hero
 * go through `Show`, which writes once, while gears go through `Follow`, which runs `ShowGear` for
 * the current values and again for each change. Both end in the same small setters, which look up
 * their elements on each call and keep no state of their own.
 */
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"

#include "heroes/gears/GearWithState.h"
#include "heroes/roster/CharactersManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

namespace {

/// Returns the hero to show on a gear, or null if nobody wears it. This is the hero that the gear
/// is bound to, if the player has that hero, and otherwise the wearer.
heroes::CharacterTypes::TemplatePtr HeroOf(const heroes::GearWithState::Values& gear) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const auto wearer = heroes ? heroes->TryGetCharacter(gear.Equip.EquipId) : nullptr;
    // This comes before the binding is considered, so a gear that is bound to a hero but worn by
    // nobody shows no hero.
    if (!wearer) return nullptr;
    // A gear that is bound to one hero and worn by another shows the first. If the player doesn't
    // have that hero, the loop finds nothing and the wearer is used.
    if (!gear.Binding.Tag.empty()) {
        for (const auto& hero : heroes->Characters()) {
            if (hero->Template()->name_key() == gear.Binding.Tag) return hero->Template();
        }
    }
    return wearer->Template();
}

void ShowGear(toolkit::Element& widget, const heroes::GearWithState::Values& gear, bool showBind) {
    SpecialMoveParts::SetIcon(widget, gear.Presentable.Icon);
    SpecialMoveParts::SetCost(
        widget, SpecialMoveElement::GetSpecialMoveCostFromLevelProfile(gear.LevelProfile->i_d()));
    SpecialMoveParts::SetLevel(widget, gear.LevelXP.Level);
    const int maxLevel = gear.LevelProfile->max_level();  // 0 if unknown
    // Without the check for 0, a gear with an unknown maximum would count as complete at any
    // level. With a maximum of 5, level 5 gets the class and level 4 doesn't.
    widget.EnableClass("special-move--max-level", maxLevel > 0 && gear.LevelXP.Level >= maxLevel);
    WriteText(widget, "special-move__name", gear.Presentable.Name);
    // Without `showBind`, the hero isn't looked up, and the empty icon below hides the mark.
    const auto hero = showBind ? HeroOf(gear) : nullptr;
    SpecialMoveParts::SetBind(
        widget, hero ? hero->presentable().icon() : "",
        hero ? RarityOf(hero->presentables()).value_or(Rarity::Unspecified) : Rarity::Unspecified);
}

}  // namespace

namespace SpecialMoveParts {

void SetButtonSize(toolkit::Element& widget, SpecialMoveSize size) {
    static const std::map<SpecialMoveSize, std::string> classes = {
        {SpecialMoveSize::Mini, "special-move--mini"},
        {SpecialMoveSize::Small, "special-move--small"},
        {SpecialMoveSize::Medium, "special-move--medium"},
        {SpecialMoveSize::Large, "special-move--large"}};
    SwapInClassList(widget, size, classes);
}

void SetButtonStyle(toolkit::Element& widget, SpecialMoveStyle style) {
    // Each style needs an entry here, so a new enumerator has to be added to this map too.
    static const std::map<SpecialMoveStyle, std::string> classes = {
        {SpecialMoveStyle::Style1, "special-move--style1"},
        {SpecialMoveStyle::Style2, "special-move--style2"}};
    SwapInClassList(widget, style, classes);
}

void SetIcon(toolkit::Element& widget, const std::string& key) {
    if (auto* const icon = widget.Q<TrovImage>("special-move__icon")) icon->SetImageOrNone(key);
}

void SetCost(toolkit::Element& widget, int cost) {
    // A document can contain several badges, and they all have to show the same cost.
    for (auto* const badge : widget.All<CostBadge>()) badge->SetCost(cost);
}

void SetLevel(toolkit::Element& widget, int level) {
    WriteText(widget, "special-move__level-label",
              StringUtils::Format(CommonStrings::LVLWithValue, level));
}

void SetBind(toolkit::Element& widget, const std::string& heroIcon, Rarity rarity) {
    // The class is set even if the widget has no badge of its own, so styles can depend on it. For
    // an empty icon, removing the class is all that happens, and the badge keeps its last hero.
    widget.EnableClass("special-move--show-bind", !heroIcon.empty());
    auto* const badge = widget.Q<SpecialMoveBind>();
    if (!badge || heroIcon.empty()) return;
    badge->SetHeroIcon(heroIcon);
    badge->SetRarity(rarity);
    badge->Show();
}

// A null move still writes its parts: no icon or name, cost 1 and level 0. The hero's mark is
// removed too, since a gear shown earlier may have left one.
void Show(toolkit::Element& widget, const heroes::SpecialMoveBuffs* move) {
    SetIcon(widget, move ? move->Icon() : "");
    SetCost(widget, move ? move->EnergyCost() : 1);
    SetLevel(widget, move ? move->Level : 0);
    WriteText(widget, "special-move__name", move ? move->Name() : "");
    SetBind(widget, "", Rarity::Unspecified);
}

// `gear` must not be null. The callback refers to the widget, so the subscription has to end
// before the widget does. `SpecialMoveWidget` keeps it as a member for that reason, and ends it
// when other data arrives.
base::Subscription Follow(toolkit::Element& widget, const GearPtr& gear, bool showBind) {
    return gear->NowAsObservable().Subscribe(
        [&widget, showBind](const auto& now) { ShowGear(widget, *now, showBind); });
}

}  // namespace SpecialMoveParts

int SpecialMoveElement::GetSpecialMoveCostFromLevelProfile(const std::string& levelProfileId) {
    // Only the exact ids "special3" and "special2" cost more than 1. An empty or unknown id costs
    // 1, as does "special1".
    return levelProfileId == "special3" ? 3 : levelProfileId == "special2" ? 2 : 1;
}

}  // namespace ui
