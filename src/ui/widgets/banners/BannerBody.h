#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/banners/BannerData.h"

namespace ui {

/// A part that slides into its place from below or above.
struct BannerSlide {
    const char* Part;
    float From;  ///< the offset at which it starts; positive is below
    float At;    ///< the time at which it starts, in seconds
};

// Parts that don't exist are skipped.
void AddReveal(engine::Sequence& reveal, toolkit::Element& owner,
               std::span<const BannerSlide> slides);
void AddLeave(engine::Sequence& leave, toolkit::Element& owner,
              std::span<const BannerSlide> slides);

/// One kind of content of a banner. It is invisible until it is revealed, and each reveal starts
/// from the beginning, whatever was playing before.
class BannerBody : public VisualElementWithSubscriptions {
public:
    /// Replaces the previous content.
    virtual void SetData(const BannerData& data) = 0;
    MarbolenTween::Sequence Show(bool skip = false);
    MarbolenTween::Sequence Hide(bool skip = false);

protected:
    explicit BannerBody(std::span<const BannerSlide> slides) : _slides(slides) {}

    void Bind() override { ShowParts(_isShown); }
    // Override these to add animations. The base class moves the slides.
    virtual void AddReveal(engine::Sequence& reveal) { ui::AddReveal(reveal, *this, _slides); }
    virtual void AddLeave(engine::Sequence& leave) { ui::AddLeave(leave, *this, _slides); }

private:
    void ShowParts(bool shown);

    const std::span<const BannerSlide> _slides;
    bool _isShown = false;
    Animation _animShowHide{*this};
};

}  // namespace ui
