/*
 * Shows a hero's pages in a side menu and lets swipes replace the screen with that of a
 * neighbouring hero. `Bind` fills the menu, follows the loading status of the hero's model, and
 * turns swipes on if the layout has a footer and there is a carousel. A swipe runs from pointer
 * down through `EndSwipe` to `ShowNeighbour`, which builds new data and replaces the screen. The
 * chosen page is kept in the shared `HeroInfoScreenData`, where both the loader and the next
 * screen find it.
 */
#include "screens/herodetails/HeroInfoScreen.h"

#include <algorithm>

#include "heroes/schemas/Characters.h"
#include "norvu_ui/assets/screens/common/presentables/screens.pb.h"
#include "screens/herodetails/HeroDetailsPage.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "toolkit/core/Panel.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/ScreenUtils.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

using toolkit::Phase;

namespace {

constexpr const char* Footer = "hero-info-screen__footer";
constexpr Text SwipeLeft{"ID_SCREENS_HERO_DETAILS_SWIPE_LEFT"};
constexpr Text SwipeRight{"ID_SCREENS_HERO_DETAILS_SWIPE_RIGHT"};
constexpr float SwipeMinDistanceFraction = 0.125f;  // of the panel's width
// A swipe has to be at least this many times as long sideways as it is up or down.
constexpr float SwipeHorizontalDominance = 1.5f;

std::string NameOf(const heroes::ICharacterPtr& hero) {
    return trov::assets::characters::common::Name(*hero->Template());
}

}  // namespace

HeroInfoScreenData::HeroInfoScreenData(heroes::ICharacterPtr hero,
                                       std::vector<SideMenuItemData> pages, bool isPreview)
    : Hero(std::move(hero)), Pages(std::move(pages)), IsPreview(isPreview) {
    BgType = TrovBackgroundType::EMPTY_DETAIL;
    const auto header = std::make_shared<TrovHeaderData>(
        TrovHeaderState::SHOW_BACK,
        isPreview ? ResourceBarState::Hidden : ResourceBarState::Currencies);
    // Reads the member `Hero`, because the parameter `hero` has been moved from by now. Data
    // without a hero gets a general title.
    header->Title = Hero ? HeroDetailsPageContent::GetHeroDetailsTitle(*Hero->Template())
                         : "ID_COMMON_TITLES_BASE_HERO_DETAILS";
    HeaderData = header;
}

// With an unknown name, `PageIndex` stays as it is, so the first page is shown by default.
void HeroInfoScreenData::ChoosePage(const std::string& name) {
    const auto page = std::ranges::find(Pages, name, &SideMenuItemData::Name);
    if (page != Pages.end()) PageIndex = static_cast<int>(page - Pages.begin());
}

void HeroInfoScreen::Open(const std::shared_ptr<HeroInfoScreenData>& data) {
    // Needs data with a hero, although the constructor of `HeroInfoScreenData` also accepts none.
    ShowOnStage(*data->Hero, TrovHeroDetailsMessage::HeroDetailsType::OnOverview);
    ScreenManager::Instance()->ShowScreen<HeroInfoScreen>(data);
}

void HeroInfoScreen::Bind() {
    auto& menu = MustQ<SideMenu>(*this);
    menu.SetData(Data()->Pages);
    menu.SetInitialHighlightIndex(Data()->PageIndex);
    // Pages differ in whether they show the hero, so a change of page can show or hide the loader
    // even if the loading status stays the same.
    menu.MenuSelectionCallback = [this](int index) {
        Data()->PageIndex = index;
        ShowLoader();
    };
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::SelectHeroModelStatus)
                 .Subscribe([this](const std::optional<HeroModelStatusUpdate>& model) {
                     _isLoadingModel = model && model->Status == HeroModelStatus::Loading;
                     ShowLoader();
                 }));
    // The config decides which classes the screen gets. The footer's class among them means that
    // there is room for the swipe hints, and without it swipes stay off even with a carousel.
    const auto classes =
        ScreenUtils::ApplyConfigClassesToVisualElement("HeroInfoScreen", "", *this);
    const bool hasFooter =
        std::ranges::any_of(classes, [](const auto& added) { return added.name() == Footer; });
    if (hasFooter && !Data()->Carousel.empty()) FollowSwipes();
}

