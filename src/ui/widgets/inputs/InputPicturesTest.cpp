/*
 * Fills a document of input widgets with sample states and compares the result to a stored
 * picture. FillInputs finds each widget by the name of its instance or by its type, using the
 * helpers for lookups, presses and sample cards. The states are chosen in contrasting pairs, such
 * as on and off or least and most.
 */
#include "toolkit/controls/Label.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/inputs/FilterButtons.h"
#include "ui/widgets/inputs/SearchBar.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/inputs/ToggleContainer.h"
#include "ui/widgets/inputs/TrovToggle.h"
#include "ui/widgets/inputs/VolumeSlider.h"

namespace ui {
namespace {

// The name belongs to the instance, and the widget is searched for inside it. Both must exist in
// the document, as the results are dereferenced directly.
template <class T>
T& In(toolkit::Element& widgets, const char* instance) {
    return *widgets.Q(instance)->Q<T>();
}

// Sends the events straight to the button, so the press does not depend on layout or on a pointer
// position.
void Press(toolkit::Element& widget) {
    auto* const button = widget.Q({}, "invisible-button");
    button->Send(toolkit::PointerDownEvent());
    button->Send(toolkit::PointerUpEvent());
}

toolkit::ElementPtr Card(const char* rarity, const char* icon) {
    const auto card = std::make_shared<toolkit::Element>();
    card->AddClass("card");
    card->AddClass(rarity);
    const auto picture = std::make_shared<toolkit::Element>();
    for (const char* name : {"icon", icon}) picture->AddClass(name);
    picture->InlineStyle().SetWidth(toolkit::Length(44));
    picture->InlineStyle().SetHeight(toolkit::Length(52));
    card->Add(picture);
    return card;
}

void FillInputs(toolkit::Element& widgets) {
    In<VolumeSlider>(widgets, "music").SetSliderValue(70);
    In<VolumeSlider>(widgets, "muted").SetData(30, SliderStateOption::Muted);
    auto& empty = In<TextBox>(widgets, "empty");
    empty.SetTitle("E-Mail");
    empty.SetPlaceholderText("name@example.org");
    auto& typed = In<TextBox>(widgets, "typed");
    typed.SetTitle("説明");
    typed.SetValue("Der Kampf bleibt stehen 飛鳥");
    Press(In<TickBox>(widgets, "ticked"));
    In<TrovToggle>(widgets, "toggle-on").SetValue(true);
    In<ToggleContainer>(widgets, "on").SetIsOn(true);
    for (const char* name : {"button-off", "button-on"}) {
        auto& button = In<ToggleContainerButton>(widgets, name);
        button.Contents()->Add(std::make_shared<toolkit::Label>("HP"));
        // The string_view makes this a comparison of characters. Two plain pointers would be
        // compared by address.
        button.SetIsOn(std::string_view(name) == "button-on");
    }

    widgets.Q("found")->Q<toolkit::TextField>()->SetValue("Aska");
    // False means descending, which shows the sort icon turned by 180 degrees.
    widgets.Q<FilterButtons>()->UpdateSort(false, "Stufe");
    In<Selector>(widgets, "page").SetLabel("Schwer");
    auto& disabled = In<Selector>(widgets, "disabled");
    disabled.SetLabel("難しい");
    disabled.SetDisabled(true);
    auto& least = In<MinMaxSelector>(widgets, "least");
    least.SetShowMaxButton(true);
    auto& most = In<MinMaxSelector>(widgets, "most");
    most.SetMax(99);
    // The amount equals the maximum set just before, so this selector is shown at its upper bound.
    most.SetAmount(99);
    most.SetSize(SelectorSize::MEDIUM);
    most.SetBackgroundStyle(SelectorBackgroundStyle::LIGHT);

    auto& list = *widgets.Q<SelectableList>();
    // Items 0 and 2 are selected below, which uses up the limit of two. The picture therefore
    // shows a full list, with items 1 and 3 left unselected.
    list.SetMaxSelections(2);
    list.AddItem(0, Card("card--t2", "icon-rewards-bottle-2"))->ToggleSelection();
    list.AddItem(1, Card("card--t4", "icon-chest"));
    list.AddItem(2, Card("card--t5", "icon-trophy"))->ToggleSelection();
    list.AddItem(3, Card("card--t1", "icon-ticket"));
}

TEST(InputPictures, MatchTheirPicture) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/inputs", "Inputs", FillInputs, 1));
}

}  // namespace
}  // namespace ui
