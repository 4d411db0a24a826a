#pragma once

#include "ui/widgets/banners/BannerBody.h"
#include "ui/widgets/banners/ScreenBanner.h"

namespace ui {

/// Base class of the screens that are shown on a `ScreenBanner`. `T` derives from
/// `ScreenBannerData`.
template <class T>
class BannerContent : public Screen<T> {
public:
    using Callback = ScreenBase::Callback;
    using Direction = ScreenBase::Direction;
    using Sequence = std::shared_ptr<engine::Sequence>;

    Sequence ShowSequence(Callback done, Direction) override {
        const Sequence show = _animShowHide.Begin();
        AddReveal(*show);
        show->OnComplete = std::move(done);
        return show;
    }
    Sequence HideSequence(Callback done, Direction) override {
        const Sequence hide = _animShowHide.Begin();
        AddLeave(*hide);
        hide->OnComplete = std::move(done);
        return hide;
    }

protected:
    explicit BannerContent(std::span<const BannerSlide> slides) : _slides(slides) {}
    // Override these to add animations. The base class moves the slides.
    virtual void AddReveal(engine::Sequence& reveal) { ui::AddReveal(reveal, *this, _slides); }
    virtual void AddLeave(engine::Sequence& leave) { ui::AddLeave(leave, *this, _slides); }

private:
    const std::span<const BannerSlide> _slides;
    Animation _animShowHide{*this};
};

struct TitleBannerScreenData : ScreenBannerData {
    explicit TitleBannerScreenData(std::string title = {}, std::string subtitle = {})
        : ScreenBannerData("TitleBanner"), Title(std::move(title)), Subtitle(std::move(subtitle)) {}
    std::string Title, Subtitle;
};

/// A large title with a line below: "title-banner__title" and "title-banner__subtitle".
class TitleBanner final : public BannerContent<TitleBannerScreenData> {
public:
    TitleBanner();

protected:
    void OnInit() override;
};

struct BannerBaseScreenData : ScreenBannerData {
    using ScreenBannerData::ScreenBannerData;
    std::string Title, Description;
};

/// A title, a description and buttons: the labels "banner-base__title" and
/// "banner-base__description" and a `StandardButtonRow`. It is used alone, or as a part of the
/// banners below.
class BannerBase final : public BannerContent<BannerBaseScreenData> {
public:
    BannerBase();

    void SetTitle(const std::string& title);
    void SetDescription(const std::string& description);
    /// Adds a button that closes the overlay containing this banner.
    void AddContinueButton();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnInit() override;
};

struct RankUpBannerData : BannerBaseScreenData {
    RankUpBannerData();
    int PreviousRank = 0, NewRank = 0, LevelCap = 0;
};

/// Shows a hero's new rank beside the previous one, below a `BannerBase`.
class RankUpBanner final : public BannerContent<RankUpBannerData> {
public:
    RankUpBanner();

protected:
    void OnInit() override;
    void AddReveal(engine::Sequence& reveal) override;
    void AddLeave(engine::Sequence& leave) override;
};

struct UpgradeStatsBannerScreenData : BannerBaseScreenData {
    explicit UpgradeStatsBannerScreenData(std::vector<StatDeltaData> stats = {})
        : BannerBaseScreenData("UpgradeStatsBanner"), UpgradeStatsList(std::move(stats)) {}
    std::vector<StatDeltaData> UpgradeStatsList;
};

/// Shows how stats have increased, in "stat-container", with a `BannerBase`.
class UpgradeStatsBanner final : public BannerContent<UpgradeStatsBannerScreenData> {
public:
    UpgradeStatsBanner();

protected:
    void OnInit() override;
    void AddReveal(engine::Sequence& reveal) override;
    void AddLeave(engine::Sequence& leave) override;
};

}  // namespace ui
