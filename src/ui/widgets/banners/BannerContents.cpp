/*
 * Fills and animates the banners that are screens on a `ScreenBanner`. OnInit copies the screen
 * data into labels found by name and sets a class when a text is empty, so that the style can
 * react to the gap. Reveals and leaves begin with the slides listed here, and the banners for
 * ranks and stats add their own steps. Those two also contain a `BannerBase`: they hand it their
 * own data and insert its sequences into theirs at time 0, so that both move as one.
 */
#include "ui/widgets/banners/BannerContents.h"

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

using engine::Ease;

namespace {

constexpr BannerSlide TitleSlides[] = {{"title-banner__subtitle", -30, 0},
                                       {"title-banner__title", -30, 0.1f}};
// The title comes from above while the description and the buttons come from below, so the parts
// close in on each other.
constexpr BannerSlide BaseSlides[] = {{"banner-base__description", 30, 0},
                                      {"banner-base__title", -30, 0.1f},
                                      {"banner-base__buttons", 12, 0.1f}};
constexpr BannerSlide RankSlides[] = {{"rank-up-banner__rank-container", -30, 0.25f},
                                      {"rank-up-banner__description", 30, 0.25f}};
constexpr BannerSlide StatsSlides[] = {{"stat-container", -100, 0.1f}};

// Searches the overlays for the one that contains the part and returns as soon as it is closed, so
// the loop doesn't go on over a list that closing may have changed. Without a screen manager, or
// when the part is in no overlay, nothing happens.
void CloseOverlayOf(const toolkit::Element& part) {
    auto* const screens = ScreenManager::Instance();
    if (!screens) return;
    for (const auto& overlay : screens->OverlayScreens()) {
        if (overlay->Contains(part)) return screens->CloseOverlay(*overlay);
    }
}

}  // namespace

TitleBanner::TitleBanner() : BannerContent(TitleSlides) {}

void TitleBanner::OnInit() {
    WriteText(*this, "title-banner__title", Data()->Title);
    WriteText(*this, "title-banner__subtitle", Data()->Subtitle);
    EnableClass("title-banner--no-subtitle", Data()->Subtitle.empty());
}

BannerBase::BannerBase() : BannerContent(BaseSlides) {}

// The buttons are cleared so that they don't pile up when the banner is initialized again. A
// continue button therefore has to be added after this has run.
void BannerBase::OnInit() {
    if (auto* const buttons = Q<StandardButtonRow>()) buttons->ClearButtons();
    SetTitle(Data()->Title);
    SetDescription(Data()->Description);
}

void BannerBase::SetTitle(const std::string& title) {
    WriteText(*this, "banner-base__title", title);
    EnableClass("banner-base--no-title", title.empty());
}

void BannerBase::SetDescription(const std::string& description) {
    WriteText(*this, "banner-base__description", description);
    EnableClass("banner-base--no-description", description.empty());
}

void BannerBase::AddContinueButton() {
    if (auto* const buttons = Q<StandardButtonRow>()) {
        buttons->AddButton(StandardButtonStyle::Primary, CommonStrings::ContinueText,
                           [this] { CloseOverlayOf(*this); });
    }
}

void BannerBase::DeclareAttributes(toolkit::Attributes& attributes) const {
    Screen::DeclareAttributes(attributes);
    attributes.Add("title", &BannerBase::SetTitle);
    attributes.Add("description", &BannerBase::SetDescription);
}

RankUpBannerData::RankUpBannerData() : BannerBaseScreenData("RankUpBanner") {
    Title = CommonStrings::RankUpText;
}

RankUpBanner::RankUpBanner() : BannerContent(RankSlides) {}

void RankUpBanner::OnInit() {
    auto& base = MustQ<BannerBase>(*this);
    // The data is also a `BannerBaseScreenData`, so the inner banner takes its title and
    // description from the same object.
    base.Setup("", Data(), true);
    base.AddContinueButton();
    const RankUpBannerData& data = *Data();
    WriteText(*this, "rank-up-banner__description",
              StringUtils::Format(BannerStrings::MaxLevelDesc, data.LevelCap));
    WriteText(*this, "rank-up-banner__previous-rank",
              StringUtils::Format(BannerStrings::RankNum, data.PreviousRank));
    WriteText(*this, "rank-up-banner__new-rank",
              StringUtils::Format(BannerStrings::RankNum, data.NewRank));
}

void RankUpBanner::AddReveal(engine::Sequence& reveal) {
    using namespace MarbolenTween;
    BannerContent::AddReveal(reveal);
    reveal.Insert(0, Q<BannerBase>()->ShowSequence({}, {}));
    for (const auto& [part, at] : {std::pair("rank-up-banner__arrow", 0.45f),
                                   std::pair("rank-up-banner__new-rank", 0.55f)}) {
        Element* const found = Q(part);
        if (!found) continue;
        // Hidden right away because the fade starts later; otherwise the arrow would be seen for
        // 0.45 s before it slides in. It is opaque at 0.55 s, just when the new rank starts, and
        // comes to rest at 0.7 s.
        found->InlineStyle().SetOpacity(0);
        reveal.Insert(at, PosXFromTo(*found, -30, 0, 0.25f, Ease::OutBack));
        reveal.Insert(at, FadeFromTo(*found, 0, 1, 0.1f));
    }
}

void RankUpBanner::AddLeave(engine::Sequence& leave) {
    BannerContent::AddLeave(leave);
    leave.Insert(0, Q<BannerBase>()->HideSequence({}, {}));
}

UpgradeStatsBanner::UpgradeStatsBanner() : BannerContent(StatsSlides) {}

void UpgradeStatsBanner::OnInit() {
    auto& base = MustQ<BannerBase>(*this);
    base.Setup("", Data(), true);
    base.AddContinueButton();
    ShowStats(Q("stat-container"), Data()->UpgradeStatsList);
}

void UpgradeStatsBanner::AddReveal(engine::Sequence& reveal) {
    BannerContent::AddReveal(reveal);
    reveal.Insert(0, Q<BannerBase>()->ShowSequence({}, {}));
    // The container starts to slide at 0.1 s, so the stats follow 0.2 s behind it.
    reveal.Insert(0.3f, RevealStats(Q("stat-container")));
}

void UpgradeStatsBanner::AddLeave(engine::Sequence& leave) {
    BannerContent::AddLeave(leave);
    leave.Insert(0, Q<BannerBase>()->HideSequence({}, {}));
}

}  // namespace ui
