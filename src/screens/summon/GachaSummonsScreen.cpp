/*
 * Lets the player start a summon by dragging a cube into the chest of the stage. Bind creates the
 * cubes, Show loads the stage, and ComeIn moves everything in before the cubes can be touched. A
 * drag ends in SnapBack or in Drop, from where the path leads through Summon and Summoned to the
 * build-up and to Reveal, which opens the next screen. GiveBack returns to the state before the
 * drop if the summon fails. `_dragged` and `_isSummoning` mark the phases in which the player
 * can't leave.
 */
#include "screens/summon/GachaSummonsScreen.h"

#include <algorithm>

#include "economy/brokerage/BrokerageManager.h"
#include "economy/inventory/InventoryManager.h"
#include "engine/audio/AudioEngine.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/services/HapticsUtil.h"
#include "platform/assets/StandardPresentables.h"
#include "screens/boot/DownloadProgressBar.h"
#include "screens/summon/GachaStage.h"
#include "screens/summon/GachaUtil.h"
#include "toolkit/core/Panel.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/ButtonIcon.h"

namespace ui {

namespace {

using namespace GachaStage;
using engine::Ease;
using engine::AudioEngine::PlayAudioEvent, engine::AudioEngine::SetParameterByName,
    engine::AudioEngine::StopAudioEvent;
using toolkit::Vector2;

constexpr const char* Ambience = "event:/Sfx/_Gacha/Gacha_Ambience_Loop";

// How the wall changes while a cube approaches the chest.
constexpr float WallGrowth = 4.5f, WallSinks = -20, WallShakes = 4;
// Limits the sideways shift of the wall's second layer. The smoothing time is shared with the
// scale of the wall.
constexpr float FarthestParallax = 0.25f, ParallaxSmoothTime = 0.1f;

/// How the rarity of the best hero is announced.
struct Announcement {
    ui::Rarity Rarity;
    const char *Sound, *Timeline;
};
// Searched from the top, so T5 must stand before T3, and T1 must come last because it matches any
// summon.
constexpr Announcement Announcements[] = {
    {Rarity::T5, "event:/Sfx/_Gacha/Gacha_WallRevealBuildup_Orange_Omega_Lvl3",
     GachaStagePaths::TIMELINE_OPEN_CRYSTAL_LEGENDARY},
    {Rarity::T3, "event:/Sfx/_Gacha/Gacha_WallRevealBuildup_Blue_Alpha_Lvl2",
     GachaStagePaths::TIMELINE_OPEN_CRYSTAL_RARE},
    {Rarity::T1, "event:/Sfx/_Gacha/Gacha_WallRevealBuildup_Purple_Minion_Lvl1",
     GachaStagePaths::TIMELINE_OPEN_CRYSTAL_COMMON}};

std::string TitleOf(const heroes::SummonWithState::Summon& summon) {
    return Name(summon.presentable());
}

// Heroes of rarity T1, T3 and T1 fail the T5 entry and match T3. The T1 entry matches without
// looking at the heroes, so the search finds something even if there are no pages. The returned
// reference points into a constant table and may be kept by callbacks.
const Announcement& AnnouncementOf(const GachaOpenData& heroes) {
    return *std::ranges::find_if(Announcements, [&](const Announcement& one) {
        return one.Rarity == Rarity::T1 ||
               std::ranges::any_of(heroes.GachaOpenPages, [&](const GachaOpenHeroPage& page) {
                   return page.HeroData.HeroRarity == one.Rarity;
               });
    });
}

/// The elements around the cubes, with their positions when shown and hidden.
struct ChromePart {
    const char* Name;
    bool IsAtTop;
    float Shown, Hidden;
    float ComesAt, ShowsAt, HidesAt;  // seconds: at first, after a drag, and when hiding
};
// The parts follow one another from the outside in: after a drag the header starts at 0, its
// background at 0.1 and the title at 0.2. When hiding, the order is reversed, and the title goes
// first.
constexpr ChromePart Chrome[] = {{"gacha-summon-header", true, 0, -200, 2.05f, 0, 0.1f},
                                 {"gacha-summon-footer", false, 0, -200, 2.05f, 0, 0.1f},
                                 {"header-bg-top", true, -10, -200, 2.17f, 0.1f, 0.05f},
                                 {"header-title", true, 0, -100, 2.29f, 0.2f, 0},
                                 {"summon-type-single", false, 30, -100, 2.29f, 0.2f, 0},
                                 {"summon-type-multi", false, 30, -100, 2.29f, 0.2f, 0}};

// Measures from the edge to which the part belongs, so a negative position lies outside the screen
// at the top as well as at the bottom.
MarbolenTween::Tween Move(toolkit::Element& screen, const ChromePart& part, float to, float seconds,
                          Ease ease) {
    return (part.IsAtTop ? MarbolenTween::Top : MarbolenTween::Bottom)(MustQ(screen, part.Name), to,
                                                                       seconds, ease, 0, {}, false);
}

// Sets the same style property that Move animates, so a later Move starts from this position.
void Jump(toolkit::Element& screen, const ChromePart& part, float to) {
    auto& style = MustQ(screen, part.Name).InlineStyle();
    part.IsAtTop ? style.SetTop(toolkit::Length(to)) : style.SetBottom(toolkit::Length(to));
}

}  // namespace

void GachaSummonsScreen::Bind() {
    if (!Data()) return;
    GameUIManager::SendUIMessage(
        TrovHeroDetailsMessage(TrovHeroDetailsMessage::HeroDetailsType::OnHide));
    GameUIManager::SendUIMessage(TrovSummonSwitchStage());

    // Bind may run again, so the old cubes go first. The single cube has to be added before the
    // other, as PrepareStage passes the icons of the first and the last cube to the stage in that
    // order.
    _cubes.clear();
    AddCube(true, Data()->PricingOne);
    if (Data()->PricingTen) AddCube(false, *Data()->PricingTen);
    const bool hasTen = Data()->PricingTen.has_value();
    SetVisible(&MustQ(*this, "summon-type-multi"), hasTen);
    SetVisible(&MustQ(*this, "summon-multiple-draggable"), hasTen);

    WriteText(*this, "header-title", TitleOf(*Data()->Summon));
    WriteText(*this, "summon-banner-text-title",
              GachaLocalization::ID_SCREENS_SUMMONS_BASE_GUARANTEED_BANNER);
    WriteText(*this, "drag-hint", GachaLocalization::ID_SCREENS_SUMMONS_BASE_DRAG_HINT);
    MustQ<TrovImage>(*this, "inventory-amount-icon")
        .SetImageOrNone(Data()->PricingOne.Pricing->Icon);
    MustQFromInstance<ButtonIcon>(*this, "header-back-button").SetButtonData("left_arrow", [this] {
        Leave();
    });
    Data()->OnBackOverride = WhileAlive(*this, [this] { Leave(); });
    FollowPurse();
}

// The callbacks hold a reference to the cube. It stays valid when `_cubes` grows, because the
// vector holds pointers and the cube itself doesn't move. The cube starts disabled, and ComeIn
// enables it after the entrance.
GachaCube& GachaSummonsScreen::AddCube(bool isSingle, const SummoningPricingData& pricing) {
    GachaCube& cube = *_cubes.emplace_back(std::make_unique<GachaCube>(
        isSingle, MustQ(*this, isSingle ? "summon-one-draggable" : "summon-multiple-draggable"),
        MustQ(*this, isSingle ? "summon-type-single" : "summon-type-multi"),
        MustQ(*this, "drop-zone"), pricing));
    cube.ShowPrice();
    cube.SetEnabled(false);
    cube.Dragger.OnDragStartCallback = [this, &cube](Vector2) { DragStarted(cube); };
    cube.Dragger.OnDragMoveCallback = [this, &cube](Vector2, Vector2 pointer, Vector2 distance) {
        Dragged(cube, pointer, distance);
    };
    cube.Dragger.OnDragEndCallback = [this, &cube](Vector2) { DragEnded(cube); };
    return cube;
}

void GachaSummonsScreen::FollowPurse() {
    auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    auto* const brokerage = GameUIManager::ManagerOfType<economy::BrokerageManager>();
    // Runs again for each reported amount. Whether a cube can be paid for is asked of the
    // brokerage per cube, since the two prices differ, and the answer may come later. Without a
    // brokerage the amount is still written.
    const auto show = [this, brokerage](int64_t amount) {
        WriteText(*this, "inventory-amount-text", StringUtils::FormatNumber(amount));
        for (const auto& cube : _cubes) {
            if (!brokerage) continue;
            const auto price = std::make_shared<const economy::BrokerageList>(
                std::vector{cube->Pricing.BrokerageEntry});
            base::FireAndForget<economy::BrokerageManager::TakeResult>(
                brokerage->CanTake(price, true), {},
                WhileShown(*this, [&cube = *cube](const auto& answer) {
                    cube.ShowWhetherPaid(answer.CanTake);
                }));
        }
    };
    show(0);  // needed because items that the player never owned aren't reported below
    if (!inventory) return;
    Subs.Add(inventory->ObserveItemsPrefix(Data()->PricingOne.BrokerageEntry->ID())
                 .ObserveOnMainThread()
                 .Subscribe([show](const economy::InventoryManager::Items& items) {
                     show(items.front()->Quantity());
                 }));
}

void GachaSummonsScreen::Leave() {
    // Ignored while a cube is held or a summon is running, so neither can be cut off by the back
    // button. Code that wants to leave after a failed summon must clear `_isSummoning` first.
    if (_dragged || _isSummoning) return;
    GachaUtil::GoToSummons();
}

// Entering the stage.

void GachaSummonsScreen::Show(Callback done, Direction, bool) {
    // The scrim hides the screen while the stage loads, and the chrome waits beyond the edges.
    // ComeIn removes the one and moves in the other.
    MustQ(*this, "scrim").InlineStyle().SetOpacity(1);
    for (const ChromePart& part : Chrome) Jump(*this, part, part.Hidden);
    // Both reveal stages are requested early, as one of them will be needed soon after a drop. The
    // entrance waits for the summoning stage alone.
    GameUIManager::SendUIMessage(
        TrovSummonPreloadStage(GachaStagePaths::STAGE_REVEAL_LEGENDARY_ASSET));
    GameUIManager::SendUIMessage(TrovSummonPreloadStage(GachaStagePaths::STAGE_REVEAL_ASSET));
    GameUIManager::SendUIMessage(
        TrovSummonLoadStage(GachaStagePaths::STAGE_SUMMONING_ASSET, WhileShown(*this, [this, done] {
                                // The callback doesn't say whether loading worked, so the presence
                                // of the animator decides. On failure `done` is still called
                                // before leaving, so that the screen change under way can finish.
                                if (SummonBackgroundAnimator::Instance()) return ComeIn(done);
                                if (done) done();
                                ModalUtils::InformOfUnexpected();
                                Leave();
                            })));
    PlayAudioEvent(Ambience);
    PlayAudioEvent("event:/Sfx/_Gacha/Gacha_EnterSummons_UI");
    // Must exist before the first drop, as Summon and GiveBack use it without a check. Reveal
    // passes it on to the next screen.
    _underWay = std::make_unique<SummonUnderWay>();
}

void GachaSummonsScreen::PrepareStage() {
    // Used without a check, because Show calls ComeIn only after it has found the stage. The
    // resets below are needed as the stage may still bear the marks of an earlier summon.
    auto& stage = *SummonBackgroundAnimator::Instance();
    stage.StopParticles();
    RuneCoverage.Write(0);
    FaceCoverage.Write(0);
    BgCoverage.Write(0);
    ChestFlash.Write(0);
    WallShake.Write(0);
    WallScale.Write(WallScaleAtRest);
    stage.SetChestGlow(false);
    stage.SetEyesGlowAlpha(0);
    stage.SetRarityColor(Rarity::T1);
    // With a single cube, front and back are the same, so both icons are equal. The second cube is
    // then switched off below.
    stage.SetCubeType(_cubes.front()->Pricing.Pricing->Icon, _cubes.back()->Pricing.Pricing->Icon);
    stage.ResetCubes();
    stage.SetMultiCubeActive(_cubes.size() > 1);
    stage.EnableCamera(true);
    for (const auto& cube : _cubes) cube->StopGlowing();
}

void GachaSummonsScreen::ComeIn(Callback done) {
    using namespace MarbolenTween;
    PrepareStage();
    ScreenManager::Instance()->SetBackgroundType(TrovBackgroundType::NONE,
                                                 ScreenDirection::Forward);
    _animStage.Begin()->Insert(0, WallYOffset.FromTo(10, 0, 3, Ease::OutQuad));
    for (const auto& cube : _cubes) {
        // The resting place has to be recorded before SlideIn moves the cube, as a cube returns
        // there after a failed drag.
        cube->RecordRest();
        cube->SlideIn();
        cube->PlayIdle();
    }
    const Sequence sequence = _animShowHide.Begin();
    sequence->Insert(0.15f, Fade(MustQ(*this, "scrim"), 0, 0.45f, Ease::OutQuad));
    for (const ChromePart& part : Chrome) {
        sequence->Insert(part.ComesAt, Move(*this, part, part.Shown, 0.65f, Ease::OutCirc));
    }
    Element& back = MustQ(*this, "header-back-button");
    // The fade of the button starts at 2.41 seconds, so without this it would be visible until
    // then.
    back.InlineStyle().SetOpacity(0);
    sequence->Insert(2.41f, FadeFromTo(back, 0, 1, 0.65f));
    sequence->Insert(2.41f, ScaleFromTo(back, 0.65f, 0.15f, 1, Ease::OutBack));
    sequence->OnComplete = [this, done = std::move(done)] {
        if (done) done();
        // Cubes can be grabbed only after the entrance, so a drag can't interfere with the tweens
        // that bring in the chrome.
        EnableCubes(true);
    };
}

void GachaSummonsScreen::EnableCubes(bool enabled) {
    for (const auto& cube : _cubes) cube->SetEnabled(enabled);
}

// Dragging.

void GachaSummonsScreen::DragStarted(GachaCube& cube) {
    _dragged = &cube;
    engine::HapticsUtil::BeginRumble(0.22f);
    _hasFocusChanged = false;
    // Skip(1) drops the current state, which is reported on subscribing, so that only a real
    // change of focus during the drag sets the flag. DragEnded then refuses to drop the cube.
    _focus = engine::Device::Current().HasFocus.Skip(1).Subscribe(
        [this](bool) { _hasFocusChanged = true; });
    cube.StopMoving();
    // All cubes stop idling, but only the others are disabled and parked. This way a second finger
    // can't start another drag.
    for (const auto& other : _cubes) {
        other->StopIdle();
        if (other.get() == &cube) continue;
        other->SetEnabled(false);
        other->Park();
    }
    ShowChrome(false);

    const Vector2 chest = MustQ(*this, "drop-zone").WorldBound().Center();
    const float half = GetPanel()->Root().WorldBound().width / 2;
    // The distance at the start is the measure for Dragged, where it stands for a nearness of 0.
    _startDistance = (chest - cube.Center()).Length();
    // Chosen so that the parallax starts at 0 wherever the cube lies. On a panel 400 wide with the
    // chest in the middle, a cube at x = 100 gives (200 - 100) / 200 = 0.5, and Parallax subtracts
    // the same 0.5 again.
    _parallaxBaseline = (half - cube.Center().x) / half;
    // Speeds left over from the last drag would give the smoothing a jolt at the start.
    _parallaxVelocity = _scaleVelocity = 0;
    cube.PlayDrag();
    SetParameterByName("GachaDraggableCubeLeftRightPosition", cube.Center().x / (2 * half));
}

void GachaSummonsScreen::Dragged(GachaCube& cube, Vector2 pointer, Vector2 distance) {
    cube.FollowTo(pointer);
    Parallax(pointer);
    const float far = (MustQ(*this, "drop-zone").WorldBound().Center() - pointer).Length();
    // With a start distance of 400 and the pointer 100 away from the chest, this is 0.75. Moving
    // farther away than at the start still counts as 0.
    const float nearness = std::clamp(1 - far / _startDistance, 0.f, 1.f);
    // The scale is smoothed and trails the pointer, whereas offset and shake follow it directly. A
    // nearness of 0.75 aims at 10.2 + 4.5 * 0.75 = 13.575, with an offset of -15 and a shake of 3.
    const float scale = engine::SmoothDamp(
        WallScale.Now(), WallScaleAtRest + WallGrowth * nearness, _scaleVelocity,
        ParallaxSmoothTime, std::numeric_limits<float>::infinity(), engine::Time().delta);
    WallScale.Write(scale);
    WallYOffset.Write(WallSinks * nearness);
    WallShake.Write(WallShakes * nearness);
    if (auto* const stage = SummonBackgroundAnimator::Instance()) {
        stage->SetCubeDragSpin(true, !cube.IsSingle, nearness);
    }
    SetParameterByName("GachaVortaneIntensity", cube.Proximity());
    SetParameterByName("GachaDraggableCubeLeftRightPosition",
                       pointer.x / GetPanel()->Root().WorldBound().width);
    // The lower limit prevents a division by zero in a frame without elapsed time. A move of 10 in
    // 0.02 seconds gives a speed of 500.
    SetParameterByName("GachaDraggableCubeSpeed",
                       distance.Length() / std::max(engine::Time().delta, 0.0001f));
}

void GachaSummonsScreen::Parallax(Vector2 pointer) {
    auto* const stage = SummonBackgroundAnimator::Instance();
    // Also called for each frame of SnapBack, when the stage or its second layer may be absent.
    if (!stage || !stage->VortaneLayer2) return;
    const float half = GetPanel()->Root().WorldBound().width / 2;
    const float chest = MustQ(*this, "drop-zone").WorldBound().Center().x;
    // Grows as the pointer moves to the left of where the cube started, while moves to the right
    // are clamped to 0. In the example with the baseline 0.5, a pointer at x = 50 gives 0.75 - 0.5
    // = 0.25, and the layer heads for 0.25 * 0.25 = 0.0625.
    const float share = std::clamp((chest - pointer.x) / half - _parallaxBaseline, 0.f, 1.f);
    engine::Vector3 place = stage->VortaneLayer2->LocalPosition();
    place.x =
        engine::SmoothDamp(place.x, FarthestParallax * share, _parallaxVelocity, ParallaxSmoothTime,
                           std::numeric_limits<float>::infinity(), engine::Time().delta);
    stage->VortaneLayer2->SetLocalPosition(place);
}

void GachaSummonsScreen::DragEnded(GachaCube& cube) {
    engine::HapticsUtil::EndRumble();
    _dragged = nullptr;
    _focus.End();
    cube.StopDrag();
    cube.StopGlowing();
    // Dropping starts a payment, so it takes a release over the chest and a drag during which the
    // app kept its focus. In all other cases the cube goes home.
    if (cube.IsOverChest() && !_hasFocusChanged) return Drop(cube);
    SnapBack(cube);
}

// Ends a drag without a summon, and is also the last step of GiveBack. The wall tweens start from
// the current values, so it doesn't matter how near the cube had come.
void GachaSummonsScreen::SnapBack(GachaCube& cube) {
    ShowChrome(true);
    cube.Play("SnapBack");
    const auto stage = _animStage.Begin();
    stage->Insert(0, WallScale.To(WallScaleAtRest, 0.3f, Ease::OutBack));
    stage->Insert(0, WallYOffset.To(0, 0.3f, Ease::InOutQuad));
    stage->Insert(0, WallShake.To(0, 0.3f, Ease::InOutQuad));
    // The cube is still moving while the wall settles, so the second layer follows the cube
    // instead of the pointer.
    stage->OnUpdate = [this, &cube] { Parallax(cube.Center()); };
    for (const auto& each : _cubes) {
        each->PlayIdle();
        // Each cube can be grabbed again only when it has arrived, so a drag never starts from a
        // place in between.
        each->Return([&each = *each] {
            each.StopGlowing();
            each.SetEnabled(true);
        });
    }
}

void GachaSummonsScreen::ShowChrome(bool shown) {
    // Shares `_animShowHide` with the entrance and HideSequence. Move has a target but no start
    // value, so a part caught halfway continues from where it is.
    const auto sequence = _animShowHide.Begin();
    for (const ChromePart& part : Chrome) {
        sequence->Insert(shown ? part.ShowsAt : part.HidesAt,
                         Move(*this, part, shown ? part.Shown : part.Hidden, shown ? 0.25f : 0.15f,
                              shown ? Ease::OutCirc : Ease::InCirc));
    }
    if (!shown) PlayAudioEvent("event:/Sfx/_Gacha/Gacha_CloseSummons_UI");
}

// Summoning.

void GachaSummonsScreen::Drop(GachaCube& cube) {
    // Set before the animation, because the payment is requested only after the cube has sunk.
    // Until then this flag alone keeps the player from leaving.
    _isSummoning = true;
    EnableCubes(false);
    engine::HapticsUtil::PlayPreset(engine::HapticType::Success);
    const auto stage = _animStage.Begin();
    stage->Insert(0, WallScale.To(11, 0.15f, Ease::InCirc));
    stage->Insert(0, WallYOffset.To(0, 0.15f, Ease::InCirc));
    stage->Insert(0, WallShake.To(0, 0.3f, Ease::InOutQuad));
    // FromTo is needed here as BgCoverage can't be read.
    stage->Insert(0, BgCoverage.FromTo(0, 1, 0.15f, Ease::OutQuad));
    if (auto* const shown = SummonBackgroundAnimator::Instance()) {
        shown->SetChestGlow(true);
        shown->EnableCubeSpin(false);
    }
    cube.SinkIntoChest([this, &cube] { Summon(cube); });
}

void GachaSummonsScreen::Summon(GachaCube& cube) {
    if (auto* const stage = SummonBackgroundAnimator::Instance()) stage->ShowShockwave(true);
    GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::GachaSummonStarting));
    // From here on toasts wait. GiveBack releases them if the summon fails; otherwise they stay
    // held on the way to the next screen, and the summary releases them.
    _underWay->HoldToasts(true);
    // The first callback receives the result. The next two return the cube, the former of them
    // with a sound of its own.
    GameUIManager::SendUIMessage(TrovSummonMessage(
        Data()->Summon, cube.Pricing,
        WhileShown(*this, [this, &cube](const auto& result) { Summoned(cube, result); }),
        WhileShown(*this,
                   [this, &cube] {
                       cube.Play("Drop_CoreRequired");
                       GiveBack(cube);
                   }),
        WhileShown(*this, [this, &cube] { GiveBack(cube); }), WhileShown(*this, [this] {
            // Has to come first, as Leave does nothing while this flag is set.
            _isSummoning = false;
            Leave();
        })));
}

