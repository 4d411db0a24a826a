/*
 * Fills drawers and headers with sample data and compares the result with stored pictures through
 * `LooksAsItShould`. It is given the name of a document and a function that fills its widgets. The
 * functions follow the same order: find the widget, set it up with its data, and then show it.
 */
#include "heroes/roster/CharactersManager.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/drawers/SideDrawerInventoryItemHeader.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/gears/GearTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/inventory/InventoryItem.h"
#include "ui/widgets/items/BuffInfo.h"

namespace ui {
namespace {

void Fill(toolkit::Element& widgets) {
    // Sets up one of the two drawers of the document, whose element name is also the name passed
    // to `Setup`. The texts mix German umlauts and Japanese characters, so the picture depends on
    // the fonts for both.
    const auto open = [&](const char* name, UIPosition side, SideDrawerStyle style) -> ScreenBase& {
        const auto data = std::make_shared<SideDrawerBaseData>(side, true, true);
        data->Title = "Verstärkungen";
        data->Subtitle = "飛鳥の塔";
        data->Style = style;
        auto& drawer = *widgets.Q(name)->Q<SideDrawerBase>();
        drawer.Setup(name, data, true);
        const std::pair<const char*, const char*> buffs[] = {
            {"icon-effect-attack-up", "Rückenwind"},
            {"icon-effect-heal", "Letzter Schluck"},
            {"icon-effect-defense-up", "鉄の肌"}};
        // Each row is an instance of the "BuffInfo" document, and the widget inside it gets the
        // data. The icon is passed twice, to the row and to the buff.
        for (const auto& [icon, title] : buffs) {
            auto* const row = drawer.AddRow(icon, "BuffInfo");
            row->InlineStyle().SetMarginBottom(toolkit::Length(8));
            row->Q<BuffInfo>()->SetBuffData({.Name = title,
                                             .Description = "Hilft euch beiden, solange ihr steht.",
                                             .IconAddress = icon});
        }
        auto& footer = *drawer.Q<SideDrawerFooter>();
        footer.SetDescriptionText("Wirkt in allen Kämpfen dieser Mission.");
        drawer.ShowSequence({}, {});
        return drawer;
    };
    open("left", UIPosition::Left, SideDrawerStyle::Light);
    open("right", UIPosition::Right, SideDrawerStyle::Dark);
}

TEST(DrawerPictures, OnBothSides) { EXPECT_TRUE(LooksAsItShould("ui/drawers", "Drawers", Fill)); }

TEST(DrawerPictures, FiltersAndTheHeaderOfOneThing) {
    EXPECT_TRUE(LooksAsItShould("ui/drawers", "Filters", [](toolkit::Element& widgets) {
        const auto items = [](std::initializer_list<const char*> names) {
            std::vector<FilterItem> all;
            // `all.empty()` is evaluated before the item is added, so it's true just for the first
            // one. Each group thus starts with its first choice selected, such as "Seltenheit" but
            // not "Stufe".
            for (const char* const name : names) all.push_back({name, {}, all.empty()});
            return all;
        };
        const auto data = std::make_shared<FilterDrawerData>();
        data->SortData = {{"Sortieren nach", items({"Seltenheit", "Stufe", "Klasse", "名前"})},
                          {"Richtung", items({"Aufsteigend", "Absteigend"})}};
        data->FilterData = {{"Seltenheit", items({"Legendär", "Episch", "Selten", "Gewöhnlich"})}};
        data->TagData = items({"Wind", "Wasser"});
        auto& drawer = *widgets.Q<SideDrawerInventoryFilters>();
        drawer.Setup("filters", data, true);
        drawer.ShowSequence({}, {});

        auto& header = *widgets.Q<SideDrawerInventoryItemHeader>();
        header.SetTitle("Steigende Flut");
        header.SetSubtitle("Stufe 12");
        // The header has an empty container for the picture of the thing it describes. The item is
        // added to it as an instance of its own document, and the header is told the rarity
        // separately.
        auto& card = AddInstance<InventoryItem>(*header.Q("icon-container"), "InventoryItemIcon");
        card.SetDataForInventory(MakeRune("Flut", "m", Rarity::T4, 12));
        header.SetRarity(Rarity::T4);
        header.SetMoveCost(2);
    }));
}

using HeroDrawer = HeroCatalogTest;

// The alias gives this suite a name of its own, while the fixture and its `client` come from
// `HeroCatalogTest`.
TEST_F(HeroDrawer, MatchesItsPicture) {
    const auto hero =
        client.Get<heroes::CharactersManager>().CreateCharacterProxy("aska", "", {40, 1, 4820});
    EXPECT_TRUE(LooksAsItShould("ui/drawers", "Hero", [&](toolkit::Element& widgets) {
        auto& drawer = *widgets.Q<SideDrawerHeroInfo>();
        drawer.Setup("hero", std::make_shared<SideDrawerHeroInfoData>(hero), true);
        drawer.ShowSequence({}, {});
    }));
}

}  // namespace
}  // namespace ui
