/*
 * Fills a drawer that describes one hero. `OnInit` calls `Now` on the character once, writes the
 * name, class, biography, rarity and card from the result, and hands the same values to
 * `ShowStats` and `ShowMoves`. These two clear their lists and refill them through `AddRow`. The
 * stats are calculated from the hero's profile for the last rank's level, so the character's
 * present level plays no part in them.
 */
#include "ui/drawers/SideDrawerHeroInfo.h"

#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/roster/StatCalculation.h"
#include "heroes/schemas/Characters.h"
#include "platform/assets/StandardPresentables.h"
#include "platform/catalogs/StatTypesManager.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/assets/stat_types/client/stat_types.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/HeroUtils.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/items/RarityTag.h"
#include "ui/widgets/stats/StatWidgets.h"
#include "ui/widgets/texts/StatElement.h"

namespace ui {

namespace {

/// Calls the free function `Name`, which `Element::Name` would hide inside members.
std::string NameOf(const auto& thing) { return Name(thing); }

/// Returns the name of the hero's class. Roles such as "melee-might" end with the class; other
/// heroes have it in a field of its own.
std::string ClassOf(const trov::assets::characters::common::Template& hero) {
    // For "melee-might", `rfind` gives 5 and the part from 6 on is "might". Without a hyphen
    // `rfind` gives `npos`, which wraps to 0 when 1 is added, so the whole role is tried.
    const std::string& role = hero.role();
    // The order matters: the class field counts only if the end of the role isn't a known name.
    for (const std::string& name : {role.substr(role.rfind('-') + 1), hero.class_()}) {
        const auto known = HeroUtils::RoleStringLookup.find(name);
        if (known != HeroUtils::RoleStringLookup.end()) return known->second;
    }
    return "";
}

}  // namespace

void SideDrawerSubHeader::SetLabelText(const std::string& text) {
    // Kept in a field so that `UpdateElement` can write the label again without its caller knowing
    // the text.
    _text = text;
    UpdateElement();
}

void SideDrawerSubHeader::UpdateElement() { WriteText(*this, "header-label", _text); }

void SideDrawerSubHeader::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("label-text", &SideDrawerSubHeader::SetLabelText);
}

void SideDrawerHeroInfo::OnInit() {
    ScreenWithSideDrawer::OnInit();
    // Without a character the elements keep what the layout document gives them. The data's
    // constructor allows null, so this case has to be handled before `Now`.
    if (!Data()->Character) return;
    // `hero` refers into what `now` points to, so `now` must stay in scope until the last use
    // below.
    const auto now = Data()->Character->Now();
    const auto& hero = *now->Template;
    ShowText(*this, "SideDrawerHeroInfo__Header__Title", NameOf(hero));
    ShowText(*this, "SideDrawerHeroInfo__HeaderInfo__Subtitle", ClassOf(hero));
    ShowText(*this, "SideDrawerHeroInfo__Description", hero.presentable().bio().translated());
    if (auto* const tag = Q<RarityTag>()) {
        tag->SetRarity(RarityOf(hero.presentables()).value_or(Rarity::Unspecified));
    }
    if (auto* const card = Q<HeroCard>()) {
        card->SetData(Data()->Character);
        card->SetBasic(true);
        // The card already stands in the hero's details, so a click on it shouldn't open them.
        card->SetShowDetailsOnClick(false);
    }
    ShowStats(*now);
    ShowMoves(*now);
}

void SideDrawerHeroInfo::Head(const char* part, const std::string& text) {
    auto* const heading = TryQFromInstance<SideDrawerSubHeader>(*this, part);
    if (heading) heading->SetLabelText(text);
}

// The list must exist, since the result of `Q` is dereferenced unchecked. `ShowStats` and
// `ShowMoves` both return early if their list is missing.
void SideDrawerHeroInfo::AddRow(const char* list, const std::string& icon, const std::string& label,
                                const std::string& value) {
    AddInstance<StatGroup>(*Q(list)).SetDataAddressable(icon, label, value);
}

void SideDrawerHeroInfo::ShowStats(const heroes::CharacterValues& hero) {
    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const auto* const types = GameUIManager::ManagerOfType<platform::StatTypesManager>();
    // A missing roster is treated like an unknown profile: both leave `profile` null, which hides
    // the section below.
    const auto profile =
        roster ? roster->StatProfileMap().Find(hero.Template->stat_profile_i_d()) : nullptr;
    const auto& ranks = hero.Template->level_profile().ranks();
    Element* const list = Q("stats");
    // Set before the early return, so that the section is hidden when there is nothing to
    // calculate from. `ranks` must not be empty because its last entry is read next.
    SetVisible(Q("max-stats"), types && profile && !ranks.empty());
    if (!list || !types || !profile || ranks.empty()) return;

    // The last rank's gate is taken as the highest level, which relies on the ranks being in
    // ascending order. The same number goes into the heading and the calculation, so the two
    // agree.
    const int most = ranks.rbegin()->level_gate();
    Head("SideDrawerHeroInfo__StatsSubHeader",
         StringUtils::Format(HeroStrings::MaxStatsText, most));
    list->Clear();
    const auto stats = heroes::CalculateStats(most, *profile, {}, {}, {}).Stats;
    using enum heroes::CharacterStatId;
    // This list decides both which stats are shown and their order.
    for (const auto stat : {Damage, CriticalDamage, CriticalRate, Health, Defense}) {
        const auto& id = heroes::CharacterConstants::Stats()[stat].StatTypeId;
        const auto type = types->StatTypes().Find(id);
        // A stat without a catalog entry has no icon, name or format to show, so only its row is
        // left out.
        if (!type) continue;
        const bool isShare =
            type->format() == trov::assets::stat_types::client::STAT_FORMAT_PERCENTAGE;
        // `AsShown` converts the total before formatting, and `isShare` selects the percentage
        // form.
        AddRow("stats", type->presentable().icon(), NameOf(type->presentable()),
               StatElement::ConvertValue(heroes::AsShown(stat, stats[stat].Total), isShare));
    }
}

void SideDrawerHeroInfo::ShowMoves(const heroes::CharacterValues& hero) {
    // The moves come from the hero's template, so they don't depend on which ones this character
    // has learned.
    const auto moves = heroes::CharacterUtils::GetOwnableSpecialMoves(hero.Template);
    SetVisible(Q("potential-moves"), !moves.empty());
    Head("SideDrawerHeroInfo__SpecialMovesSubHeader", HeroStrings::PotentialRewardsText);
    if (!Q("moves")) return;
    Q("moves")->Clear();
    // Moves share the row widget of the stats but have no number, hence the empty value.
    for (const auto& move : moves) AddRow("moves", Icon(*move), NameOf(*move), "");
}

}  // namespace ui
