#include "devtools/debugmenu/ExampleDebugMenu.h"

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "engine/device/Log.h"

namespace devtools {

DebugPanel& AddExampleMenu(IDebugMenuPanel& parent) {
    DebugPanel& panel = parent.AddPanel("Example");
    panel.AddLabel("Label");
    const auto seconds = base::Interval(std::chrono::seconds(1));
    panel.AddLabelledValue("LabelledValue - Switch Every Second:",
                           seconds.Select([](int64_t second) {
                               return std::string(second % 2 == 0 ? "True" : "False");
                           }),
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
    panel.AddLabelledList("test", base::Constant(std::vector<std::string>{"test1", "foo"}),
                          [](const std::string& entry) { return base::Return(entry); });
    panel.AddButton("click me", [] { engine::Log::Information("I was clicked!"); });
    panel.AddRadioButtonGroup("radio buttons", {"foo", "bar"}, 0, [](const std::string& value) {
        engine::Log::Information("value: " + value);
    });
    return panel;
}

}  // namespace devtools
