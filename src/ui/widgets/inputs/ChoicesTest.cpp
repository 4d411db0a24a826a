/*
 * Exercises check boxes, radio groups, sliders, paging controls and the item container through a
 * test panel, then compares a document filled with such widgets to a stored picture. The fixture
 * tests put a widget on the panel, feed it data or taps, and read back its state, texts, callback
 * results or resolved styles. Where layout or an animation matters, frames have to run before the
 * values are read.
 */
#include "toolkit/controls/Label.h"
#include "toolkit/controls/Slider.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/inputs/Switches.h"
#include "ui/widgets/items/ItemContainer.h"
#include "ui/widgets/menus/Paging.h"

namespace ui {
namespace {

class Choices : public WidgetTest {};

TEST_F(Choices, ACheckboxFollowsItsSourceEvenWhileDetached) {
    auto& box = Show<Checkbox>("Checkbox");
    const base::BehaviorSubject<bool> source(false);
    int taps = 0;
    // The tap callback and the observable are independent inputs: the tap switches the box on
    // although the source still holds false.
    box.SetData(
        false, "Fallen", "", [&] { ++taps; }, base::Observable<bool>(source));
    Tap(box);
    EXPECT_TRUE(box.IsActive());
    EXPECT_EQ(taps, 1);
    // The source sends the value it already holds. The box must still take it, because the tap has
    // made the two differ.
    source.OnNext(false);
    EXPECT_FALSE(box.IsActive());
    LeaveAndComeBack();
    source.OnNext(true);
    EXPECT_TRUE(box.IsActive());
    EXPECT_EQ(box.Q("foreground-on-check")->ResolvedStyle().Display, toolkit::Display::Flex);
}

TEST_F(Choices, ARadioGroupHasOneSelection) {
    auto& group = Show<RadioGroup>("RadioGroup");
    group.SetData("Sort by", {"Name", "Level", "Power"}, 1);
    Test.Application.Run(2);
    const auto radios = group.All<Radio>();
    // Gives one character per radio in order, so "-x-" means that only index 1 is on.
    const auto state = [&] {
        std::string text;
        for (const Radio* const radio : radios) text += radio->IsActive() ? "x" : "-";
        return text;
    };
    EXPECT_EQ(state(), "-x-");
    Tap(*radios[2]);
    EXPECT_EQ(state(), "--x");
    // A second tap on the selected radio must not switch it off, as it would with a check box, or
    // the group would have no selection.
    Tap(*radios[2]);
    EXPECT_EQ(state(), "--x");
}

TEST_F(Choices, ASliderShowsItsValue) {
    auto& slider = Show<Slider>("Slider");
    const auto text = [&] { return slider.Q<toolkit::Label>("slider-value-label")->Text(); };
    slider.SetData(2.5f, "Size", 0, 10);
    // Rounding is on until it is switched off below. 2.5 becomes "2", so halves are not rounded up
    // here.
    EXPECT_EQ(text(), "2");
    slider.ShouldRound = false;
    float told = 0;
    slider.ValueChangeCallback = [&](float value) { told = value; };
    slider.SetValue(3.5f);
    EXPECT_EQ(text(), "3.5");
    EXPECT_EQ(told, 3.5f);
}

TEST_F(Choices, PagesCanBeChosenByDotsAndArrows) {
    const auto meter = std::make_shared<PageMeter>();
    Panel.Root().Add(meter);
    meter->SetNumPages(3);
    // -1 is no page index, so the 2 expected below can only come from the callback.
    int page = -1;
    meter->Callback = [&](int chosen) { page = chosen; };
    Test.Application.Run(2);
    Tap(*meter->Children()[2]);
    EXPECT_EQ(page, 2);
    EXPECT_EQ(meter->CurIndex(), 2);
    EXPECT_EQ(meter->All<>({}, "page-dot--selected").size(), 1u);

    auto& arrows = Show<PageArrows>("PageArrows");
    int steps = 0;
    arrows.CallbackRight = [&] { ++steps; };
    Tap(*arrows.Q("btn-right"));
    EXPECT_EQ(steps, 0) << "the arrow is disabled at the last page";
    arrows.ShowRightArrow(true);
    // The two taps follow each other without a frame between them, and both must count. The second
    // of run time afterwards lets the opacity settle at 1.
    for (int i = 0; i < 2; ++i) Tap(*arrows.Q("btn-right"));
    Test.RunSeconds(1);
    EXPECT_EQ(steps, 2);
    EXPECT_EQ(arrows.Q("arrow-right")->ResolvedStyle().Opacity, 1);
}

TEST_F(Choices, RowsOfAContainerHaveSpaceBetweenThem) {
    auto& box = Show<ItemContainer>("ItemContainer");
    box.InlineStyle().SetWidth(toolkit::Length(320));
    std::vector<toolkit::ElementPtr> items(5);
    for (auto& item : items) {
        item = std::make_shared<toolkit::Element>();
        item->InlineStyle().SetWidth(toolkit::Length(100));
        item->InlineStyle().SetHeight(toolkit::Length(20));
        Panel.Root().Add(item);  // the container has to take it from there
    }
    box.SetData(items, "", 10);
    Test.Application.Run(3);
    std::string below;
    for (const auto& item : items) {
        below += std::to_string(int(item->ResolvedLength(toolkit::StyleProperty::MarginBottom)));
        below += " ";
    }
    // Three items of 100 fit into 320, so items 3 and 4 form a second row beneath items 0 and 1.
    // Item 2 has nothing below it and gets no margin, nor does the last row.
    EXPECT_EQ(below, "10 10 0 0 0 ");
    EXPECT_EQ(Panel.Root().IndexOf(*items[0]), -1);
}

TEST(ChoicePictures, OnAndOff) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/inputs", "Choices", [](toolkit::Element& widgets) {
        widgets.Q("on")->Q<Checkbox>()->SetData(true, "Gefallene", "icon-hero");
        // No icon class is passed here, so the picture shows a check box with an icon and one
        // without.
        widgets.Q("off")->Q<Checkbox>()->SetData(false, "飛鳥");
        auto& group = *widgets.Q<RadioGroup>();
        group.SetRadiolayout("grid");
        group.SetData("Sortieren nach", {"Name", "Stufe", "Zuletzt erhalten", "Stärke"}, 1);
        widgets.Q("first")->Q<ToggleRow>()->SetData("Vibration", true, "An", "Aus");
        widgets.Q("second")->Q<ToggleRow>()->SetData("Untertitel", false, "An", "Aus");
        widgets.Q<Slider>()->SetData(40, "Helligkeit");
        std::vector<toolkit::ElementPtr> items;
        for (int i = 0; i < 7; ++i) {
            items.push_back(std::make_shared<toolkit::Element>());
            items.back()->AddClass("card");
            items.back()->InlineStyle().SetWidth(toolkit::Length(58));
            items.back()->InlineStyle().SetHeight(toolkit::Length(58));
            // With this margin each card takes 68 of the width, 476 for all seven.
            items.back()->InlineStyle().SetMarginRight(toolkit::Length(10));
        }
        widgets.Q<ItemContainer>()->SetData(items, "Mögliche Beute", 10);
        auto& arrows = *widgets.Q<PageArrows>();
        arrows.ShowLeftArrow(true);
        arrows.ShowRightArrow(true);
        widgets.Q<PageMeter>()->SetNumPages(4);
        widgets.Q<PageMeter>()->SetIndex(1);
    }));
}

}  // namespace
}  // namespace ui
