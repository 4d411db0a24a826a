/*
 * Lets the player browse the summons on offer and start one. FollowSummons has each list from the
 * manager turned into display data by Convert and passes it to RefreshSummonsScreen, which
 * rebuilds the banners and calls DisplayGachaSummon; a tap on a banner leads there too.
 * `_selected` is an index into `_summons`, and the methods that draw read the summon through
 * Selected(), so both are set before drawing. The choice is also kept in Data(), where it outlasts
 * an empty list. The summon button hides the parts itself, and `_isLeaving` keeps HideSequence
 * from doing so again.
 */
#include "screens/summon/GachaScreen.h"

#include <algorithm>

#include "base/Text.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/drops/WishlistsManager.h"
#include "engine/device/Log.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/home/HomeMenuScreen.h"
#include "screens/summon/GachaGuaranteedProgress.h"
#include "screens/summon/GachaHeroDetailBadge.h"
#include "screens/summon/GachaOddsModal.h"
#include "screens/summon/GachaPreviewItem.h"
#include "screens/summon/GachaUtil.h"
#include "screens/summon/GachaWishlistScreen.h"
#include "toolkit/core/Panel.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/frontstage/BackgroundAnimator.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/MapButton.h"
#include "ui/widgets/texts/LineHeightLabel.h"
#include "ui/widgets/texts/TimerLabel.h"

namespace ui {

namespace {

using engine::Ease;
using trov::assets::trovpresentables::client::CharacterTemplatePresentable;
using trov::assets::trovpresentables::client::GearTemplatePresentable;
using zek::assets::presentables::common::TryGetPresentable;
using zek::assets::presentables::common::TryGetPresentables;
using zek::assets::presentables::common::presentables::BackgroundPresentable;
using HeroMessage = TrovHeroDetailsMessage;

constexpr PressLook SummonLook{.Ground = "button-summon",
                               .ClickSound = "event:/Sfx/_UI/Home/UI_BattlePass_Open"};

// Builds the heroes of a banner from the summon's presentables. Templates for which there is no
// proxy are left out, so the result may be shorter than the data or even empty. If there is a gear
// template, each hero gets the same one.
std::vector<GachaHeroData> FeaturedHeroes(const GachaSummonInfo& summon) {
    const auto& shown = summon.Summon->Data->presentables();
    const auto gear = TryGetPresentable<GearTemplatePresentable>(shown);
    std::vector<GachaHeroData> heroes;
    for (const auto& featured : TryGetPresentables<CharacterTemplatePresentable>(shown)) {
        const auto proxy = GachaUtil::CreateProxy(featured.character_template_id());
        if (!proxy) continue;
        GachaHeroData& hero = heroes.emplace_back(proxy);
        if (gear) hero.GearTemplateId = gear->gear_template_id();
        hero.ExclusiveSpecialMoveIds = summon.ExclusiveSpecialMoveIds;
    }
    return heroes;
}

/// Returns the prices of a summon, except those that can't be shown.
base::Task<std::vector<SummoningPricingData>> PricingsOf(
    heroes::SummoningManager::SummonPtr summon) {
    // `summon` is a copy in the coroutine's frame. It keeps the prices that the loop refers to
    // alive across each co_await, even if the manager's list changes meanwhile.
    std::vector<SummoningPricingData> pricings;
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!presentations) co_return pricings;
    for (const auto& pricing : summon->Data->pricings()) {
        // The shared pointer to `price` keeps the whole configuration message alive.
        const auto price = std::make_shared<const economy::BrokerageEntryAsset>(
            std::shared_ptr<const economy::BrokerageEntryAsset::Message>(summon->Data,
                                                                         &pricing.price()));
        // A price that fails or has no presentation costs only itself. If B fails among A, B and
        // C, then A and C remain in that order, and OnSummonSelected takes C as the second price.
        try {
            const auto shown = co_await presentations->ConvertToPresentation(price);
            if (!shown || shown->empty()) continue;
            pricings.push_back({pricing.id(), shown->front(), pricing.num_picks(), price});
        } catch (...) {
            engine::Log::Exception(std::current_exception(), "Showing the price of a summon");
        }
    }
    co_return pricings;
}

// Prepares the summons one after another, so the result keeps their order. `summons` is taken by
// value, as the caller's list may be gone when the coroutine resumes. A summon without prices to
// show stays in the result with an empty list, which later disables the button.
base::Task<std::vector<GachaSummonInfoPtr>> Convert(heroes::SummoningManager::SummonList summons) {
    std::vector<GachaSummonInfoPtr> shown;
    const auto moves = GachaUtil::GetAvailableSpecialMoveIdsForSummons();
    for (const auto& summon : summons) {
        // Asked for in each round, because the manager may be gone or the summon may have ended
        // while earlier prices were awaited.
        const auto* const summoning = GameUIManager::ManagerOfType<heroes::SummoningManager>();
        if (!summoning || GachaUtil::HasEnded(*summon)) continue;
        const auto info =
            std::make_shared<GachaSummonInfo>(summon, summoning->GetExclusiveSecondaries(*summon));
        info->AvailableSpecialMoveIds = moves;
        const auto ground = TryGetPresentable<BackgroundPresentable>(summon->Data->presentables());
        if (ground) info->BannerBackground = ground->background();
        info->HeroesData = FeaturedHeroes(*info);
        info->Pricings = co_await PricingsOf(summon);
        shown.push_back(info);
    }
    co_return shown;
}

}  // namespace

