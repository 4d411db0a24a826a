/*
 * Renders a document offscreen in a fresh interface for each width that LooksInEachShape asks for
 * and hands it the screen to compare.
 */
#include "ui/widgets/PicturesTesting.h"

#include "base/Files.h"

namespace ui {

testing::AssertionResult LooksAsItShould(
    const std::string& folder, const std::string& name,
    const std::function<void(toolkit::Element& widgets)>& prepare, float seconds,
    const std::function<void(toolkit::Element& widgets)>& begin) {
    const std::string path = folder + "/testing/" + name;
    const auto picture = [&](float width) {
        TestInterface test({{name + ".xml", base::ReadFile("src/" + path + ".xml")}},
                           TestInterface::Outputs::Offscreen, {}, {width, 720});
        toolkit::Panel& panel = test.Interface.PanelOf({});
        const auto widgets = test.Interface.Documents().Layout(name)->Instantiate();
        widgets->AddClass("layer");
        panel.Root().Add(widgets);
        test.Application.Run(1);
        if (prepare) prepare(*widgets);
        // This frame takes in what prepare changed before the pictures are loaded.
        test.Application.Run(1);
        test.LoadPictures(*widgets);
        // Called after loading, so that the time images take does not shift an animation; the
        // screen is read `seconds` after it.
        if (begin) begin(*widgets);
        test.RunSeconds(seconds);
        return test.Application.ReadScreen();
    };
    return LooksInEachShape(path, picture);
}

}  // namespace ui
