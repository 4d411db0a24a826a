/*
 * Interrupts widget animations by taking the document off the panel and compares the scale found
 * on return with the end the animation was heading for. A second test starts animations on widgets
 * that are never added to the panel and lets time pass after their last owner here is gone.
 */
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/inputs/TrovToggle.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/items/ItemCard.h"

namespace ui {
namespace {

using toolkit::Element;

class Leaving : public WidgetTest {
protected:
    Leaving() : WidgetTest({{"List.xml", "<ui:Document><SelectableList/></ui:Document>"}}) {}
};

TEST_F(Leaving, WhatMovesMeanwhileComesBackAsItWasToBe) {
    const struct {
        const char* Document;
        const char* Moves;  // the part, or else the widget itself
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
            // The move is given 0.1 seconds, then the document leaves; no value from in between
            // may remain.
            Test.RunSeconds(0.1f);
            LeaveAndComeBack();
            const Element* moved = Document->Q(test.Moves);
            if (!moved) moved = Document->Q<Avatar>();
            // A shown part must have scale 1 and a hidden one 0, as the bool converts to these.
            EXPECT_EQ(moved->TransformScale().x, shown) << test.Document;
        }
    }
}

TEST_F(Leaving, WhatIsNeverSeenStopsWithItsEnd) {
    Test.Interface.Documents().Layout("ItemCard")->Instantiate()->Q<ItemCard>()->Show();
    std::make_shared<HalftoneParticles>()->Explode();
    // There is no expectation: the run itself must get through.
    Test.RunSeconds(1);
}

}  // namespace
}  // namespace ui
