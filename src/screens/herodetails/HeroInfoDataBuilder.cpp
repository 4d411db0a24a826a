/*
 * Turns a hero into the data for `HeroInfoScreen`, with one table of pages for owned heroes and
 * one for previews. `EntriesOf` goes through a table, leaves out pages whose entitlement isn't
 * active, and gives each remaining page its own context. `BuildHeroDetails` adds the carousel for
 * swipes, while `BuildPreview` adds the sets of special move IDs.
 */
#include "screens/herodetails/HeroInfoDataBuilder.h"

#include <algorithm>
#include <span>

#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/herodetails/HeroDetailsPage.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"

namespace ui {
namespace {

using enum TrovHeroDetailsMessage::HeroDetailsType;

/// A page: an entry of the side menu, and the layout document that holds the `HeroDetailsPage`.
struct Page {
    const char* Name;
    const Text& Title;
    const char *Icon, *Document;
    HeroDetailsPageContent::Stage OnStage;
    // Null means that the page is shown without any condition.
    const char* Entitlement = nullptr;  // required for the page to be shown
};

// The order here is the order in the menu. `HeroInfoScreenData::ChoosePage` looks for `Name`,
// which differs between the tables in places: costumes are "skins" here and "costumes" in a
// preview.
constexpr Page detailsPages[] = {
    {"overview", HeroStrings::Overview, "icon_side_menu_overview", "HeroDetailsOverview",
     OnOverview},
    {"specials", HeroStrings::Specials, "icon_side_menu_specials", "HeroDetailsSpecialMoveEquip",
     OnAbilitiesPageSet},
    {"gear", HeroStrings::Runes, "icon_side_menu_gear", "HeroDetailsGearEquip", OnGear,
     "feature_gear"},
    {"abilities", HeroStrings::Abilities, "icon_side_menu_legend_abilities", "AbilitiesPage",
     OnAbilitiesPageSet},
    {"skins", HeroStrings::Costumes, "icon_side_menu_skins", "HeroDetailsSkins", OnSkins},
    {"bio", HeroStrings::Bio, "icon_side_menu_bio", "HeroDetailsBio", OnBio},
};

constexpr Page previewPages[] = {
    {"overview", HeroStrings::Overview, "icon_side_menu_overview", "HeroOverviewPage", OnOverview},
    {"abilities", HeroStrings::Abilities, "icon_side_menu_legend_abilities", "AbilitiesPage",
     OnAbilitiesPageSet},
    {"specials", HeroStrings::Specials, "icon_side_menu_specials", "SpecialMovesPage",
     OnAbilitiesPageSet},
    {"costumes", HeroStrings::Costumes, "icon_side_menu_skins", "CostumesPage", OnSkins},
};

// Without an entitlements manager, the answer is no, and pages that need an entitlement stay
// hidden.
bool HasEntitlement(const char* name) {
    const auto* const entitlements = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    return entitlements && entitlements->IsEntitlementActive(name);
}

/// Returns the menu's entries. Each page gets its own `HeroDetailsPageContent`.
std::vector<SideMenuItemData> EntriesOf(std::span<const Page> pages,
                                        const HeroDetailsPageContent& content) {
    std::vector<SideMenuItemData> entries;
    for (const Page& page : pages) {
        // A page that is left out moves the later ones up. "abilities" has index 3 with the gear
        // page and 2 without it, so a fixed index can't stand for a page.
        if (page.Entitlement && !HasEntitlement(page.Entitlement)) continue;
        // `OnStage` differs from page to page, so the pages can't share one context. Anything else
        // a page needs from `content` has to be copied here as well.
        const auto own = std::make_shared<HeroDetailsPageContent>(content.Character, page.OnStage);
        own->SpecialMoveIds = content.SpecialMoveIds;
        own->ExclusiveSpecialMoveIds = content.ExclusiveSpecialMoveIds;
        entries.push_back({.Icon = page.Icon,
                           .Label = page.Title,
                           .Content = page.Document,
                           .ContentContext = own,
                           .Name = page.Name});
    }
    return entries;
}

}  // namespace

HeroInfoDataBuilder::HeroInfoScreenDataPtr HeroInfoDataBuilder::BuildHeroDetails(
    const heroes::ICharacterPtr& hero, std::vector<heroes::ICharacterPtr> carousel) {
    const auto data = std::make_shared<HeroInfoScreenData>(
        hero, EntriesOf(detailsPages, HeroDetailsPageContent(hero)), false);
    // Compares IDs, so the carousel may hold another object for the same hero.
    const bool isAmong =
        std::ranges::find(carousel, hero->ID(), &heroes::ICharacter::ID) != carousel.end();
    // `HeroInfoScreen::Neighbour` counts from the hero's place in the carousel, so a list without
    // the hero is dropped. So is a list of one, where a swipe would lead back to the same hero.
    if (carousel.size() > 1 && isAmong) data->Carousel = std::move(carousel);
    return data;
}

HeroInfoDataBuilder::HeroInfoScreenDataPtr HeroInfoDataBuilder::BuildPreview(
    const heroes::ICharacterPtr& hero, const std::set<std::string>& specialMoveIds,
    const std::set<std::string>& exclusiveSpecialMoveIds) {
    HeroDetailsPageContent content(hero);
    content.SpecialMoveIds = specialMoveIds;
    content.ExclusiveSpecialMoveIds = exclusiveSpecialMoveIds;
    return std::make_shared<HeroInfoScreenData>(hero, EntriesOf(previewPages, content), true);
}

}  // namespace ui
