#pragma once

#include "ui/widgets/banners/BannerBody.h"

namespace ui {

/// How a title appears: with a pop, with a flash of colors, or by falling.
enum class BannerMood { Plain, Win, Loss };

/// A banner's large title, in the label "title" and its colored copies "title-red" and
/// "title-blue", with a line above it in "sub-title".
class BannerTitle final : public BannerBody {
public:
    BannerTitle();

    BannerMood Mood = BannerMood::Plain;

    /// Wins and losses only show the title.
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
    void AddLeave(engine::Sequence& leave) override;
};

/// The icon beside the title, which spins in: "icon-holder" with the `TrovImage` "icon-asset".
class BannerIcon final : public BannerBody {
public:
    BannerIcon();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
    void AddLeave(engine::Sequence& leave) override;
};

}  // namespace ui
