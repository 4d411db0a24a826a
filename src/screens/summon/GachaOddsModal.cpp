/*
 * Looks up the odds that belong to the summon's classify ID and builds the lists of the odds modal
 * from them. `Bind` empties both containers, then adds a base section for each entry of the odds
 * and a featured section for each entry of the featured odds. Both kinds of section use the same
 * helpers for the heroes, the rarity and the percentage. Only the featured portraits react to a
 * click, which opens the hero's info.
 */
#include "screens/summon/GachaOddsModal.h"

#include <algorithm>

#include "economy/drops/WeightedPickManager.h"
#include "heroes/schemas/Characters.h"
#include "screens/heroes/GridHeroCard.h"
#include "screens/summon/GachaUtil.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

namespace {

using drop::assets::weightedpick::client::Odds;
using Heroes = std::vector<heroes::ICharacterPtr>;

std::string NameOf(const heroes::ICharacterPtr& hero) { return Name(*hero->Template()); }

/// Returns the possible heroes, sorted by name.
Heroes HeroesOf(const Odds& odds) {
    Heroes heroes;
    for (const auto& pick : odds.possible_picks()) {
        // Picks for which no proxy can be created are left out, so a section can list fewer heroes
        // than it has picks.
        if (const auto hero = GachaUtil::CreateProxy(pick.i_d())) heroes.push_back(hero);
    }
    std::ranges::stable_sort(heroes, {}, NameOf);
    return heroes;
}

Rarity RarityOf(const Odds& odds) {
    // The qualifier is needed: inside this function the plain name would find the overload for
    // `Odds` first.
    return ui::RarityOf(odds.presentables()).value_or(Rarity::Unspecified);
}

std::string GetRarityText(Rarity rarity) {
    using namespace InventoryStrings;
    static constexpr Text words[] = {Common, Uncommon, Rare, Epic, Legendary};
    // Rarity 1 becomes index 0, "Common", and 5 becomes index 4, "Legendary". A rarity of 0 wraps
    // around to the largest `size_t`, fails the range check and gives an empty text, so one
    // comparison covers both ends.
    const auto at = static_cast<size_t>(rarity) - 1;
    return at < std::size(words) ? StringUtils::ToUpper(std::string(words[at])) : "";
}

std::string ChanceOf(const Odds& odds) {
    // The probability is in hundredths of a percent: 250 means 2.5%. The cast comes before the
    // division to keep the fraction.
    return StringUtils::FormatNumber(static_cast<float>(odds.probability()) / 100) + "%";
}

}  // namespace

// Returns null if the modal has no data or data of another type.
std::shared_ptr<const GachaOddsModalScreenData> GachaOddsModal::Shown() const {
    return std::dynamic_pointer_cast<const GachaOddsModalScreenData>(Data());
}

void GachaOddsModal::OnInit() {
    ModalBase::OnInit();
    SetTooltipData("gacha_odds_info", "", GachaLocalization::ID_SCREENS_SUMMONS_BASE_ODDS_TOOLTIP,
                   UIPosition::Bottom);
}

void GachaOddsModal::Bind() {
    // Clearing comes before any early return, so that a repeated `Bind` neither doubles the
    // sections nor leaves those of an earlier summon.
    MustQ(*this, "scroll-content").Clear();
    MustQ(*this, "featured").Clear();
    const auto data = Shown();
    const auto* const picks = GameUIManager::ManagerOfType<economy::WeightedPickManager>();
    const auto pick = data && picks
                          ? picks->PickMap().Find(data->SummonInfo->Summon->Data->classify_i_d())
                          : nullptr;
    // This must run before the return below, because it also hides the featured area when no odds
    // are found.
    SetVisible(&MustQ(*this, "featured-scroll"), pick && !pick->featured_odds().empty());
    if (!pick) return;
    // Goes backward, so the last entry of the message ends up at the top.
    for (auto odds = pick->odds().rbegin(); odds != pick->odds().rend(); ++odds) {
        AddBaseSection(*odds);
    }
    std::vector<const Odds*> featured;
    for (const Odds& odds : pick->featured_odds()) featured.push_back(&odds);
    // Puts the highest rarity first; entries of equal rarity keep their order from the message.
    // The pointers refer to entries of `pick`, which stays alive until the end of the method.
    std::ranges::stable_sort(featured, std::greater<>(),
                             [](const Odds* odds) { return RarityOf(*odds); });
    for (const Odds* const odds : featured) AddFeaturedSection(*odds);
}

void GachaOddsModal::AddBaseSection(const Odds& odds) {
    Element& section = AddInstance(MustQ(*this, "scroll-content"), "GachaOddsBaseSection");
    const Rarity rarity = RarityOf(odds);
    // Without a rarity there is no word to insert into the title, so the label keeps the text of
    // its template.
    if (rarity != Rarity::Unspecified) {
        WriteText(section, "title-label",
                  StringUtils::Format(GachaLocalization::ID_SCREENS_SUMMONS_BASE_BASE_TITLE,
                                      GetRarityText(rarity)));
        SetRarityClass(MustQ(section, "title-label"), "odds-title--", rarity);
    }
    // The percentage belongs to the whole section, not to each hero listed below it.
    WriteText(section, "odds", ChanceOf(odds));
    for (const auto& hero : HeroesOf(odds)) {
        Element& line = AddInstance(MustQ(section, "heroes-holder"), "GachaOddsPick");
        line.AddClass("odds-pick");
        WriteText(line, "base-pick-name", NameOf(hero));
        MustQFromInstance<HeroClassElement>(line, "base-pick-icon")
            .SetHeroClass(hero->Template()->class_());
    }
}

void GachaOddsModal::AddFeaturedSection(const Odds& odds) {
    Element& section = AddInstance(MustQ(*this, "featured"), "GachaOddsFeaturedSection");
    WriteText(section, "featured-title-label",
              StringUtils::Format(GachaLocalization::ID_SCREENS_SUMMONS_BASE_FEATURED_TITLE,
                                  GetRarityText(RarityOf(odds))));
    WriteText(section, "featured-odds", ChanceOf(odds));
    for (const auto& hero : HeroesOf(odds)) {
        Element& place =
            AddInstance(MustQ(section, "featured-heroes-holder"), "HeroCardPortraitElement");
        place.AddClass("odds-featured__hero");
        // Makes the place itself a target for the pointer, which the click handler below relies
        // on.
        place.SetPicking(toolkit::Picking::Position);
        const auto card = std::make_shared<HeroCardData>();
        card->ShowKillswitchedAsNormal = true;
        card->SetCharacter(hero);
        MustQ<HeroCardPortraitElement>(place).SetDataSource(card);
        // `data` and `hero` are captured by value, so a click uses the summon for which this card
        // was built and keeps its info alive. `data` can't be null here, since `Bind` adds
        // sections only after it has found odds through it.
        Subs.Add(place.On<toolkit::ClickEvent>([data = Shown(), hero](auto&) {
            GachaUtil::ShowHeroInfo(hero->TemplateID(), data->SummonInfo->AvailableSpecialMoveIds,
                                    data->SummonInfo->ExclusiveSpecialMoveIds);
        }));
    }
}

}  // namespace ui