GachaScreen::GachaScreen() : _summonPress(*this, SummonLook) {
    // The press is shown by the background scene, so the button only passes its state on. The
    // scene is looked up each time, as there may be none.
    const auto press = [](bool isPressed) {
        if (auto* const scene = BackgroundAnimator::Instance()) scene->SetGachaPressed(isPressed);
    };
    _summonPress.AnimateDown = [press] { press(true); };
    _summonPress.AnimateLeave = _summonPress.AnimateUp = [press] { press(false); };
    _summonPress.OnClick = [this] { OnSummonSelected(); };
}

void GachaScreen::Bind() {
    Element& button = MustQ(*this, "button-summon");
    _summonPress.SetTarget(&button);
    // The cube isn't part of the layout, so it has to be moved whenever the button's geometry
    // changes.
    Subs.Add(button.On<toolkit::GeometryEvent>([this](auto&) { SetCubePosition(); }));
    SetPicking(toolkit::Picking::Position);
    GameUIManager::SendUIMessage(HeroMessage(HeroMessage::HeroDetailsType::OnHide));
    for (const char* const stage :
         {GachaStagePaths::STAGE_REVEAL_LEGENDARY_ASSET, GachaStagePaths::STAGE_REVEAL_ASSET,
          GachaStagePaths::STAGE_SUMMONING_ASSET}) {
        GameUIManager::SendUIMessage(TrovSummonPreloadStage(stage));
    }
    GameUIManager::SendUIMessage(TrovSummonSwitchStage());

    auto& pose = MustQ<TrovImage>(*this, "hero1");
    Subs.Add(
        HomeMenuScreen::No3DModelPoseAsObservable().Subscribe([&pose](const std::string& image) {
            pose.SetImageOrNone(image);
            SetVisible(&pose, !image.empty());
        }));
    MustQFromInstance<MapButton>(*this, "rate-info-button")
        .SetButtonData(
            "icon_hero_ratings", GachaLocalization::ID_SCREENS_SUMMONS_BASE_RATE_INFO_BUTTON,
            [this] { OnRateInfoButtonClicked(); }, true);
    MustQFromInstance<MapButton>(*this, "wishlist-button")
        .SetButtonData(
            "icon_hero_wishlist", GachaLocalization::ID_SCREENS_SUMMONS_BASE_WISHLIST_BUTTON,
            [this] { OnWishlistButtonPressed(); }, true);
    ShowSummonText();
    WriteText(*this, "remaining-text", GachaLocalization::ID_COMMON_TIMING_BASE_TIME_REMAINING);
    // Puts the screen into its empty state until the first conversion is done. The remembered
    // banner and the flag for reopening the odds survive this, since both are changed only when a
    // summon is selected.
    RefreshSummonsScreen({});

    if (const auto* const entitlements =
            GameUIManager::ManagerOfType<pursuits::EntitlementsManager>()) {
        Subs.Add(entitlements->ObserveEntitlementIsActive("feature_wishlist")
                     .ObserveOnMainThread()
                     .Subscribe([this](bool isAllowed) {
                         _isWishlistAllowed = isAllowed;
                         UpdateWishlistButton();
                     }));
    }
    if (const auto* const wishlists = GameUIManager::ManagerOfType<economy::WishlistsManager>()) {
        Subs.Add(wishlists->WishlistsAsObservable().ObserveOnMainThread().Subscribe(
            [this](const auto&) { UpdateWishlistButton(); }));
    }
    FollowSummons();
}