void GachaSummonsScreen::GiveBack(GachaCube& cube) {
    // The flag is taken and cleared in one step, so a second answer has no effect. The same holds
    // for an answer after HideSequence, which clears the flag so that no cube snaps back on a
    // screen that is going away.
    if (!std::exchange(_isSummoning, false)) return;
    _underWay->HoldToasts(false);
    if (auto* const stage = SummonBackgroundAnimator::Instance()) {
        stage->SetChestGlow(false);
        stage->EnableCubeSpin(true);
        stage->ShowShockwave(false);
    }
    BgCoverage.Write(0);
    SnapBack(cube);
}

void GachaSummonsScreen::Summoned(GachaCube& cube, const economy::ExchangeResultPtr& result) {
    const auto heroes = result ? GachaUtil::ExchangeResultToGachaOpenData(result) : nullptr;
    // Covers both a missing result and one that can't be converted into heroes. Either way the
    // player is informed and gets the cube back.
    if (!heroes) {
        ModalUtils::InformOfUnexpected();
        return GiveBack(cube);
    }
    GachaUtil::DumpLedgerEntries(*result);
    cube.Play("Drop");
    const Announcement& announced = AnnouncementOf(*heroes);
    PlayAudioEvent(announced.Sound);
    // Cleared before the request, in case the answer arrives at once. The second callback supplies
    // a handle to the download and the time from which ShowDownload counts.
    _areHeroesDownloaded = false;
    GameUIManager::SendUIMessage(TrovSummonDownloadCharacters(
        result, WhileShown(*this, [this] { _areHeroesDownloaded = true; }),
        WhileShown(*this, [this](const DownloadProgressBarUpdater::Handle& download) {
            _download = download;
            _downloadsSince = engine::Time().time;
        })));
    GameUIManager::SendUIMessage(TrovSummonSwitchStage(GachaStagePaths::STAGE_SUMMONING_ASSET));
    // Created now, while the cube with its pricing is at hand, and kept alive by the callback
    // until the build-up has ended.
    const auto next = std::make_shared<GachaOpenScreenData>(Data()->Summon, cube.Pricing, heroes,
                                                            Data()->ExclusiveSpecialMoveIds);
    // The build-up depends on the rarity and learns through IsReady whether the heroes have been
    // downloaded. The progress bar can appear while it waits and is removed for the finale. When
    // it has ended, Reveal plays the timeline of the best rarity.
    _buildUp.Begin(
        announced.Rarity,
        {.IsReady = [this] { return _areHeroesDownloaded; },
         .OnWaiting = [this] { ShowDownload(); },
         .OnFinale = [this] { HideDownload(); },
         .OnFlash =
             [this] { MarbolenTween::Fade(MustQ(*this, "flash-scrim"), 1, 0.18f, Ease::OutExpo); },
         .OnEnded = [this, next, &announced] { Reveal(next, announced.Timeline); }});
}

