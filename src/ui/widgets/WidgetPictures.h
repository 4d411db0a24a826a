/*
 * Renders a widget document offscreen at the widths LooksInEachShape asks for and compares the
 * result with stored pictures. Each width gets its own TestInterface; the document is laid out,
 * prepared, waited on until its images are loaded, and read from the screen after a last pause.
 */
#pragma once

#include <algorithm>
#include <functional>

#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"

namespace ui {

/// Shows "<folder>/testing/<name>.xml", a folder of `src/`, and compares it with the picture of
/// that name beside it. `prepare` is given the document's instance.
inline testing::AssertionResult LooksAsItShould(
    const std::string& folder, const std::string& name,
    const std::function<void(toolkit::Element& widgets)>& prepare = {}, float seconds = 0.5f) {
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
        const auto isLoading = [](AsyncImage* image) { return image->IsLoading(); };
        // A frame runs before the question is first asked, so that what prepare changed can take
        // effect.
        do {
            test.Application.Run(1);
        } while (std::ranges::any_of(widgets->All<AsyncImage>(), isLoading));
        // Counted from the end of loading, so slow images do not shorten it.
        test.RunSeconds(seconds);
        return test.Application.ReadScreen();
    };
    return LooksInEachShape(path, picture);
}

}  // namespace ui
