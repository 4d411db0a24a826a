/*
 * Presents the result of a summon as a row of hero tiles. Bind sets up the buttons, follows the
 * guarantee progress and creates the tiles, which start their own animations at once. ShowSequence
 * moves in the frame around them, starts the music and finally releases the toasts that were held
 * during the summon. HideSequence takes everything away in turn, and Dispose lets go of the
 * SummonUnderWay in the screen data.
 */
#include "screens/summon/GachaSummaryScreen.h"

#include <algorithm>

#include "engine/audio/AudioEngine.h"
#include "screens/summon/GachaGuaranteedProgress.h"
#include "screens/summon/GachaSummaryLegend.h"
#include "screens/summon/GachaUtil.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

namespace {

using engine::Ease;

constexpr float HeaderHidden = -36, FooterHidden = -88, TilesApart = 0.2f;

}  // namespace

GachaSummaryScreenData::GachaSummaryScreenData(GachaOpenDataPtr openData, SummonPtr summon)
    : OpenData(std::move(openData)), Summon(std::move(summon)) {
    HeaderTitle = GachaLocalization::ID_COMMON_TITLES_BASE_SUMMONS;
    HeaderState = TrovHeaderState::HIDDEN;
    BgType = TrovBackgroundType::GACHA_REGULAR;
}

void GachaSummaryScreen::Bind() {
    if (!Data()) return;
    engine::AudioEngine::SetParameterByName("GachaPullMusic", 1, true);
    GameUIManager::SendUIMessage(TrovSummonSwitchStage());
    // The callback is stored in the screen data, which can outlive this screen, hence WhileAlive.
    Data()->OnBackOverride = WhileAlive(*this, [this] { GoBackToGachaScreen(); });
    auto& buttons = MustQ<StandardButtonRow>(*this);
    // Bind may run again on the same row, and without this the buttons would pile up.
    buttons.ClearButtons();
    buttons.AddButton(StandardButtonStyle::Secondary, CommonStrings::BackText,
                      [this] { GoBackToGachaScreen(); });
    buttons.AddButton(StandardButtonStyle::Primary,
                      GachaLocalization::ID_SCREENS_SUMMONS_BASE_OPEN_SUMMON_AGAIN,
                      [this] { GachaUtil::SummonAgain(*this, *Data()->OpenData, 0.45f); });
    if (const auto* const summoning = GameUIManager::ManagerOfType<heroes::SummoningManager>()) {
        // A subscription instead of a single read, so the progress follows later changes of this
        // summon. The switch to the main thread is needed because the handler changes elements.
        Subs.Add(summoning->ObserveSummonById(Data()->Summon->i_d())
                     .ObserveOnMainThread()
                     .Subscribe([this](const heroes::SummoningManager::SummonPtr& summon) {
                         MustQ<GachaGuaranteedProgress>(*this).SetData(*summon);
                     }));
    }
    CreateLegendTiles();
}

void GachaSummaryScreen::CreateLegendTiles() {
    Element& list = MustQ(*this, "heroes-list");
    // `_tiles` has plain pointers to elements inside the list, so both must be emptied together.
    list.Clear();
    _tiles.clear();
    for (const GachaOpenHeroPage& page : Data()->OpenData->GachaOpenPages) {
        Element& instance = AddInstance(list, "GachaSummaryLegend");
        instance.AddClass("summary-legend");
        auto& tile = MustQ<GachaSummaryLegend>(instance);
        tile.SetData(page);
        // Each tile starts 0.2 later than the one before it: the first gets a delay of 0, the
        // second 0.2 and the fourth 0.6. SetData comes first because Show reads the hero.
        tile.Show(TilesApart * static_cast<float>(_tiles.size()));
        _tiles.push_back(&tile);
    }
}

std::shared_ptr<engine::Sequence> GachaSummaryScreen::ShowSequence(Callback done, Direction) {
    using namespace MarbolenTween;
    // The previous screen may have handed its SummonUnderWay over in the data. If not, a new one
    // is created, as the music depends on it.
    if (!Data()->UnderWay) Data()->UnderWay = std::make_unique<SummonUnderWay>();
    Data()->UnderWay->PlayMusic();
    Element &progress = MustQ<GachaGuaranteedProgress>(*this),
            &buttons = MustQ<StandardButtonRow>(*this);
    const Sequence sequence = _animShowHide.Begin();
    // The progress and the buttons begin later than the header, so they need their start values
    // before their own tweens run.
    sequence->FillsBackwards = true;
    sequence->Insert(0, TopFromTo(MustQ(*this, "gacha-summary-header"), HeaderHidden, -8, 0.4f));
    sequence->Insert(0, BottomFromTo(MustQ(*this, "footer-bg"), FooterHidden, -8, 0.4f));
    sequence->Insert(0.2f, RightFromTo(progress, 100, 0, 0.4f, Ease::OutCirc, 0, {}, true));
    sequence->Insert(0.45f, ScaleFromTo(buttons, 0.4f, 0.25f, 1, Ease::OutBack));
    sequence->Insert(0.45f, FadeFromTo(buttons, 0, 1, 0.2f));
    sequence->OnComplete = [this, done = std::move(done)] {
        // Toasts are let through once the frame has arrived. The pointer is checked again because
        // Dispose may have cleared it in the meantime.
        if (Data()->UnderWay) Data()->UnderWay->HoldToasts(false);
        if (done) done();
    };
    return sequence;
}

std::shared_ptr<engine::Sequence> GachaSummaryScreen::HideSequence(Callback done, Direction) {
    using namespace MarbolenTween;
    Element& buttons = MustQ<StandardButtonRow>(*this);
    const Sequence sequence = _animShowHide.Begin();
    const auto vanish = [&](float at, Element& element) {
        sequence->Insert(at, Scale(element, 1.25f, 0.2f, Ease::InBack));
        sequence->Insert(at, Fade(element, 0, 0.2f, Ease::InCirc));
    };
    vanish(0, buttons);
    float at = 0.1f;
    sequence->Insert(
        at, Right(MustQ<GachaGuaranteedProgress>(*this), 100, 0.2f, Ease::InCirc, 0, {}, true));
    // The tiles leave 0.05 seconds apart, and `at` carries on to the header and footer. With ten
    // tiles they start from 0.1 to 0.55, and the header and footer follow at 0.6.
    for (GachaSummaryLegend* const tile : _tiles) {
        vanish(at, *tile);
        at += 0.05f;
    }
    sequence->Insert(at,
                     Top(MustQ(*this, "gacha-summary-header"), HeaderHidden, 0.2f, Ease::InCirc));
    sequence->Insert(at, Bottom(MustQ(*this, "footer-bg"), FooterHidden, 0.2f, Ease::InCirc));
    sequence->OnComplete = std::move(done);
    return sequence;
}

void GachaSummaryScreen::GoBackToGachaScreen() {
    const auto leave = GachaUtil::GoToSummons;
    // If there is an overflow to report, the modal receives `leave` to continue with. Otherwise
    // the player leaves at once. Both the button and the back override come through here.
    if (!GachaUtil::TryShowOverflowModal(*Data()->OpenData, leave)) leave();
}

void GachaSummaryScreen::Dispose() {
    // Cleared here because the screen data may live longer than the screen. The check is needed
    // since a screen can be disposed of without data, just as Bind accepts none.
    if (Data()) Data()->UnderWay = nullptr;
    Screen::Dispose();
}

}  // namespace ui