void GachaScreen::ShowSummonText() {
    constexpr int largest = 36, widthOfAll = 270;
    const std::string word = GachaLocalization::ID_SCREENS_SUMMONS_BASE_BUTTON;
    const int letters = std::max(1, static_cast<int>(base::CountCharacters(word)));
    auto& text = MustQFromInstance<OutlinedLabel>(*this, "button-summon");
    text.SetText(word);
    // Long words get smaller letters: 6 letters give 270 / 6 = 45, capped at 36, while 10 letters
    // give 27. `letters` is at least 1, so an empty word doesn't divide by zero.
    text.SetFontSize(std::min(largest, widthOfAll / letters));
}

void GachaScreen::FollowSummons() {
    auto* const summoning = GameUIManager::ManagerOfType<heroes::SummoningManager>();
    if (!summoning) return;
    Subs.Add(summoning->SummonsAsObservable().ObserveOnMainThread().Subscribe(
        [this](const heroes::SummoningManager::SummonList& summons) {
            // Each list starts a conversion of its own, and these may finish in any order. Only
            // the latest gets through to the screen, so an old list can't replace a newer one. If
            // a conversion fails, the banners stay as they are.
            base::FireAndForget<Summons>(
                Convert(summons),
                [](const std::exception_ptr& error) {
                    engine::Log::Exception(error, "Loading the summons");
                },
                WhileLatest(*this, _conversion,
                            [this](const Summons& shown) { RefreshSummonsScreen(shown); }));
        }));
}

void GachaScreen::Dispose() {
    _conversion.Drop();
    _trovAnim.CancelAnim();
    _previewAnim.CancelAnim();
    Screen::Dispose();
}

void GachaScreen::TearDown() {
    auto* const screens = ScreenManager::Instance();
    if (screens && screens->IsShowing(OddsModalId)) {
        // Noted in the data so that RefreshSummonsScreen opens the odds again when the player
        // comes back.
        Data()->IsOpenRateInfo = true;
        screens->CloseOverlay(OddsModalId);
    }
    Screen::TearDown();
}

GachaSummonInfoPtr GachaScreen::Selected() const {
    // An empty list is covered too: no index is below 0, so the result is null.
    return _selected < _summons.size() ? _summons[_selected] : nullptr;
}

// The ID comes first, because the order of the banners can change. The index counts only if no ID
// is stored: among 3 banners, index 2 is kept and index 5 gives 0. An ID that is no longer listed
// leads to the first banner. A negative index becomes a huge size_t and gives 0 as well.
size_t GachaScreen::RememberedBanner() const {
    const auto same = std::ranges::find(_summons, Data()->SelectedBannerId,
                                        [](const auto& summon) { return summon->Summon->ID(); });
    if (same != _summons.end()) return same - _summons.begin();
    const auto place = static_cast<size_t>(Data()->SelectedBannerIndex);
    return Data()->SelectedBannerId.empty() && place < _summons.size() ? place : 0;
}

void GachaScreen::RefreshSummonsScreen(const Summons& summons) {
    _summons = summons;
    for (const char* const part : {"left-info", "top-buttons", "button-summon"}) {
        SetVisible(&MustQ(*this, part), !_summons.empty());
    }
    InitializeSummonPreviewCards();
    DisplayGachaSummon(RememberedBanner());
    // The exchange stands last in the condition, so the flag is used up only when there is a
    // summon whose odds can be opened, and then just once.
    if (IsUsingHistoricScreenData() && Selected() && std::exchange(Data()->IsOpenRateInfo, false)) {
        OnRateInfoButtonClicked();
    }
}

