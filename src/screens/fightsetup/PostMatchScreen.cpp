/*
 * Shows how a fight ended, what it brought and, on request, its statistics, and then leads the
 * player out of it. The data turns a transaction into reward cards asynchronously, and the screen
 * follows the data's properties through the callbacks set in Bind. Continuing hands the
 * transaction to the brokerage screen; when that is done, this screen marks itself as leaving and
 * closes, and its disposal sends the message that restarts the game. Callbacks given to sequences
 * are wrapped in WhileAlive, because the screen may be gone before they run.
 */
#include "screens/fightsetup/PostMatchScreen.h"

#include "economy/brokerage/SimpleBrokerage.h"
#include "engine/audio/AudioEngine.h"
#include "heroes/roster/CharactersManager.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

// Dismissing the screen by a click beside it would bypass OnContinue, so `_isLeaving` would stay
// false and no RestartGame would be sent.
PostMatchScreenData::PostMatchScreenData() { ClickBlockerToDismiss = false; }

// Compares pointers, not contents, so setting the same transaction again doesn't load its cards
// twice.
void PostMatchScreenData::SetTransaction(economy::ExchangeResultPtr transaction) {
    if (_transaction == transaction) return;
    _transaction = std::move(transaction);
    if (!_transaction) return;
    // Equal rewards are merged before the cards are made, so one item given as 1 and again as 2
    // takes up a single card. The callback shares ownership of the list instead of capturing this
    // object, so cards that arrive late still have a list to go to.
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        economy::MergeBrokerageLists({economy::FlattenToFinalGives(*_transaction)}),
        [rewards = Rewards](const BrokerageItemCards& cards) { rewards->SetCards(cards); },
        BrokerageCardOrigin::Reward);
}

// Goes from the hero's character to its template, then to the template's default cosmetic item and
// that item's pose. A gap along the way gives an empty pose, for which the screen leaves its
// picture alone. A team without a main or bench hero leaves that property unchanged.
void PostMatchScreenData::SetPosesFromTeam(
    const heroes::CharactersManager& heroes,
    const trov::assets::fighting::common::encounters::FightResolveTeam& team) {
    const auto poseOf = [&heroes](const auto& hero) -> std::string {
        const auto known = heroes.TemplateMap().Find(hero.character());
        const auto look = known ? heroes.GetCosmetic(known->default_cosmetic_item()) : nullptr;
        return look ? look->pose() : "";
    };
    if (team.has_main()) SetLeftCharacterPose(poseOf(team.main()));
    if (team.has_bench()) SetRightCharacterPose(poseOf(team.bench()));
}

std::shared_ptr<engine::Sequence> PostMatchScreen::ShowSequence(Callback done,
                                                                Direction direction) {
    // This word completes the names of both audio events below, so it must match them and is not
    // text for the player.
    const std::string result = Data()->DidWin() ? "Victory" : "Defeat";
    PlayAudioEvent("event:/Sfx/_UI/Fight/UI_Fight_End_" + result);
    PlayAudioEvent("event:/Music/Fight/Music_PostFight_" + result);
    // The result only mutes the music of the fight, which would return after the fanfare.
    engine::AudioEngine::StopAudioEvent("event:/Music/Fight/Music_Fight");
    // The caller's `done` may be empty. The dialog about the opponent waits until the screen has
    // been shown and the scrim is hidden, so that it doesn't open in the middle of the sequence.
    const auto shown = WhileAlive(*this, [this, done = std::move(done)] {
        if (done) done();
        // When this screen closes, the loading screen fades in over the same picture.
        if (auto* const screens = ScreenManager::Instance()) {
            screens->SetBackgroundType(TrovBackgroundType::ABSTRACT, ScreenDirection::Forward);
        }
        HideBlockingScrim();
        if (Data()->OpponentLeftMatch) ModalUtils::OpponentLeftMatchDialog();
    });
    return Screen::ShowSequence(shown, direction);
}

void PostMatchScreen::OnInit() {
    // Setting the screen up again starts afresh, so a later disposal doesn't send the message
    // unless the player has continued once more.
    _isLeaving = false;
    const auto next = MustQFromInstance<StandardButton>(*this, "post-match-screen__continue-button")
                          .SetUp(
                              StandardButtonStyle::Primary, CommonStrings::ContinueText,
                              [this] {
                                  OnContinue();
                                  return LeadingAway(*this);
                              },
                              StandardButtonSize::Large);
    MustQFromInstance<StandardButton>(*this, "post-match-screen__details-button")
        .SetUp(
            StandardButtonStyle::Secondary, Text{"ID_SCREENS_POSTMATCH_BASE_DETAILS"},
            [] {
                ScreenManager::Instance()->ShowOverlay<PostMatchDetails>(
                    std::make_shared<ModalBaseScreenData>());
            },
            StandardButtonSize::Medium);
    // Going back counts as pressing continue, and takes the button's own click path so that both
    // behave alike. It does nothing during finalizing, when Bind hides the button too.
    Data()->OnBackOverride = WhileAlive(*this, [this, next] {
        if (!Data()->IsFinalizing()) next->OnClick(*next);
    });
    // The list and the comment watch the same rewards, while the comment's text depends on
    // `DidWin` and is set in Bind.
    MustQ<BrokerageList>(*this).SetDataSource(Data()->Rewards);
    MustQ(*this, "post-match-screen__comment").SetDataSource(Data()->Rewards);
}

