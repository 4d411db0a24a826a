#include "heroes/roster/CharactersManager.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/items/BuffInfo.h"

namespace ui {
namespace {

void Fill(toolkit::Element& widgets) {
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

class HeroDrawer : public HeroCatalogTest {
protected:
    HeroDrawer() : HeroCatalogTest("aska", "aska_base_pose") {}
};

TEST_F(HeroDrawer, TellsWhatAHeroCanBecome) {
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