void GachaScreen::InitializeSummonPreviewCards() {
    Element& list = MustQ(*this, "summons-list");
    // The pointers in `_previews` refer to elements of this list, so both are cleared together.
    // Entry i belongs to `_summons[i]`, and the index in each callback stays right because a new
    // list rebuilds all cards.
    list.Clear();
    _previews.clear();
    std::vector<Element*> instances;
    for (size_t i = 0; i < _summons.size(); ++i) {
        Element& instance = AddInstance(list, "gachaPreviewItem");
        instance.SetName("summon-preview-button__" + _summons[i]->PreviewTitle());
        auto& item = MustQ<GachaPreviewItem>(instance);
        item.SetVisualData(*_summons[i]);
        item.SetCallback([this, i] { OnSummonPreviewSelected(i); });
        _previews.push_back(&item);
        instances.push_back(&instance);
    }
    if (!instances.empty()) _previewAnim.CreateShowSequence({}, _direction, instances, 0.15f);
}

void GachaScreen::OnSummonPreviewSelected(size_t index) {
    // Keeps a second tap on the same banner from replaying the sound and the animations.
    // RefreshSummonsScreen calls DisplayGachaSummon directly, since the same index can mean
    // another summon after a refresh.
    if (index == _selected) return;
    DisplayGachaSummon(index);
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Summons_Open");
}

void GachaScreen::DisplayGachaSummon(size_t index) {
    // Set first, because the steps below ask Selected(). With an empty list they still run as far
    // as the wishlist button, the hero and the progress, which hides them; the return then leaves
    // the remembered banner in Data() untouched.
    _selected = index;
    const auto summon = Selected();
    UpdateWishlistButton();
    SetCharacterStagePreview();
    SetVisible(&MustQ<GachaGuaranteedProgress>(*this), summon != nullptr);
    if (!summon) return;
    Data()->SelectedBannerIndex = static_cast<int32_t>(index);
    Data()->SelectedBannerId = summon->Summon->ID();
    for (size_t i = 0; i < _previews.size(); ++i) _previews[i]->SetState(i == index);
    ShowTexts();
    MustQ<GachaGuaranteedProgress>(*this).SetData(*summon->Summon);
    // OnSummonSelected needs at least one price, so without any the button neither reacts nor
    // looks as if it would.
    _summonPress.IsEnabled = !summon->Pricings.empty();
    MustQ(*this, "button-summon").EnableClass("disabled", !_summonPress.IsEnabled);
    ShowSummonButton();
}

void GachaScreen::ShowTexts() {
    const auto summon = Selected();
    auto& timer = MustQFromInstance<TimerLabel>(*this, "remaining-time");
    SetVisible(&MustQ(*this, "summon-timer"), summon->SummonExpiry().has_value());
    timer.SetTimerData({.Expiry = summon->SummonExpiry(), .State = TimerLabelState::ACTIVE});
    MustQFromInstance<toolkit::Label>(*this, "summon-type-title")
        .SetText(StringUtils::ToUpper(summon->SummonTypeTitle()));
    Element& words = MustQ(*this, "left-info");  // the name "summon-title" also occurs elsewhere
    WriteText(words, "summon-title", summon->SummonTitle());
    WriteText(words, "summon-description", summon->SummonDescription());
}

