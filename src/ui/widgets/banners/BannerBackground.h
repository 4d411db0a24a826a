#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// Halftone dots that rotate while they appear and disappear, in "shape-main" and
/// "shape-secondary".
class HalftoneShape1 final : public VisualElementWithSubscriptions {
public:
    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide(bool skipAnim = false);
    /// Appears and disappears again.
    MarbolenTween::Sequence Phase();

protected:
    void Bind() override { Hide(true); }

private:
    Animation _animShowHide{*this};
};

/// The band behind a banner, which opens vertically. Its parts are "banner-bg", the dots that cover
/// it in "halftones", and a `HalftoneShape1` in each of "fx-left", "fx-center-left",
/// "fx-center-right" and "fx-right".
class BannerBackground final : public VisualElementWithSubscriptions {
public:
    enum Shapes : uint8_t { None = 0, Left = 1, CenterLeft = 2, CenterRight = 4, Right = 8 };
    static constexpr auto Center = static_cast<Shapes>(CenterLeft | CenterRight),
                          Sides = static_cast<Shapes>(Left | Right);

    void ShowHalftones(bool show);
    void ShowShapes(Shapes shapes);
    void PhaseShapes(Shapes shapes);
    void HideShapes();

    /// If `front` isn't null, it shakes when the band is open.
    MarbolenTween::Sequence Open(Element* front, bool skipAnim = false);
    MarbolenTween::Sequence Close(bool skipAnim = false);

protected:
    void Bind() override;

private:
    template <class F>
    void ForEach(int shapes, F act);

    bool _isOpen = false;
    Animation _animOpenClose{*this};
};

}  // namespace ui
