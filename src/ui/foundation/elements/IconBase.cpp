/*
 * Finds an icon element and its optional shadow by name and styles them. The setters run
 * Initialize first, except the two for the shadow, so a shadow can be set only after Awake or
 * another setter has run. SetIcon and SetColor store their class and rebuild the class lists from
 * both stored values.
 */
#include "ui/foundation/elements/IconBase.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

using toolkit::Length;

namespace ui {

void IconBase::Initialize() {
    if (IsInitialized()) return;
    _icon = Q("icon-asset");
    _shadow = Q("icon-shadow-asset");
    // Needs `_shadow`, so it comes after the lookup. The shadow then stays hidden until SetShadow
    // chooses a direction.
    SetShadow(ShadowType::NONE);
    SetInitialized(true);
}

void IconBase::SetIcon(const std::string& imageClass) {
    Initialize();
    if (!_icon) return;
    _imageClass = imageClass;
    ApplyClasses();
}

void IconBase::SetColor(const std::string& colorClass) {
    Initialize();
    if (!_icon) return;
    _colorClass = colorClass;
    ApplyClasses();
}

void IconBase::ApplyClasses() {
    _icon->ClearClasses();
    _icon->AddClass(_imageClass);
    _icon->AddClass(_colorClass);
    if (!_shadow) return;
    _shadow->ClearClasses();
    _shadow->AddClass(_imageClass);
}

void IconBase::SetClass(const std::string& className) {
    Initialize();
    if (!_icon) return;
    _icon->ClearClasses();
    _icon->AddClass(className);
}

void IconBase::SetOpacity(float opacity) {
    Initialize();
    if (_icon) _icon->InlineStyle().SetOpacity(opacity);
}

void IconBase::SetShadow(ShadowType shadow) {
    if (!_shadow) return;
    switch (shadow) {
        case ShadowType::NONE:
            return Hide(_shadow);
        case ShadowType::DEFAULT:
        case ShadowType::DOWN:
            // All four insets are written, so a change of direction leaves none behind: from UP to
            // DOWN, bottom goes from 4 to 0 and top from 0 to 4.
            SetShadowPosition(4, 0, 0, 0);
            break;
        case ShadowType::UP:
            SetShadowPosition(0, 0, 4, 0);
            break;
        case ShadowType::LEFT:
            SetShadowPosition(0, 4, 0, 0);
            break;
        case ShadowType::RIGHT:
            SetShadowPosition(0, 0, 0, 4);
            break;
    }
    Show(_shadow);
}

void IconBase::SetShadowPosition(int top, int right, int bottom, int left) {
    if (!_shadow) return;
    toolkit::Style& style = _shadow->InlineStyle();
    style.SetTop(Length(static_cast<float>(top)));
    style.SetRight(Length(static_cast<float>(right)));
    style.SetBottom(Length(static_cast<float>(bottom)));
    style.SetLeft(Length(static_cast<float>(left)));
}

}  // namespace ui