void GachaScreen::SetCharacterStagePreview() {
    const auto summon = Selected();
    auto& badge = MustQ<GachaHeroDetailBadge>(*this);
    const bool hasHero = summon && !summon->HeroesData.empty();
    SetVisible(&badge, hasHero);
    if (!hasHero) {
        return GameUIManager::SendUIMessage(HeroMessage(HeroMessage::HeroDetailsType::OnHide));
    }
    const GachaHeroData& hero = summon->HeroesData.front();
    badge.SetVisualData(hero);
    // Captures the summon and the ID rather than `hero`, which lives inside the summon. The shared
    // pointer keeps the lists of moves alive even after a refresh has replaced `_summons`.
    badge.SetCallback([summon, id = hero.TemplateId()] {
        GachaUtil::ShowHeroInfo(id, summon->AvailableSpecialMoveIds,
                                summon->ExclusiveSpecialMoveIds);
    });
    HeroMessage message(HeroMessage::HeroDetailsType::OnHeroSet);
    message.HeroId = hero.HeroId();
    message.TemplateID = hero.TemplateId();
    GameUIManager::SendUIMessage(message);
    Element& scrim = MustQ(*this, "hero-scrim");
    scrim.InlineStyle().SetOpacity(1);
    MarbolenTween::FadeFromTo(scrim, 1, 0, 0.25f, Ease::InCirc, 0.12f);
    const auto* const scene = BackgroundAnimator::Instance();
    if (scene && scene->SphereBackground) scene->SphereBackground->BoostRotation(50, 1.5f);
}

void GachaScreen::UpdateWishlistButton() {
    const std::string wishlist = GachaWishlistHelper::GetWishlistID(Selected().get());
    auto& button = MustQFromInstance<MapButton>(*this, "wishlist-button");
    const bool shows = _isWishlistAllowed && !wishlist.empty();
    SetVisible(&button, shows);
    if (shows) {
        button.SetActivationState(GachaWishlistHelper::IsWishlistActive(wishlist)
                                      ? ButtonActivationState::Activated
                                      : ButtonActivationState::NotActivated);
    }
    // This method runs on changes of banner, entitlement and wishlists, so the entrance plays only
    // if the button was hidden before and is shown now. The exchange stands first so that the new
    // state is recorded in either case.
    if (std::exchange(_isWishlistButtonShowing, shows) || !shows) return;
    button.InlineStyle().SetOpacity(0);
    MarbolenTween::ScaleFromTo(button, 0.5f, 0.5f, 1, Ease::OutBack);
    MarbolenTween::FadeFromTo(button, 0, 1, 0.5f, Ease::InOutQuad);
}

void GachaScreen::ShowSummonButton() {
    using namespace MarbolenTween;
    const std::string& channel = Selected()->Summon->Data->channel();
    if (auto* const scene = BackgroundAnimator::Instance()) {
        scene->SetGachaCubeType(base::EqualsIgnoreCase(channel, "base") ? "icon_summon_standard"
                                                                        : "icon_summon_rare");
    }
    Element& button = MustQ(*this, "button-summon");
    Element& text = MustQFromInstance<OutlinedLabel>(*this, "button-summon");
    const Sequence sequence = _animSummonButton.Begin();
    sequence->FillsBackwards = true;
    // The way up takes 0.65 s and the way in from the right 0.85 s, which bends the path. The text
    // follows at 0.5 s, while the button is still moving.
    sequence->Insert(0, BottomFromTo(button, -150, 0, 0.65f, Ease::OutBack));
    sequence->Insert(0, RightFromTo(button, -250, 0, 0.85f, Ease::OutBack));
    sequence->Insert(0.5f, FadeFromTo(text, 0, 1, 0.25f));
    sequence->Insert(0.5f, ScaleFromTo(text, 0.35f, 0.25f, 1, Ease::OutBack));
}

void GachaScreen::SetCubePosition() {
    auto* const scene = BackgroundAnimator::Instance();
    if (!scene || !scene->TargetCamera || !scene->GachaCubeHolder || !GetPanel()) return;
    scene->ShowGachaCube(true);
    // The button's place without the transforms: its panel grows when the screen appears, but the
    // cube keeps its size.
    const Element& button = MustQ(*this, "button-summon");
    toolkit::Vector2 middle = button.Layout().Center();
    // Each position is relative to the parent, so the sum over all ancestors gives the place in
    // the panel.
    for (const Element* part = button.Parent(); part; part = part->Parent()) {
        middle = middle + part->Layout().Position();
    }
    const toolkit::Rect panel = GetPanel()->Root().WorldBound();
    // Turns the place into fractions of the panel. The layout counts y downwards and the viewport
    // upwards: (960, 810) on a panel of 1920 x 1080 becomes x = 0.5 and y = 1 - 0.75 = 0.25.
    scene->GachaCubeHolder->SetPosition(scene->TargetCamera->ViewportToWorld(
        {middle.x / panel.width, 1 - middle.y / panel.height, 1}));
}

