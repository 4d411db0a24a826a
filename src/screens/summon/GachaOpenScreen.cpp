/*
 * Plays the heroes of a summon as a series of pages, `_page` being the one on show. Bind starts
 * with ShowHeroPreview, which resets the screen, fills in the hero and runs
 * PlayHeroRevealAnimation, either directly or at the end of PlaySilhouetteReveal. A tap leads
 * through Continue to the next page, Skip jumps to the next new hero with a silhouette, and both
 * end in ShowSummary. The tables at the top hold the parts and their times, which the reveal and
 * HideSequence share. Hero() needs at least one page, so an empty summon branches off early.
 */
#include "screens/summon/GachaOpenScreen.h"

#include <algorithm>

#include "engine/audio/AudioEngine.h"
#include "screens/summon/GachaSummaryScreen.h"
#include "screens/summon/GachaUtil.h"
#include "toolkit/controls/Button.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/frontstage/BackgroundAnimator.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/OversurgeLabel.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/RarityTag.h"

namespace ui {

namespace {

using engine::Ease;
using HeroMessage = TrovHeroDetailsMessage;
using Type = TrovHeroDetailsMessage::HeroDetailsType;

constexpr PressLook SkipLook{.Ground = "skip-button", .ClickSound = AudioEvents::Click},
    InspectLook{.Ground = "hero-inspect-icon", .ClickSound = AudioEvents::Click};

/// How heroes of a rarity are revealed.
struct RevealWay {
    Rarity For;
    const char* Sound;
    float NameAt;  ///< when the name appears, in seconds
    Type Message;
    const char *SilhouetteStage, *Silhouette;  ///< null if no silhouette is shown first
};
// The T1 entry has to stay last: WayOf takes it for each rarity without an entry of its own, so
// entries behind it would not be found. Its silhouette pointers are null.
constexpr RevealWay RevealWays[] = {
    {Rarity::T3, "event:/Sfx/_Gacha/Gacha_Pull_Blue_Alpha_Lvl2", 0.97f, Type::OnGachaReveal,
     GachaStagePaths::STAGE_REVEAL_ASSET, GachaStagePaths::TIMELINE_SILHOUETTE_RARE},
    {Rarity::T5, "event:/Sfx/_Gacha/Gacha_Pull_Orange_Omega_Lvl3", 1.22f,
     Type::OnGachaRevealLegendary, GachaStagePaths::STAGE_REVEAL_LEGENDARY_ASSET,
     GachaStagePaths::TIMELINE_SILHOUETTE_LEGENDARY},
    {Rarity::T1, "event:/Sfx/_Gacha/Gacha_Pull_Purple_Minion_Lvl1", 0.72f, Type::OnGachaReveal}};

// Stops at the hero's own rarity or at T1, whichever comes first. A T5 hero fails on the T3 entry
// and matches the second; a hero who is neither T3 nor T5 gets the third. That entry matches any
// hero, so the result can be dereferenced without a check for the end.
const RevealWay& WayOf(const GachaHeroData& hero) {
    return *std::ranges::find_if(RevealWays, [&](const RevealWay& reveal) {
        return reveal.For == hero.HeroRarity || reveal.For == Rarity::T1;
    });
}

/// Stops the sounds of earlier reveals, which may last longer than their pages.
void StopFanfares() {
    for (const RevealWay& reveal : RevealWays) engine::AudioEngine::StopAudioEvent(reveal.Sound);
}

/// How a part of a page appears and disappears. `At` is relative to the time at which the name
/// appears.
struct Part {
    // FromTheLeft slides, Shrinks starts too large, Grows starts too small, and Fades changes only
    // the opacity. The first three fade as well.
    enum How { FromTheLeft, Shrinks, Grows, Fades };
    const char* Name;
    How Comes;
    float At, Seconds = 0.35f;
    const char* Sound = nullptr;
    // Counted from the start of the hide sequence, not from the name as `At` is.
    float LeavesAt = 0.12f;
};
// `At` adds to NameAt: for a T5 hero "action-button-again" starts at 1.22 + 1.05 = 2.27 s and has
// its full size 0.35 s later. ShowHeroPreview makes these parts transparent, and ComeIn and GoOut
// look them up by name, so the names must match the layout.
constexpr Part PageParts[] = {
    {"summon-title", Part::FromTheLeft, 0, 0.25f, "event:/Sfx/_Gacha/Gacha_Pull_HeroName", 0},
    {"tap-to-continue", Part::Grows, 0, 0.45f, nullptr, 0},
    {"hero-inspect-icon", Part::Fades, 0.25f, 0.35f, nullptr, 0},
    {"gacha-open-screen__special-holder", Part::Shrinks, 0.25f},
    {"ability-icon", Part::Shrinks, 0.25f, 0.35f, "event:/Sfx/_Gacha/Gacha_Pull_SpecialMoveToken"},
    {"rarity", Part::FromTheLeft, 0.4f, 0.25f, nullptr, 0},
    {"action-button-back", Part::Shrinks, 0.9f},
    {"special-inspect-icon", Part::Fades, 0.9f, 0.35f, nullptr, 0},
    {"action-button-again", Part::Shrinks, 1.05f, 0.35f, nullptr, 0.24f}};
// Shown for a hero whom the player already had, and for a new one.
constexpr Part Dupe{"oversurge", Part::Shrinks, 0.65f, 0.45f,
                    "event:/Sfx/_Gacha/Gacha_Pull_OversurgeXP"},
    New{"hero-new-legend", Part::Shrinks, 0.65f, 0.45f, "event:/Sfx/_Gacha/Gacha_Pull_NewLegend"};

constexpr const char* SingleButtons[] = {"single-action-buttons", "hero-inspect-button-name",
                                         "hero-inspect-button-center"};

// Adds the entrance of one part, `start` being the time of the name. The fade takes 0.15 s
// whatever `Seconds` says; that sets only the length of the slide or the scaling and has no effect
// on parts that just fade.
void ComeIn(engine::Sequence& sequence, toolkit::Element& page, const Part& part, float start) {
    using namespace MarbolenTween;
    Element& element = MustQ(page, part.Name);
    const float at = start + part.At;
    sequence.Insert(at, FadeFromTo(element, 0, 1, 0.15f, Ease::InCirc));
    if (part.Comes == Part::FromTheLeft) {
        sequence.Insert(at, LeftFromTo(element, -100, 0, part.Seconds, Ease::OutCirc, 0, {}, true));
    } else if (part.Comes != Part::Fades) {
        sequence.Insert(
            at, ScaleFromTo(element, part.Seconds, part.Comes == Part::Shrinks ? 2.25f : 0.25f, 1,
                            Ease::OutBack));
    }
    if (part.Sound) sequence.InsertCallback(at, [sound = part.Sound] { PlayAudioEvent(sound); });
}

// The counterpart of ComeIn for the hide sequence. Parts from the left slide back there. Shrinks
// and Grows make no difference here, as both go to the `scale` that the caller picks by direction.
void GoOut(engine::Sequence& sequence, toolkit::Element& page, const Part& part, float scale) {
    using namespace MarbolenTween;
    Element& element = MustQ(page, part.Name);
    sequence.Insert(part.LeavesAt, Fade(element, 0, 0.15f, Ease::InCirc));
    if (part.Comes == Part::FromTheLeft) {
        sequence.Insert(part.LeavesAt, LeftFromTo(element, 0, -100, 0.15f, Ease::InCirc));
    } else if (part.Comes != Part::Fades) {
        sequence.Insert(part.LeavesAt, Scale(element, scale, 0.15f, Ease::InCirc));
    }
}

}  // namespace

GachaOpenScreen::GachaOpenScreen()
    : _tap(*this),
      _skip(*this, SkipLook),
      _inspectName(*this, InspectLook),
      _inspectBody(*this, InspectLook) {}

void GachaOpenScreen::Bind() {
    if (!Data()) return;
    GameUIManager::SendUIMessage(HeroMessage(Type::OnHide));
    // Don't leave before the player has seen all heroes in the summary.
    Data()->OnBackOverride =
        WhileAlive(*this, [this] { AllPages().size() > 1 ? Skip() : GoBackToGachaScreen(); });
    SetUpButtons();
    // What follows calls Hero(), which indexes the pages without a check, so an empty summon has
    // to leave here.
    if (AllPages().empty()) return TellThatNobodyCame();
    Subs.Add(GameUIManager::OnUIMessage<TrovSummonOpenScreenDebugMessage>().Subscribe(
        [this](const auto&) { ShowHeroPreview(true); }));
    // Don't surprise players who return from the hero's information with another flash.
    const bool isReturn = Data()->ScreenDirection == ScreenDirection::Backward;
    ShowHeroPreview(!Hero().IsDupe && !isReturn);
    // Has to come after ShowHeroPreview, which makes the scrim opaque.
    if (isReturn) MustQ(*this, "flash-scrim").InlineStyle().SetOpacity(0);
}

void GachaOpenScreen::SetUpButtons() {
    WriteText(*this, "new-text", GachaLocalization::ID_SCREENS_SUMMONS_BASE_OPEN_NEW_LEGEND);
    MustQFromInstance<StandardButton>(*this, "action-button-back")
        .SetUp(StandardButtonStyle::Secondary, CommonStrings::BackText,
               [this] { GoBackToGachaScreen(); });
    MustQFromInstance<StandardButton>(*this, "action-button-again")
        .SetUp(StandardButtonStyle::Primary,
               GachaLocalization::ID_SCREENS_SUMMONS_BASE_OPEN_SUMMON_AGAIN,
               [this] { GachaUtil::SummonAgain(*this, *Data()->OpenData); });
    _tap.SetTarget(&MustQFromInstance<toolkit::Button>(*this, "tap-to-continue-button"));
    _tap.OnClick = [this] {
        // Accept only one tap on each page.
        SetVisible(&MustQ(*this, "tap-to-continue-button"), false);
        // The hidden button returns with the next name, in PlayHeroRevealAnimation. Once Skip has
        // been used, a tap skips too, so the pages in between need no taps.
        _skipActivated ? Skip() : Continue();
    };
    _skip.SetTarget(&MustQFromInstance<toolkit::Button>(*this, "skip-button"));
    _skip.OnClick = [this] { Skip(); };
    for (const auto& [press, button] : {std::pair(&_inspectName, "hero-inspect-button-name"),
                                        {&_inspectBody, "hero-inspect-button-center"}}) {
        press->SetTarget(&MustQFromInstance<toolkit::Button>(*this, button));
        press->OnClick = [this] { Inspect(); };
    }
}

void GachaOpenScreen::TellThatNobodyCame() {
    using namespace GachaLocalization;
    const bool isHidden = Data()->OpenData->HasHiddenHeroes;
    ModalUtils::Inform(
        isHidden ? ID_SCREENS_SUMMONS_BASE_OPEN_NEW_LEGEND : ID_SCREENS_SUMMONS_BASE_LIMIT_TITLE,
        isHidden ? ID_SCREENS_SUMMONS_BASE_NOT_SHOWN : ID_SCREENS_SUMMONS_BASE_LIMIT_DESCRIPTION,
        WhileAlive(*this, [this] { GoBackToGachaScreen(); }));
}

// Shows a page.

void GachaOpenScreen::ShowHeroPreview(bool withSilhouette) {
    // The old reveal and a pending silhouette go first. Both change the elements reset below, and
    // a late silhouette callback would start the reveal of the new page a second time.
    _animHeroReveal.End();
    _silhouette.Drop();
    MustQ(*this, "flash-scrim").InlineStyle().SetOpacity(1);
    // Opacity only hides a part until its entrance begins; whether it is shown at all is up to
    // ShowWaysOn and SetHeroData. Dupe and New are both reset, as the previous page may have used
    // the other one.
    for (const Part& part : PageParts) MustQ(*this, part.Name).InlineStyle().SetOpacity(0);
    for (const Part* const part : {&Dupe, &New})
        MustQ(*this, part->Name).InlineStyle().SetOpacity(0);
    StopFanfares();
    GameUIManager::SendUIMessage(HeroMessage(Type::OnHide));
    GameUIManager::SendUIMessage(TrovSummonSwitchStage());
    SetHeroData();
    ShowWaysOn();
    if (!withSilhouette || !WayOf(Hero()).Silhouette) return PlayHeroRevealAnimation();
    PlaySilhouetteReveal();
}

void GachaOpenScreen::ShowWaysOn() {
    // With 10 pages and `_page` 3 there are 10 - 1 - 3 = 6 heroes to come, and the text ends in
    // "(6)". The subtraction can't wrap around, because `_page` is a valid index.
    const size_t toCome = AllPages().size() - 1 - _page;
    SetVisible(&MustQ(*this, "skip-button"), toCome > 0 && !_skipActivated);
    SetVisible(&MustQ(*this, "tap-to-continue-button"), false);
    for (const char* const button : SingleButtons) SetVisible(&MustQ(*this, button), false);
    for (const char* const icon : {"hero-inspect-icon", "special-inspect-icon"}) {
        SetVisible(&MustQ(*this, icon), IsSingleSummon());
    }
    SetVisible(&MustQ(*this, "tap-to-continue"), !IsSingleSummon());
    const std::string text = GachaLocalization::ID_SCREENS_SUMMONS_BASE_OPEN_TAP_TO_CONTINUE;
    // The count is left out after a skip, since the next step may then pass over several heroes at
    // once.
    WriteText(*this, "tap-to-continue",
              toCome == 0 || _skipActivated
                  ? text
                  : StringUtils::Format("{0} ({1})", text, static_cast<int32_t>(toCome)));
    // Summoning again is offered only if the summon is still in the manager's list and hasn't
    // ended. Without a manager the list is empty, which hides the button.
    const auto* const summoning = GameUIManager::ManagerOfType<heroes::SummoningManager>();
    const auto offered = summoning ? summoning->Summons() : heroes::SummoningManager::SummonList();
    SetVisible(&MustQ(*this, "action-button-again"),
               std::ranges::any_of(offered, [&](const auto& summon) {
                   return summon->ID() == Data()->Summon->i_d() && !GachaUtil::HasEnded(*summon);
               }));
}

void GachaOpenScreen::SetHeroData() {
    const GachaHeroData& hero = Hero();
    MustQFromInstance<RarityTag>(*this, "rarity").SetRarity(hero.HeroRarity);
    MustQ<TrovImage>(*this, "ability-icon")
        .SetImageOrNone(HeroClassUtility::GetHeroClassBadgeAddress(hero.HeroRole()));
    WriteText(*this, "summon-title", hero.HeroName());
    auto& oversurge = MustQ<OversurgeLabel>(*this);
    oversurge.SetSize(OversurgeLabelSize::Large);
    oversurge.SetData(std::to_string(hero.OverSurgeOldLevel),
                      std::to_string(hero.OverSurgeNewLevel));
    oversurge.SetIsMax(!hero.IsOverSurgeUpgrade);
    // Just one of the two is visible, the same one that PlayHeroRevealAnimation and HideSequence
    // animate.
    SetVisible(&MustQ(*this, Dupe.Name), hero.IsDupe);
    SetVisible(&MustQ(*this, New.Name), !hero.IsDupe);
    ShowSpecialMove();
}

void GachaOpenScreen::ShowSpecialMove() {
    SetVisible(&MustQ(*this, "gacha-open-screen__special-holder"), false);
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        Hero().SpecialMoveOrToken,
        WhileShown(*this, [this, page = _page](const BrokerageItemCards& cards) {
            // The answer may come after the player has gone on. Comparing the captured page with
            // `_page` keeps the move of an earlier hero off the present page. Without a usable
            // card the holder stays hidden.
            if (page != _page || cards.empty() || !cards.front()->Source) return;
            MustQFromInstance<BrokerageItemCard>(*this, "special-move-btn")
                .SetDataSource(cards.front());
            Element& holder = MustQ(*this, "gacha-open-screen__special-holder");
            SetVisible(&holder, true);
            // If there are several heroes, a tap anywhere reveals the next one.
            if (!IsSingleSummon()) Utils::IgnoreDownTheHierarchy(&holder, true);
            WriteText(*this, "special-move-label",
                      cards.front()->EntryType() == "smal"
                          ? GachaLocalization::ID_SCREENS_SUMMONS_BASE_SPECIAL_INCLUDED_LABEL
                          : GachaLocalization::ID_SCREENS_SUMMONS_BASE_SPECIAL_TOKEN_INCLUDED);
        }));
}

