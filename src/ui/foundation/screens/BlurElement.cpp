/*
 * Shows or hides a full-size blurred picture of the screen. SetBlur sets the picture and the
 * visibility together, so Draw has an image to paint just while blur is on.
 */
#include "ui/foundation/screens/BlurElement.h"

#include "engine/device/Log.h"
#include "render/features/MxScreenBlurFeature.h"
#include "toolkit/core/DrawContext.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

BlurElement::BlurElement() {
    InlineStyle().SetWidth(toolkit::Length::Percent(100));
    InlineStyle().SetHeight(toolkit::Length::Percent(100));
    SetBlur(false);
}

void BlurElement::SetBlur(bool on) {
    // Without a main camera the request becomes a switch-off, so a blur that was already showing
    // goes too.
    if (on && !engine::Camera::Main()) {
        engine::Log::Warning("ScreenManager -> UI BlurElement | No active camera found to blur.");
        on = false;
    }
    _picture = on ? std::make_shared<render::MxBlurredScreen>() : nullptr;
    SetVisible(this, on);
}

void BlurElement::Draw(toolkit::DrawContext& context) {
    if (_picture) context.Image(_picture, ContentRect());
}

}  // namespace ui
