#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

enum class ShadowType { NONE, DEFAULT, UP, DOWN, LEFT, RIGHT };
ENUM_NAMES(ShadowType, NONE, DEFAULT, UP, DOWN, LEFT, RIGHT)

/// An icon whose image and color are set by style classes. It can have a shadow, which is a copy of
/// the image behind it. The elements are named "icon-asset" and "icon-shadow-asset".
class IconBase : public VisualElementWithSubscriptions {
public:
    void SetIcon(const std::string& imageClass);
    void SetColor(const std::string& colorClass);
    /// Replaces both classes by this one, until the next call of `SetIcon` or `SetColor`.
    void SetClass(const std::string& className);
    void SetOpacity(float opacity);
    void SetShadow(ShadowType shadow);
    void SetShadowPosition(int top, int right, int bottom, int left);

protected:
    void Awake() override { Initialize(); }
    void Initialize();

private:
    void ApplyClasses();

    toolkit::Element *_icon = nullptr, *_shadow = nullptr;
    std::string _imageClass, _colorClass;
};

}  // namespace ui