void GachaOpenScreen::PlaySilhouetteReveal() {
    // Refers to an entry of the static table, so the callbacks below can use it after this method
    // has returned.
    const RevealWay& reveal = WayOf(Hero());
    // The T3 sound accompanies the silhouette and starts afresh with the reveal. The T5 sound
    // waits for the reveal.
    if (reveal.For == Rarity::T3) PlayAudioEvent(reveal.Sound);
    ScreenManager::Instance()->SetBackgroundType(TrovBackgroundType::NONE,
                                                 ScreenDirection::Forward);
    // Runs once the stage has been switched: the flash clears, the timeline plays, and then the
    // scrim turns opaque again to cover the next change of stage. Both waits use `_silhouette`, so
    // a single Drop ends the chain at whichever step it has reached.
    const auto play = [this, &reveal] {
        _animHeroReveal.Begin()->Insert(0,
                                        MarbolenTween::Fade(MustQ(*this, "flash-scrim"), 0, 0.2f));
        // If the player skips the silhouette, the callback is dropped.
        GameUIManager::SendUIMessage(
            TrovSummonPlayTimeline(reveal.Silhouette, WhileLatest(*this, _silhouette, [this] {
                                       MustQ(*this, "flash-scrim").InlineStyle().SetOpacity(1);
                                       GameUIManager::SendUIMessage(TrovSummonSwitchStage());
                                       PlayHeroRevealAnimation();
                                   })));
    };
    GameUIManager::SendUIMessage(
        TrovSummonSwitchStage(reveal.SilhouetteStage, WhileLatest(*this, _silhouette, play)));
}