void HeroInfoScreen::ShowLoader() {
    const auto& pages = Data()->Pages;
    // The result is null if there are no pages or the page has another type of context, and then
    // the loader stays hidden.
    const auto* const page = pages.empty() ? nullptr
                                           : dynamic_cast<const HeroDetailsPageContent*>(
                                                 pages[Data()->PageIndex].ContentContext.get());
    const bool showsHero =
        page && page->OnStage != HeroDetailsPageContent::Stage::OnAbilitiesPageSet;
    SetVisible(Q("hero-info-screen__loader"), _isLoadingModel && showsHero);
}

void HeroInfoScreen::OnDestroy() {
    if (Data()->IsPreview) {
        GameUIManager::SendUIMessage(
            TrovHeroPreviewMessage(TrovHeroPreviewMessage::HeroPreviewType::OnHeroPreviewHide));
    }
}

void HeroInfoScreen::FollowSwipes() {
    WriteText(*this, "hero-info-screen__footer-left",
              StringUtils::Format(SwipeLeft, NameOf(Neighbour(-1))));
    WriteText(*this, "hero-info-screen__footer-right",
              StringUtils::Format(SwipeRight, NameOf(Neighbour(1))));
    Subs.Add(On<toolkit::PointerDownEvent>([this](const auto& down) {
        // Ignores further fingers while one is swiping, and any press while the model is loading.
        // A swipe therefore can't start before the hero is there.
        if (_swipe || _isLoadingModel) return;
        _swipe = down.PointerId;
        _swipeStart = down.Position;
    }));
    // Listen in the trickle phase, before a button can stop these events.
    Subs.Add(On<toolkit::PointerUpEvent>([this](auto& up) { EndSwipe(up); }, Phase::Trickle));
    Subs.Add(On<toolkit::PointerCancelEvent>(
        [this](const auto& lost) {
            if (_swipe == lost.PointerId) _swipe.reset();
        },
        Phase::Trickle));
}

// On a panel 1280 wide, a swipe needs at least 160 sideways. A move by (-200, 100) needs max(160,
// 150) = 160 and counts, while (-200, 150) needs 225 and is ignored.
void HeroInfoScreen::EndSwipe(toolkit::PointerEvent& up) {
    if (_swipe != up.PointerId) return;
    _swipe.reset();
    const toolkit::Vector2 way = up.Position - _swipeStart;
    const float least = std::max(GetPanel()->Root().LocalBound().width * SwipeMinDistanceFraction,
                                 std::abs(way.y) * SwipeHorizontalDominance);
    if (std::abs(way.x) < least) return;
    up.StopPropagation();  // don't also press the button under the finger
    // A swipe to the left leads to the next hero, one to the right to the previous.
    ShowNeighbour(way.x < 0 ? 1 : -1);
}

const heroes::ICharacterPtr& HeroInfoScreen::Neighbour(int offset) const {
    const auto& heroes = Data()->Carousel;
    const auto at = std::ranges::find(heroes, Data()->Hero->ID(), &heroes::ICharacter::ID);
    const auto count = std::ssize(heroes);
    // Adding `count` keeps the left side of `%` from being negative: from the first of three
    // heroes, offset -1 gives (0 - 1 + 3) % 3 = 2. This holds for offsets down to `-count` and
    // needs a carousel that isn't empty and contains the hero.
    return heroes[(at - heroes.begin() + offset + count) % count];
}

void HeroInfoScreen::ShowNeighbour(int offset) {
    // The flag stays set, so a second swipe during the change to the next hero has no effect.
    if (std::exchange(_isLeaving, true)) return;
    const auto next = HeroInfoDataBuilder::BuildHeroDetails(Neighbour(offset), Data()->Carousel);
    // Keeps the player on the same page. The index carries over because the details pages of both
    // heroes come from the same table.
    next->PageIndex = Data()->PageIndex;
    ScreenManager::Instance()->ReplaceScreen("HeroInfoScreen", next);
}

}  // namespace ui
