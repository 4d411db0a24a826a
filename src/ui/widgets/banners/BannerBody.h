#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/banners/BannerData.h"

namespace ui {

/// A part that comes from below its place, or from above it.
struct BannerSlide {
    const char* Part;
    float From;  ///< in units, downwards
    float At;    ///< in seconds
};

// What lacks a part moves the others.
void AddReveal(engine::Sequence& reveal, toolkit::Element& owner,
               std::span<const BannerSlide> slides);
void AddLeave(engine::Sequence& leave, toolkit::Element& owner,
              std::span<const BannerSlide> slides);

/// One thing that a banner shows. Nothing of it is seen before its reveal, and each reveal begins
/// anew, whatever ran before.
class BannerBody : public VisualElementWithSubscriptions {
public:
    /// In the place of what was there.
    virtual void SetData(const BannerData& data) = 0;
    MarbolenTween::Sequence Show(bool skip = false);
    MarbolenTween::Sequence Hide(bool skip = false);

protected:
    explicit BannerBody(std::span<const BannerSlide> slides) : _slides(slides) {}

    void Bind() override { ShowParts(_isShown); }
    // What moves. The base's move the slides.
    virtual void AddReveal(engine::Sequence& reveal) { ui::AddReveal(reveal, *this, _slides); }
    virtual void AddLeave(engine::Sequence& leave) { ui::AddLeave(leave, *this, _slides); }

private:
    void ShowParts(bool shown);

    const std::span<const BannerSlide> _slides;
    bool _isShown = false;
    Animation _animShowHide{*this};
};

}  // namespace ui