void GachaOpenScreen::PlayHeroRevealAnimation() {
    const RevealWay& reveal = WayOf(Hero());
    // The hero may have joined the roster in the meantime.
    const auto hero = GachaUtil::FindHero(Hero().TemplateId());
    HeroMessage message(reveal.Message);
    message.HeroId = hero ? hero->ID() : Hero().HeroId();
    message.TemplateID = Hero().TemplateId();
    GameUIManager::SendUIMessage(message);
    StopFanfares();  // of the silhouette
    // Must follow StopFanfares, which would stop this sound too.
    PlayAudioEvent(reveal.Sound);
    if (auto* const scene = BackgroundAnimator::Instance()) {
        scene->ShowGachaOpenBackground(Hero().HeroRarity, 0.25f, 0.4f);
    }

    const auto sequence = _animHeroReveal.Begin();
    // The flash is over at 0.22 + 0.4 = 0.62 s, before the earliest name at 0.72 s.
    sequence->Insert(0.22f, MarbolenTween::Fade(MustQ(*this, "flash-scrim"), 0, 0.4f));
    for (const Part& part : PageParts) ComeIn(*sequence, *this, part, reveal.NameAt);
    ComeIn(*sequence, *this, Hero().IsDupe ? Dupe : New, reveal.NameAt);
    // The buttons are transparent at first. Before the hero can be seen, a tap must not lead away.
    sequence->InsertCallback(reveal.NameAt, [this] {
        SetVisible(&MustQ(*this, "tap-to-continue-button"), true);
        for (const char* const button : SingleButtons) {
            SetVisible(&MustQ(*this, button), IsSingleSummon());
        }
    });
    if (!Hero().IsDupe) {
        sequence->InsertCallback(reveal.NameAt + New.At, [this] {
            MustQFromInstance<NotificationBadge>(*this, "new-badge").SetNew();
        });
    }
    if (!IsSingleSummon()) return;
    sequence->OnComplete = [this] {
        if (Data()->UnderWay) Data()->UnderWay->HoldToasts(false);
    };
}

