#include "ui/widgets/WidgetPictures.h"

#include "toolkit/controls/Slider.h"
#include "toolkit/controls/TextField.h"

namespace ui {
namespace {

TEST(Patterns, LookLikeOneGame) {
    EXPECT_TRUE(LooksAsItShould("base", "Patterns", [](toolkit::Element& widgets) {
        auto& slider = *widgets.Q<toolkit::Slider>("slider");
        slider.SetValue(slider.High() * 0.6f);
        widgets.Q<toolkit::TextField>("field")->SetValue("Aska 飛鳥");
    }));
}

}  // namespace
}  // namespace ui