// The screen closes only through `OnSequenceComplete`, so ShowIfPresentable has to call it even
// when there is nothing to present, for instance after a fight without a transaction.
void PostMatchScreen::OnContinue() {
    const auto data = std::make_shared<BrokerageData>(Data()->Transaction());
    data->OnSequenceComplete = WhileAlive(*this, [this] {
        // Must come before Close, because Dispose reads the flag to decide whether to restart the
        // game.
        _isLeaving = true;
        Close();
    });
    // With at least one card here, the standard rewards are left out of the next screen. If the
    // count is still 0 because the cards haven't loaded, no filter is set and the player sees
    // those rewards there instead.
    if (Data()->Rewards->Count() > 0) {  // this screen has shown the plain rewards
        data->EntryFilter = [](const economy::LedgerResult& line) {
            return !BrokerageSequenceBuilder::IsStandardReward(line);
        };
    }
    BrokerageScreen::ShowIfPresentable(data);
}

void PostMatchScreen::Bind() {
    RegisterPropertyChangeCallback("DidWin", [this](PostMatchScreenData& data) {
        EnableClass("post-match-screen--victory", data.DidWin());
        MustQ<toolkit::Label>(*this, "post-match-screen__result-label")
            .SetText(data.DidWin() ? BannerStrings::Victory : BannerStrings::Defeat);
        MustQ<toolkit::Label>(*this, "post-match-screen__comment")
            .SetText(Text{data.DidWin() ? "ID_SCREENS_POSTMATCH_BASE_PRAISE"
                                        : "ID_SCREENS_POSTMATCH_BASE_ADVICE"});
    });
    // An empty pose keeps the current picture, since there is no image to ask for.
    const auto showHero = [this](const char* image, const std::string& pose) {
        if (!pose.empty()) MustQ<TrovImage>(*this, image).SetImage(pose);
    };
    RegisterPropertyChangeCallback("LeftCharacterPose", [showHero](PostMatchScreenData& data) {
        showHero("post-match-screen__left-character-image", data.LeftCharacterPose());
    });
    RegisterPropertyChangeCallback("RightCharacterPose", [showHero](PostMatchScreenData& data) {
        showHero("post-match-screen__right-character-image", data.RightCharacterPose());
    });
    // The button and the spinner are shown in turn, so the player can't continue before the result
    // is finalized.
    RegisterPropertyChangeCallback("IsFinalizing", [this](PostMatchScreenData& data) {
        SetVisible(Q("post-match-screen__continue-button"), !data.IsFinalizing());
        SetVisible(Q("post-match-screen__finalize-spinner"), data.IsFinalizing());
    });
}

void PostMatchScreen::Dispose() {
    // Leave the fight only after the screen has closed. If something else removed the screen, that
    // also decides where to go next.
    if (std::exchange(_isLeaving, false)) {
        GameUIManager::SendUIMessage(TrovBasicMessage(TrovBasicMessage::BasicType::RestartGame));
    }
    Screen::Dispose();
}

ScreenDataPtr PostMatchDetails::MakeData() const { return std::make_shared<ModalBaseScreenData>(); }

void PostMatchDetails::OnInit() {
    ModalBase::OnInit();
    SetTitle(BannerStrings::BattleStats);
    const auto grid = std::make_shared<StatGridData>();
    MustQ<StatGrid>(*this).SetDataSource(grid);
    const auto stats = GameUIManager::Instance().Store.Select(RootSelectors::SelectGameStats);
    // Each change of the statistics builds all entries anew and replaces the grid's list. The
    // callback holds only the grid's data, not the modal.
    Subs.Add(stats.Subscribe([grid](const std::vector<GameStat>& lines) {
        std::vector<std::shared_ptr<StatEntryData>> entries;
        for (const auto& [label, value] : lines) {
            entries.push_back(std::make_shared<StatEntryData>(label, value));
        }
        grid->SetStats(toolkit::MakeItems(entries));
    }));
}

}  // namespace ui