void GachaSummonsScreen::ShowDownload() {
    constexpr float waitsFor = 2;
    // The bar appears once, and only if the download takes 2 seconds or longer: with a handle
    // received at 10.0 it comes no earlier than 12.0. Quick downloads therefore don't make it
    // flash up.
    if (_progress || !_download || engine::Time().time < _downloadsSince + waitsFor) return;
    const auto data = std::make_shared<DownloadProgressBarData>();
    Element& holder = MustQ(*this, "summon-download-progress");
    MustQ<DownloadProgressBar>(holder).SetDataSource(data);
    // The updater and the bar share `data`, which is how progress gets from the handle to the
    // screen.
    _progress = std::make_unique<DownloadProgressBarUpdater>(data, _download);
    SetVisible(&holder, true);
    MarbolenTween::FadeFromTo(holder, 0, 1, 0.2f);
}

void GachaSummonsScreen::HideDownload() {
    _progress = nullptr;
    // Without the handle ShowDownload does nothing, so a late call can't bring the bar back.
    _download = nullptr;
    SetVisible(&MustQ(*this, "summon-download-progress"), false);
}

void GachaSummonsScreen::Reveal(std::shared_ptr<GachaOpenScreenData> data, const char* timeline) {
    if (auto* const stage = SummonBackgroundAnimator::Instance()) {
        stage->ResetAllCubeRimOcclusion();
        stage->ResetCubeScale();
    }
    GameUIManager::SendUIMessage(TrovSummonPlayTimeline(timeline, WhileShown(*this, [this, data] {
                                                            // Must be set before ShowScreen, because
                                                            // HideSequence reads it to leave the chrome and the
                                                            // stage as they are for the next screen.
                                                            _hasHeroes = true;
                                                            // Moved before the next screen is shown, so that it
                                                            // finds the object in its data. Dispose of this
                                                            // screen then has nothing left to end.
                                                            data->UnderWay = std::move(_underWay);
                                                            ScreenManager::Instance()->ShowScreen(
                                                                "GachaOpenScreen", data);
                                                        })));
}

