/*
 * Updates the class at each load; a null image counts as colorless.
 */
#include "ui/widgets/base/IconImage.h"

#include "toolkit/look/Image.h"

namespace ui {

void IconImage::Loaded(const toolkit::ImagePtr& image) {
    EnableClass("icon--painted", image && toolkit::HasColors(*image));
}

}  // namespace ui
