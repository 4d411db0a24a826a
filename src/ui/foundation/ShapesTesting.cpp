/*
 * Renders a picture at the standard width and compares it with its reference; on request, it also
 * writes the picture in two other shapes, which are not compared.
 */
#include "ui/foundation/ShapesTesting.h"

#include <cstdlib>

#include "base/Files.h"
#include "engine/graphics/PictureTesting.h"

namespace ui {

testing::AssertionResult LooksInEachShape(
    const std::string& path, const std::function<engine::Image(float width)>& picture) {
    if (std::getenv("MORE_PICTURES")) {
        const std::string name = path.substr(path.rfind('/') + 1);
        // At a height of 720, a width of 960 gives 4:3 and 1600 gives 20:9.
        for (const auto& [shape, width] : {std::pair("4x3", 960.f), std::pair("20x9", 1600.f)}) {
            base::WriteFile("build/pictures/" + name + "-" + shape + ".png",
                            engine::EncodePng(picture(width)));
        }
    }
    return engine::LooksLike(picture(1280), path + ".png");
}

}  // namespace ui