// Goes on to the next page or screen.

void GachaOpenScreen::Continue() {
    if (_page + 1 == AllPages().size()) return ShowSummary();
    ++_page;
    ShowHeroPreview(!Hero().IsDupe);
}

void GachaOpenScreen::Skip() {
    // Stays set for the remaining pages: it hides the button and the count and turns later taps
    // into skips.
    _skipActivated = true;
    SetVisible(&MustQ(*this, "skip-button"), false);
    // Searches behind the current page for a hero who is new and has a silhouette. If page 1 is a
    // T5 duplicate, page 2 a new T1 hero and page 3 a new T3 hero, a skip on page 0 leads to page
    // 3. On the last page the range is empty, which leads to the summary. There has to be a page
    // at all, or the range would start beyond the end.
    const auto next = std::find_if(
        AllPages().begin() + _page + 1, AllPages().end(), [](const GachaOpenHeroPage& page) {
            return !page.HeroData.IsDupe && WayOf(page.HeroData).Silhouette;
        });
    if (next == AllPages().end()) return ShowSummary();
    _page = next - AllPages().begin();
    ShowHeroPreview(!Hero().IsDupe);
}

void GachaOpenScreen::ShowSummary() {
    const auto summary = std::make_shared<GachaSummaryScreenData>(Data()->OpenData, Data()->Summon);
    // Hands the running summon over to the summary. Dispose then finds the pointer empty and ends
    // nothing.
    summary->UnderWay = std::move(Data()->UnderWay);
    ScreenManager::Instance()->ShowScreen<GachaSummaryScreen>(summary);
}

