#pragma once

#include "ui/foundation/cache/AsyncImage.h"

namespace ui {

/// An icon whose white areas are tinted by style sheets. An icon with colors of its own gets the
/// class "icon--painted", which keeps it from being tinted.
class IconImage final : public AsyncImage {
protected:
    void Loaded(const toolkit::ImagePtr& image) override;
};

}  // namespace ui
