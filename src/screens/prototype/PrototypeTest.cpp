/*
 * Drives the prototype widgets with simulated taps and checks the callbacks and states that
 * result. The fixture supplies the markup for the ability and a helper that picks an entry from a
 * dropdown. The tests let the application run between steps, so that each tap meets an updated
 * layout.
 */
#include "screens/prototype/FormControls.h"
#include "screens/prototype/GreyboxButtons.h"
#include "screens/prototype/GreyboxHud.h"
#include "toolkit/controls/DropDown.h"
#include "ui/widgets/WidgetTesting.h"

namespace ui {
namespace {

using toolkit::Label;

class Prototype : public WidgetTest {
protected:
    Prototype()
        : WidgetTest({{"Ability.xml",
                       "<ui:Document><PrimarySpecialAbility style=\"width: 60px; height: 60px\">"
                       "<ui:Element name=\"fill\"/></PrimarySpecialAbility></ui:Document>"}}) {}

    // Searches from the panel root instead of the document, so entries are found wherever the open
    // dropdown puts them. A missing entry fails the test but doesn't abort it.
    void Choose(const char* entry) {
        Tap(*Document->Q<UIDropdown>());
        for (auto* const choice : Panel.Root().All<toolkit::Button>()) {
            if (choice->Text() == entry) return Tap(*choice);
        }
        ADD_FAILURE() << entry;
    }
};

TEST_F(Prototype, ALineUpCanBeFilledAndCleared) {
    auto& lineUp = Show<UIChipSelector>("UIChipSelector");
    std::string heard;
    // A removed hero leaves an empty value in its slot: closing "Tock" is heard as "Aska,,open ",
    // not as "Aska,open ".
    lineUp.ValueChangeEvent = [&](const std::vector<std::string>& values) {
        for (const std::string& value : values) heard += value + ",";
        heard += lineUp.Status() ? "complete " : "open ";
    };
    lineUp.DrawLineUp("Team", 2, {{"Aska", false}, {""}}, {"Torv", "Tock"});
    Test.Application.Run(2);
    Choose("Tock");
    Test.Application.Run(2);
    Tap(*lineUp.Q<toolkit::Button>("", "closeBtn"));
    Choose("Tock");
    EXPECT_EQ(heard, "Aska,Tock,complete Aska,,open Aska,Tock,complete ");
    EXPECT_EQ(lineUp.Q<Label>("lineup-title")->Text(), "Team (2/2)");
}

TEST_F(Prototype, AnAbilityCanBeUsedOnceCharged) {
    auto& ability = Show<PrimarySpecialAbility>("Ability");
    int uses = 0;
    ability.OnAbilityButtonPressCallback = [&] { ++uses; };
    // At 0.2 the tap must not count, so `uses` stays 0. At 0.5 it must, which makes it 1.
    for (const auto& [level, expected] : {std::pair(0.2f, 0), std::pair(0.5f, 1)}) {
        ability.SetFill(level, false);
        Tap(ability);
        EXPECT_EQ(uses, expected);
    }
}

TEST_F(Prototype, AHeroCanBeRotatedDuringInspection) {
    auto& inspect = Show<HeroInspect>("HeroInspect");
    Document->AddClass("layer");
    int ended = 0;
    inspect.OnEndInspectionCallback = [&] { ++ended; };
    inspect.SetState(InspectState::START);
    Test.RunSeconds(0.5f);
    Tap(*inspect.Q("button-inspect-left"));
    EXPECT_EQ(inspect.State(), InspectState::LEFT);
    Test.RunSeconds(0.5f);
    const auto& close = *inspect.Q("button-close-inspect-panel");
    // The left hero is inspected, so the details must lie in the right half.
    EXPECT_GT(close.WorldBound().x, inspect.WorldBound().Center().x);
    Tap(close);
    EXPECT_EQ(inspect.State(), InspectState::START);
    EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace ui