std::shared_ptr<engine::Sequence> GachaSummonsScreen::HideSequence(Callback done, Direction) {
    // From now on neither a touch nor an answer may start another animation.
    _isSummoning = false;
    EnableCubes(false);
    for (const auto& cube : _cubes) {
        cube->Dragger.CancelDrag();
        cube->StopMoving();
    }
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = [this, done = std::move(done)] {
        for (const auto& cube : _cubes) cube->StopGlowing();
        // Without heroes the player is going back, and the summoning stage is no longer needed.
        // After a summon the next screen takes over the stage.
        if (!_hasHeroes) GameUIManager::SendUIMessage(TrovSummonSwitchStage());
        if (done) done();
    };
    if (!_hasHeroes) {
        for (const ChromePart& part : Chrome) {
            sequence->Insert(part.HidesAt, Move(*this, part, part.Hidden, 0.15f, Ease::InCirc));
        }
    }
    StopAudioEvent(Ambience);
    return sequence;
}

void GachaSummonsScreen::Dispose() {
    // The callbacks of the build-up use this screen, so it has to stop before anything else is
    // taken down.
    _buildUp.Stop();
    _progress = nullptr;
    _focus.End();
    // Ends the SummonUnderWay if no heroes were revealed. After Reveal the pointer is already
    // empty.
    _underWay = nullptr;
    for (const auto& cube : _cubes) {
        cube->StopIdle();
        cube->StopDrag();
    }
    // A drag that was cut off by leaving never reached DragEnded, so its rumble is ended here.
    engine::HapticsUtil::EndRumble();
    if (auto* const stage = SummonBackgroundAnimator::Instance()) {
        stage->ResetAllCubeRimOcclusion();
        // The stage isn't owned by this screen, so the second cube, which may have been switched
        // off for a summon without a price for ten, is switched on again.
        stage->SetMultiCubeActive(true);
    }
    Screen::Dispose();
}

}  // namespace ui
