/*
 * Checks that widgets keep a consistent state when their document leaves the panel in the middle
 * of something. The tables pair a layout name with an action; the tests show the layout, start the
 * action, take the document out with LeaveAndComeBack and look at what is left. Two further tests
 * remove a list from inside its own callback and let time pass for animations whose widgets are
 * gone.
 */
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/inputs/TrovToggle.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/items/ItemCard.h"

namespace ui {
namespace {

using toolkit::Element;

class DetachedWidgets : public WidgetTest {
protected:
    DetachedWidgets()
        : WidgetTest({{"List.xml", "<ui:Document><SelectableList/></ui:Document>"}}) {}

    template <class T>
    void Explain() {
        Document->Q<T>()->SetTooltipData("id", "Title", "Why it is so", UIPosition::Bottom);
    }
};

TEST_F(DetachedWidgets, AnimationsReachTheirFinalStateWhileDetached) {
    const struct {
        const char* Document;
        const char* Moves;  // the animated part; the widget itself if there is none
        std::function<void(Element& document, bool shown)> Move;
    } cases[] = {
        {"Avatar", "none",
         [](Element& document, bool shown) {
             auto& avatar = *document.Q<Avatar>();
             shown ? avatar.Show() : avatar.Hide();
         }},
        {"TrovToggle", "checkmark",
         [](Element& document, bool shown) { document.Q<TrovToggle>()->SetValue(shown); }},
        {"List", "selectable-button__icon",
         [](Element& document, bool shown) {
             auto& list = *document.Q<SelectableList>();
             if (!list.ChildCount()) list.AddItem(0, std::make_shared<Element>());
             shown ? list.Show() : list.Hide();
         }},
    };
    for (const auto& test : cases) {
        Show<Element>(test.Document);
        for (const bool shown : {true, false, true}) {
            test.Move(*Document, shown);
            Test.RunSeconds(0.1f);
            LeaveAndComeBack();
            const Element* moved = Document->Q(test.Moves);
            // No element is named "none", so the avatar itself is measured.
            if (!moved) moved = Document->Q<Avatar>();
            // The bool converts to 1 or 0, so a scale left at 0.4, say, fails either way.
            EXPECT_EQ(moved->TransformScale().x, shown) << test.Document;
        }
    }
}

TEST_F(DetachedWidgets, TooltipsWorkAfterReattaching) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"InfoButton", [&] { Explain<InfoButton>(); }},
        {"ButtonIconRound", [&] { Explain<ButtonIconRound>(); }},
        {"ItemCard", [&] { Explain<ItemCard>(); }}};
    const auto isExplained = [&] { return Panel.Root().Q<TrovBasicTooltip>() != nullptr; };
    for (const auto& [document, explain] : cases) {
        Show<Element>(document);
        explain();
        // The second round presses the reattached widget, so its handlers must work again after
        // the return.
        for (int i = 0; i < 2; ++i) {
            const toolkit::Vector2 at = Document->Children().front()->WorldBound().Center();
            Pointer(toolkit::PointerInput::Down, at);
            Test.RunSeconds(0.3f);
            EXPECT_TRUE(isExplained()) << document;
            LeaveAndComeBack();
            EXPECT_FALSE(isExplained()) << document;
            // Ends the press begun before leaving, so that the next round's Down is a new one.
            Pointer(toolkit::PointerInput::Up, at);
        }
        Document->RemoveFromHierarchy();
    }
}

TEST_F(DetachedWidgets, AListMayBeRemovedByItsSelectionCallback) {
    Show<SelectableList>("List");
    auto& list = *Document->Q<SelectableList>();
    list.SetMaxSelections({});
    for (int i = 0; i < 2; ++i) list.AddItem(i, std::make_shared<Element>())->SetIsSelected(true);
    // Emptying Document first lets a second call, for the other item, find null and do nothing.
    // The list may go while DeselectAllItems still runs, so the reference must not be used
    // afterwards.
    list.OnSelectionChanged = [&](auto&, auto) {
        if (Document) std::exchange(Document, nullptr)->RemoveFromHierarchy();
    };
    list.DeselectAllItems();
    EXPECT_FALSE(Document);
}

TEST_F(DetachedWidgets, AnimationsOfDestroyedWidgetsEnd) {
    // Nothing here keeps the widget, so its animation has to cope with a missing target when time
    // passes. There is no expectation; getting through the run is the check.
    Test.Interface.Documents().Layout("ItemCard")->Instantiate()->Q<ItemCard>()->Show();
    std::make_shared<HalftoneParticles>()->Explode();
    Test.RunSeconds(1);
}

}  // namespace
}  // namespace ui
