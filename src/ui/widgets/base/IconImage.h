#pragma once

#include "ui/foundation/cache/AsyncImage.h"

namespace ui {

/// An icon that style sheets tint where it is white. One that has colours of its own gets the class
/// "icon--painted", by which they leave it as it is.
class IconImage final : public AsyncImage {
protected:
    void Loaded(const toolkit::ImagePtr& image) override;
};

}  // namespace ui
