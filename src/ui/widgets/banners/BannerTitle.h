#pragma once

#include "ui/widgets/banners/BannerBody.h"

namespace ui {

/// How a title comes: with a pop, with a flash of colours, or by falling.
enum class BannerMood { Plain, Win, Loss };

/// A banner's big words, in the label "title" and its coloured copies "title-red" and "title-blue",
/// and a line above them, in "sub-title".
class BannerTitle final : public BannerBody {
public:
    BannerTitle();

    BannerMood Mood = BannerMood::Plain;

    /// A win and a loss are told by one word.
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
    void AddLeave(engine::Sequence& leave) override;
};

/// The picture beside it, which spins in: "icon-holder" with the `TrovImage` "icon-asset".
class BannerIcon final : public BannerBody {
public:
    BannerIcon();
    void SetData(const BannerData& data) override;

protected:
    void AddReveal(engine::Sequence& reveal) override;
    void AddLeave(engine::Sequence& leave) override;
};

}  // namespace ui
