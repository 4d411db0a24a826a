/*
 * Fills the document "Gears" with runes, stats and required items in contrasting states and hands
 * it to `LooksAsItShould`. `Add` creates a widget from its own document, puts it into a named
 * container and returns it, and `Fill` then sets its state. The data is fixed, so a change in what
 * the widgets draw shows up without a change here.
 */
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/gears/GearRow.h"
#include "ui/widgets/gears/GearSlotRow.h"
#include "ui/widgets/gears/GearSocketSlot.h"
#include "ui/widgets/gears/GearTesting.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/stats/StatGrid.h"
#include "ui/widgets/stats/StatWidgets.h"

namespace ui {
namespace {

// The document must have the same name as the type `T` and contain such an element, and `into`
// must name an element in `widgets`, because none of the lookups is checked.
template <class T>
T& Add(toolkit::Element& widgets, const char* into) {
    const auto layout =
        UserInterface::Current().Documents().Layout(std::string(toolkit::TypeName<T>()));
    const auto instance = layout->Instantiate();
    widgets.Q(into)->Add(instance);
    return *instance->Q<T>();
}

void Fill(toolkit::Element& widgets) {
    const auto ember = MakeRune("Ember", "m", Rarity::T5, 12, "icon-gear-might-t5");
    widgets.Q<HeroDetailsGearHeader>()->SetData(*ember);
    // The last value covers a rise, a fall and a stat without any change to show.
    const std::tuple<const char*, const char*, float, std::optional<float>> stats[] = {
        {"Angriff", "icon-stat-power", 240, 38.f},
        {"Kritisch", "icon-stat-crit", 12, -3.f},
        {"Tempo", "icon-stat-speed", 31, {}}};
    for (const auto& [title, icon, value, change] : stats) {
        StatDeltaData data;
        data.StatTitle = title;
        data.StatIconAddress = icon;
        data.StatValue = value;
        data.StatDelta = change;
        auto& delta = Add<StatDelta>(widgets, "deltas");
        // The search starts at the delta's parent, because the `StatElement` need not lie inside
        // the delta. Both get the same data.
        delta.Parent()->Q<StatElement>()->SetData(data);
        delta.SetData(data);
    }
    for (const float share : {0.25f, 0.7f, 1.f}) {
        Add<StatMeter>(widgets, "meters").SetData({"Stärke", share});
    }
    std::vector<std::shared_ptr<StatEntryData>> entries;
    for (const char* const name : {"Treffer", "Schaden", "Würfe", "Ausgewichen"}) {
        entries.push_back(std::make_shared<StatEntryData>(name, "1 204"));
    }
    const auto grid = std::make_shared<StatGridData>();
    grid->SetStats(toolkit::MakeItems(entries));
    widgets.Q<StatGrid>()->SetDataSource(grid);

    auto& worn = Add<GearSocketSlot>(widgets, "sockets");
    worn.SetShowTitle(true);
    worn.SetData(ember, [] {});
    // Together with the "might" rune above, each class appears once: "agility" with a gear,
    // "resilience" empty, "tactics" empty and locked.
    const std::pair<const char*, Rarity> others[] = {{"agility", Rarity::T3},
                                                     {"resilience", Rarity::Unspecified},
                                                     {"tactics", Rarity::Unspecified}};
    for (const auto& [statClass, rarity] : others) {
        auto& socket = Add<GearSocketSlot>(widgets, "sockets");
        socket.SetShowTitle(true);
        // For the empty sockets this is the only source of the class. A gear would bring its own
        // through `SetData`.
        socket.SetStatClass(statClass);
        if (rarity != Rarity::Unspecified) socket.SetData(MakeRune("Gale", "a", rarity));
        // `statClass` is a plain character pointer, so one side must be a string for the text to
        // be compared and not the addresses.
        socket.SetIsLocked(statClass == std::string("tactics"));
    }

    const auto row = [&](const char* name, Rarity rarity, const char* icon, bool selected,
                         bool checked, bool elsewhere) -> GearRow& {
        auto& made = Add<GearRow>(widgets, "rows");
        made.SetData(
            *MakeRune(name, "m", rarity, 7, icon), [] {}, elsewhere, selected, checked);
        return made;
    };
    // The four rows show one state each: selected and checked, with a tooltip, worn by another
    // hero, and disabled.
    row("Glut des alten Schmieds", Rarity::T5, "icon-gear-might-t5", true, true, false);
    row("風の刃", Rarity::T3, "icon-gear-agility-t3", false, false, false)
        .SetTooltip(std::make_shared<TrovTooltipData>());
    row("Basalt", Rarity::T2, "icon-gear-resilience-t2", false, false, true);
    row("Kohle", Rarity::T1, "icon-gear-might-t1", false, false, false).SetDisabled(true);

    auto& needs = *widgets.Q<GearSlotRow>();
    // The second slot has 0 of 1 and so shows its "empty" part. The callback is empty, which
    // `SelectSlot` allows.
    needs.SetData({{"icon-dust", 2, 5}, {"icon-ticket", 0, 1}}, {});
    needs.SelectSlot(0);
    widgets.Q<GearAttributes>()->SetData(
        {{"hero_class_base_icon_might", "2 803"}, {"hero_class_base_icon_agility", "1 759"}});
    auto& numbers = *widgets.Q<StatNumberList>();
    numbers.AddRow("Siege", "12");
    numbers.AddRow("Niederlagen", "3");
}

TEST(GearPictures, RunesAndStats) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/gears", "Gears", Fill, 3));
}

}  // namespace
}  // namespace ui
