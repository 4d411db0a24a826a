#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

enum class ShadowType { NONE, DEFAULT, UP, DOWN, LEFT, RIGHT };
ENUM_NAMES(ShadowType, NONE, DEFAULT, UP, DOWN, LEFT, RIGHT)

/// An icon that style classes choose: one for the picture, one for the tint. It can have a shadow,
/// a second copy behind it. Its parts are "icon-asset" and "icon-shadow-asset".
class IconBase : public VisualElementWithSubscriptions {
public:
    void SetIcon(const std::string& imageClass);
    void SetColor(const std::string& colorClass);
    /// Alone, until the next of the two above.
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