void GachaOpenScreen::Inspect() {
    GachaUtil::ShowHeroInfo(Hero().TemplateId(), AllPages()[_page].AvailableSpecialMoveIds,
                            Data()->ExclusiveSpecialMoveIds);
}

void GachaOpenScreen::GoBackToGachaScreen() {
    const auto leave = GachaUtil::GoToSummons;
    // If the modal is shown, leaving is up to the modal, which was given `leave`. Otherwise it
    // happens right away.
    if (!GachaUtil::TryShowOverflowModal(*Data()->OpenData, leave)) leave();
}

void GachaOpenScreen::Show(Callback done, Direction, bool) {
    if (done) done();
    if (!Data()->UnderWay) Data()->UnderWay = std::make_unique<SummonUnderWay>();
    Data()->UnderWay->PlayMusic();
}

std::shared_ptr<engine::Sequence> GachaOpenScreen::HideSequence(Callback done,
                                                                Direction direction) {
    // The reveal animates the same elements as the hide sequence, so it has to end first.
    _animHeroReveal.End();
    StopFanfares();
    // Going back, the parts shrink to nothing; otherwise they grow by a quarter while they fade.
    const float scale = direction == ScreenDirection::Backward ? 0 : 1.25f;
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = std::move(done);
    // Without pages there is no hero to ask for below. `done` is already attached to the otherwise
    // empty sequence.
    if (AllPages().empty()) return sequence;
    for (const Part& part : PageParts) GoOut(*sequence, *this, part, scale);
    GoOut(*sequence, *this, Hero().IsDupe ? Dupe : New, scale);
    if (auto* const scene = BackgroundAnimator::Instance()) {
        sequence->Insert(0.12f, MarbolenTween::FloatUpdate(
                                    0.1f, 1, 0.25f, Ease::InCirc, 0, [scene](float hidden) {
                                        scene->UpdateGachaHeaderFooterPositions(hidden);
                                    }));
    }
    return sequence;
}

void GachaOpenScreen::Dispose() {
    _silhouette.Drop();
    if (Data()) Data()->UnderWay = nullptr;
    Screen::Dispose();
}

}  // namespace ui
