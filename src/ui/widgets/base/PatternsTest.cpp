/*
 * Puts two layouts, "Patterns" and "Controls", into fixed states and has `LooksAsItShould` judge
 * how they look. Each callback finds the widgets by name and sets their values, so the names must
 * match those in the layouts.
 */
#include "toolkit/controls/Button.h"
#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/controls/Slider.h"
#include "toolkit/controls/TextField.h"
#include "ui/widgets/PicturesTesting.h"

namespace ui {
namespace {

TEST(Patterns, MatchTheirPicture) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/base", "Patterns", [](toolkit::Element& widgets) {
        auto& slider = *widgets.Q<toolkit::Slider>("slider");
        // The value is a share of the slider's own maximum, so the handle stays at the same place
        // if the range changes, provided that it starts at 0.
        slider.SetValue(slider.High() * 0.6f);
        widgets.Q<toolkit::TextField>("field")->SetValue("Aska 飛鳥");
    }));
}

TEST(Patterns, TheToolkitsControlsMatchTheirPicture) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/base", "Controls", [](toolkit::Element& widgets) {
        for (const char* name : {"typed", "disabled"}) {
            widgets.Q<toolkit::TextField>(name)->SetValue("Aska");
        }
        // Only this field gets the focus, so the picture shows a focused field next to a disabled
        // one with the same text.
        widgets.Q<toolkit::TextField>("typed")->Focus();
        auto& choice = *widgets.Q<toolkit::DropDown>("choice");
        // The choices come first, so that index 0 has an entry to select.
        choice.SetChoices({"Alle Klassen", "Macht"});
        choice.SetIndex(0);
        widgets.Q<toolkit::Toggle>("on")->SetValue(true);
        for (const char* name : {"slider", "still"}) {
            auto& slider = *widgets.Q<toolkit::Slider>(name);
            slider.SetValue(slider.High() * 0.6f);
        }
        auto& progress = *widgets.Q<toolkit::ProgressBar>("progress");
        progress.SetValue(progress.High() * 0.4f);
        // The values of "disabled" and "still" have been set above, so these controls are shown
        // disabled with content.
        for (const char* name : {"disabled", "never", "still"}) widgets.Q(name)->SetEnabled(false);
        for (int i = 1; i <= 20; ++i) {
            const auto line = std::make_shared<toolkit::Label>("飛鳥 " + std::to_string(i));
            line->AddClass("strip");
            // The second line shows the selected style and the fourth the disabled one, each with
            // plain lines as neighbors.
            line->EnableClass("item--selected", i == 2);
            line->EnableClass("item--disabled", i == 4);
            line->InlineStyle().SetMarginBottom(toolkit::Length(5));
            widgets.Q<toolkit::ScrollView>("list")->Add(line);
        }
    }));
}

}  // namespace
}  // namespace ui
