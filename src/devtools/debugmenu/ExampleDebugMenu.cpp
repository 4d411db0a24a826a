/*
 * Builds sample content for the debug menu through the same `IDebugMenuPanel` calls as real
 * panels. The example panel pairs its controls with callbacks that log the new value. The test
 * helpers add plain buttons in bulk, and two further buttons act on a shared list of thirty of
 * them. That list is created before the buttons it tracks, because the first of the two needs it
 * in its callback.
 */
#include "devtools/debugmenu/ExampleDebugMenu.h"

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "engine/device/Log.h"
#include "toolkit/controls/ScrollView.h"

namespace devtools {

DebugPanel& AddExampleMenu(IDebugMenuPanel& parent) {
    DebugPanel& panel = parent.AddPanel("Example");
    panel.AddLabel("Label");
    // Even numbers give "True" and odd ones "False". Counting from 0, the row reads "False" from
    // StartWith, "True" after one second and "False" after two. Without StartWith it would have no
    // value during the first second.
    const auto flips = base::Interval(std::chrono::seconds(1)).Select([](int64_t second) {
        return std::string(second % 2 == 0 ? "True" : "False");
    });
    panel.AddLabelledValue("LabelledValue - Switch Every Second:", flips.StartWith("False"),
                           {.Compact = true});
    panel.AddSlider("Slider", 0, 10, 6.4f, [](float value) {
        engine::Log::Information(base::CompositeFormat("Slider Value: {0}", value));
    });
    panel.AddToggle("Toggle", true, [](bool value) {
        engine::Log::Information(value ? "Toggle Value: True" : "Toggle Value: False");
    });
    panel.AddDropDown("Test DropDown", {"foo", "bar"}, [](const std::string& value) {
        engine::Log::Information("selectedValue: " + value);
    });
    // The list takes observables for its content and for the text of each entry, so fixed data is
    // wrapped in ones that don't change.
    panel.AddLabelledList("test", base::Constant(std::vector<std::string>{"test1", "foo"}),
                          [](const std::string& entry) { return base::Return(entry); });
    panel.AddButton("click me", [] { engine::Log::Information("I was clicked!"); });
    // The 0 selects "foo" at the start.
    panel.AddRadioButtonGroup("radio buttons", {"foo", "bar"}, 0, [](const std::string& value) {
        engine::Log::Information("value: " + value);
    });
    return panel;
}

namespace DebugMenuTest {

namespace {
// Used by both helpers, and the tests' expected button counts rest on it.
constexpr int Buttons = 30;

// The callback keeps just the pointer, so the text must outlive the button. String literals do.
std::function<void()> Logs(const char* text) {
    return [text] { engine::Log::Information(text); };
}
}  // namespace

void AddTestPanel(IDebugMenuPanel& root) {
    DebugPanel& panel = root.AddPanel("Sweet Test");
    for (int i = 0; i < Buttons; ++i) {
        panel.AddButton("Subpanel" + std::to_string(i), Logs("Subpanel: button"));
    }
}

void AddTestButtons(IDebugMenuPanel& root) {
    using ButtonPtr = std::shared_ptr<toolkit::Button>;
    // Shared by the callbacks of both special buttons, which run long after this function has
    // returned. Weak pointers keep the list from holding removed buttons in memory.
    const auto tested = std::make_shared<std::vector<std::weak_ptr<toolkit::Button>>>();
    const auto each = [tested](const std::function<void(toolkit::Button&)>& act) {
        for (const auto& button : *tested) {
            // Skips buttons that no longer exist. The strong pointer keeps a button alive while it
            // is taken out of its parent, which may have held the last reference.
            if (const ButtonPtr hold = button.lock()) act(*hold);
        }
    };
    toolkit::Button& remover = root.AddButton("foobar24", [each] {
        engine::Log::Information("in sub button 24");
        each([](toolkit::Button& button) { button.RemoveFromHierarchy(); });
    });
    const auto ground = std::make_shared<toolkit::Element>();
    ground->InlineStyle().SetBackgroundColor(toolkit::Color{1, 1, 1, 0.5f});
    const auto scroll = std::make_shared<toolkit::ScrollView>();
    // The parent must be read before the button moves: the half-transparent ground goes where
    // AddButton put the button, and the button then goes into the scroll view on it.
    remover.Parent()->Add(ground);
    ground->Add(scroll);
    scroll->Add(remover.shared_from_this());

    for (int i = 0; i < Buttons; ++i) {
        toolkit::Button& button =
            root.AddButton("Foobar" + std::to_string(i), Logs("DebugMenu: Foobar"));
        // Only these buttons are tracked, so "foobar24" and "foobar42" don't remove or disable
        // themselves.
        tested->push_back(std::static_pointer_cast<toolkit::Button>(button.shared_from_this()));
    }
    root.AddButton("foobar42", [each] {
        engine::Log::Information("in sub button");
        // Flips each button by its own state, so a second press restores the first.
        each([](toolkit::Button& button) { button.SetEnabled(!button.IsEnabled()); });
    });
}

}  // namespace DebugMenuTest

}  // namespace devtools
