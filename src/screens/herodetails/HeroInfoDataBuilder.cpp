#include "screens/herodetails/HeroInfoDataBuilder.h"

#include <algorithm>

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
    const char* Entitlement = nullptr;  // without which it isn't there
};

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

bool HasEntitlement(const char* name) {
    const auto* const entitlements = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    return entitlements && entitlements->IsEntitlementActive(name);
}

}  // namespace

HeroInfoDataBuilder::HeroInfoScreenDataPtr HeroInfoDataBuilder::BuildHeroDetails(
    const heroes::ICharacterPtr& hero, std::vector<heroes::ICharacterPtr> carousel) {
    std::vector<SideMenuItemData> pages;
    for (const Page& page : detailsPages) {
        if (page.Entitlement && !HasEntitlement(page.Entitlement)) continue;
        pages.push_back(
            {.Icon = page.Icon,
             .Label = page.Title,
             .Content = page.Document,
             .ContentContext = std::make_shared<HeroDetailsPageContent>(hero, page.OnStage),
             .Name = page.Name});
    }
    const auto data = std::make_shared<HeroInfoScreenData>(hero, std::move(pages), false);
    const bool isAmong =
        std::ranges::find(carousel, hero->ID(), &heroes::ICharacter::ID) != carousel.end();
    if (carousel.size() > 1 && isAmong) data->Carousel = std::move(carousel);
    return data;
}

}  // namespace ui