void GachaScreen::OnSummonSelected() {
    // Leaving now would interrupt the show animation, for whose end the next screen waits.
    if (ScreenManager::Instance()->CurrentState() != ScreenStates::ShowingScreen) return;
    const auto summon = Selected();
    // The exchange stands last so that `_isLeaving` is set only if there is a summon with a price.
    // A second tap finds it set and returns.
    if (!summon || summon->Pricings.empty() || std::exchange(_isLeaving, true)) return;
    const auto& pricings = summon->Pricings;
    const auto next = std::make_shared<GachaSummonsScreenData>(
        summon->Summon->Data, pricings[0],
        pricings.size() > 1 ? std::optional(pricings[1]) : std::nullopt,
        summon->ExclusiveSpecialMoveIds);
    Element& scrim = MustQ(*this, "scrim");
    const auto leave = [next] {
        ScreenManager::Instance()->ShowScreen("GachaSummonsScreen", next);
    };
    // The parts leave first, then the scrim fades in, and only then is the next screen requested.
    // HideSequence finds `_isLeaving` set and adds no animation of its own.
    _trovAnim.CreateHideSequence(
        [this, &scrim, leave] {
            _trovAnim.CreateShowSequence(leave, {},
                                         {{.Element = &scrim,
                                           .Type = AnimationType::Fade,
                                           .Duration = 0.3f,
                                           .IncludeFade = false}});
        },
        {},
        {&MustQ(*this, "hero-pose-container"), &MustQ<GachaHeroDetailBadge>(*this),
         &MustQ(*this, "left-panel"), &MustQ(*this, "right-panel")});
}

void GachaScreen::OnRateInfoButtonClicked() {
    const auto data = std::make_shared<GachaOddsModalScreenData>(Selected());
    ScreenManager::Instance()->ShowOverlay<GachaOddsModal>(data);
}

void GachaScreen::OnWishlistButtonPressed() {
    const auto data = std::make_shared<GachaWishlistScreenData>(Selected());
    ScreenManager::Instance()->ShowScreen<GachaWishlistScreen>(data);
}

std::shared_ptr<engine::Sequence> GachaScreen::ShowSequence(Callback done, Direction direction) {
    // Kept for the banners, which are rebuilt whenever a list arrives and then enter in this
    // direction.
    _direction = direction;
    std::vector<Element*> parts;
    for (const char* const name : {"left-panel", "right-panel", "left-info", "summons-list",
                                   "hero-pose-container", "top-buttons"}) {
        parts.push_back(&MustQ(*this, name));
    }
    parts.insert(parts.end() - 1, &MustQ<GachaHeroDetailBadge>(*this));
    return _trovAnim.CreateShowSequence(std::move(done), direction, parts);
}

std::shared_ptr<engine::Sequence> GachaScreen::HideSequence(Callback done, Direction direction) {
    const auto left = [done = std::move(done)] {
        if (auto* const scene = BackgroundAnimator::Instance()) scene->ShowGachaCube(false);
        if (done) done();
    };
    // The exchange also sets the flag when the player leaves in another way, so a tap during the
    // hide animation can't start a summon. If OnSummonSelected came first, `done` is called at
    // once and an empty sequence is returned.
    if (std::exchange(_isLeaving, true)) {  // everything is hidden already
        _animSummonButton.End();
        left();
        return MarbolenTween::MarbolenTweenSequence();
    }
    return _trovAnim.CreateHideSequence(
        left, direction,
        {&MustQ(*this, "hero-pose-container"), &MustQ<GachaHeroDetailBadge>(*this),
         &MustQ(*this, "left-panel"), &MustQ(*this, "right-panel")});
}

}  // namespace ui
