/*
 * Lets the player choose a game mode, shows the team or the online friends for it, and starts a
 * search or sends a duel invite. Game modes, the search ticket and found matches arrive through
 * subscriptions made on binding. `_team` tells the two kinds of mode apart: it is set for a team
 * mode and null for duels, and both the play button's state and its click handler branch on it.
 * Choosing a mode stores its ID, then loads its content, then follows its availability, since
 * later steps read what earlier ones stored.
 */
#include "screens/pvp/PvPHubScreen.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "screens/pvp/BotSetup.h"
#include "screens/pvp/GameInfo.h"
#include "screens/pvp/PvPGameModeSelectionOverlay.h"
#include "screens/pvp/PvPGameModeSubScreenDuels.h"
#include "screens/pvp/PvPGameModeSubScreenNonDuels.h"
#include "screens/pvp/PvPMatchModal.h"
#include "screens/pvp/PvPRegionDisplay.h"
#include "screens/pvp/PvPSearchModal.h"
#include "toolkit/controls/Label.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/SocialHelpers.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "ui/widgets/menus/SubScreen.h"

namespace ui {

namespace {

constexpr const char* PrefsLastPvPMode = "last_pvp_mode";
constexpr const char *Buttons = "pvp-hub-screen__buttons-container",
                     *GameModeButton = "pvp-hub-screen__game-mode-button",
                     *PlayButton = "pvp-hub-screen__play-button";

}  // namespace

PvPHubScreenData::PvPHubScreenData() {
    ScreenData::HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = DuelsStrings::PvPHubScreenTitle;
}

void PvPHubScreen::OnAttach() { _cache.emplace(); }

void PvPHubScreen::OnDetach() {
    _cache.reset();
    _teamChanges.End();
    _availability.End();
    _team = nullptr;
    // Processing covers the time between the click and the first ticket, when there is already
    // something to cancel. The exchange also clears IsMatchmaking, so HandleTicket sees no change
    // if an empty ticket follows.
    if (!std::exchange(Data()->IsMatchmaking, false) && !Data()->Processing()) return;
    ScreenManager::Instance()->CloseOverlay<PvPSearchModal>();
    GameUIManager::SendUIMessage(CancelMatchMakingMessage());
}

void PvPHubScreen::Bind() {
    ui::Hide(Q(Buttons));  // until the game modes are known
    MustQFromInstance<StandardButton>(*this, PlayButton)
        .SetUp(
            StandardButtonStyle::Primary, Text{"ID_COMMON_BOOT_BASE_PLAY"},
            [this] { HandlePlayClicked(); }, StandardButtonSize::Large)
        ->SetIsEnabled(false);
    MustQFromInstance<StandardButton>(*this, GameModeButton)
        .SetUp(
            StandardButtonStyle::Tertiary, "", [this] { OpenGameModes(); },
            StandardButtonSize::Large);
    RegisterPropertyChangeCallback("Processing", [this](PvPHubScreenData& data) {
        Q(PlayButton)->EnableClass("hidden", data.Processing());
    });
    PvPRegionDisplay::BindMeasuredBestRegion(
        MustQ<toolkit::Label>(*this, "pvp-hub-screen__region-label"), Subs);
    // Without the manager no game modes arrive, and the buttons stay hidden.
    if (auto* const searches = GameUIManager::ManagerOfType<modes::MatchMakingManager>()) {
        FollowSearches(*searches);
    }
}

// Each stream is moved to the main thread, because the handlers touch the UI.
void PvPHubScreen::FollowSearches(modes::MatchMakingManager& searches) {
    Subs.Add(searches.GameModesWithMetadata().ObserveOnMainThread().Subscribe(
        [this](const auto& modes) { HandleServerGameModes(modes); }));
    Subs.Add(searches.CurrentTicketId().ObserveOnMainThread().Subscribe(
        [this](const std::string& ticket) { HandleTicket(ticket); }));
    Subs.Add(searches.OnJoinLobbyNotification().ObserveOnMainThread().Subscribe(
        [](const modes::MatchMakingManager::JoinLobbyNotification& found) {
            GameUIManager::SendUIMessage(JoinLobbyMessage(found.lobby_id()));
        }));
    Subs.Add(searches.OnBotMatchNotification().ObserveOnMainThread().Subscribe(
        [this](const BotMatchNotification& match) { HandleBotMatch(match); }));
}

void PvPHubScreen::HandleServerGameModes(
    const std::vector<platform::TypedAsset<GameModeData::GameMode>>& modes) {
    GameModes available;
    for (const auto& mode : modes) {
        available.push_back(GameModeData::CreateFrom(mode.Value, mode.Metadata.EndDate));
    }
    // Duels are added here, behind the modes from the server. Players with a social age
    // restriction don't get them, so looking up DuelsId can return null.
    if (!SocialHelpers::IsSocialAgeRestricted()) available.push_back(GameModeData::Duels());
    // Must be read before the list is replaced, because the comparison below needs the mode that
    // was shown until now.
    const GameModeData::Ptr before = FindGameMode(Data()->SelectedGameModeId());
    Data()->AvailableGameModes = std::move(available);
    // Succeeds only while the data of the drawer is still in use. An open drawer then shows the
    // new modes too.
    if (const auto choice = _choice.lock()) {
        choice->SetAvailableGameModes(Data()->AvailableGameModes);
    }
    const GameModeData::Ptr mode = ChooseGameMode();
    MustQ<FetchedContent>(*this, "pvp-hub-screen__modes")
        .SetState(mode ? ContentState::Ready : ContentState::Empty);
    SetVisible(Q(Buttons), mode != nullptr);
    if (!mode) return;
    // Don't reload the content if the mode is unchanged: the player may be choosing heroes.
    const bool isAsBefore = Q("pvp-hub-screen__content")->Q<SubScreen>()->ActiveInstance() &&
                            before && before->Id() == mode->Id() &&
                            before->GameModeOverrides == mode->GameModeOverrides;
    // The mode can be a new object even if nothing the player sees has changed, so its data
    // source, opponent name and availability are connected again.
    if (isAsBefore) return ShowGameMode(mode);
    HandleGameModeSelected(mode);
}

// Returns null if the list has no such mode, for example after an update without it. Updates
// replace the list, so look a mode up again by its ID instead of keeping the result.
GameModeData::Ptr PvPHubScreen::FindGameMode(const std::string& id) const {
    const GameModes& modes = Data()->AvailableGameModes;
    const auto found = std::ranges::find(modes, id, [](const auto& mode) { return mode->Id(); });
    return found == modes.end() ? nullptr : *found;
}

// Tries the selected mode, even if it is closed, then the saved one if it is live, then duels, the
// first live mode and finally the first of the list. With a closed A, a live B, no duels, no
// selection and A saved, the result is B. If B is closed too, it is A. Null means that the list is
// empty.
GameModeData::Ptr PvPHubScreen::ChooseGameMode() const {
    const GameModes& modes = Data()->AvailableGameModes;
    if (auto mode = FindGameMode(Data()->SelectedGameModeId())) return mode;
    const auto last = FindGameMode(engine::Preferences::GetString(PrefsLastPvPMode));
    if (last && last->IsLive()) return last;
    if (auto mode = FindGameMode(GameModeData::DuelsId)) return mode;
    const auto live = std::ranges::find_if(modes, [](const auto& mode) { return mode->IsLive(); });
    return live != modes.end() ? *live : modes.empty() ? nullptr : modes.front();
}

void PvPHubScreen::HandleGameModeSelected(const GameModeData::Ptr& mode) {
    if (mode->IsLive()) {  // links also lead to modes that are closed
        engine::Preferences::SetString(PrefsLastPvPMode, mode->Id());
        engine::Preferences::Save();
    }
    // Stored before the content is loaded, because UpdatePlayButtonState, which the content can
    // trigger, finds the mode by this ID.
    Data()->SetSelectedGameModeId(mode->Id());
    // Sets or clears `_team`, so it has to come before ShowGameMode, whose availability callback
    // writes the read-only state to `_team`.
    mode->IsDuels() ? ShowFriends() : ShowTeamFor(mode);
    ShowGameMode(mode);
    ScreenManager::Instance()->SetHeaderState(std::make_shared<HeaderData>(
        TrovHeaderState::SHOW_BACK,
        CommonStrings::ScreenTitle(DuelsStrings::PvPHubScreenTitle, mode->LabelText())));
}

void PvPHubScreen::ShowTeamFor(const GameModeData::Ptr& mode) {
    const auto team = std::make_shared<DuelTeam>(mode->Mode.get());
    _team = std::make_shared<PvPGameModeSubScreenNonDuelsData>(team);
    // Follows the team only after `_team` is set, because UpdatePlayButtonState reads it.
    _teamChanges = team->Follow([this] { UpdatePlayButtonState(); });
    MustQFromInstance<SubScreen>(*this, "pvp-hub-screen__content")
        .LoadContent("PvPGameModeSubScreenNonDuels", _team);
}

void PvPHubScreen::ShowFriends() {
    _teamChanges.End();
    // From here on UpdatePlayButtonState and HandlePlayClicked treat the mode as a duel and look
    // at `_opponent`.
    _team = nullptr;
    const auto friends = std::make_shared<PvPGameModeSubScreenDuelsData>();
    friends->OnSelectPlayer = [this](const PlayerRow& player) {
        _opponent = player;
        // Looked up on each call instead of captured, because a new list from the server can
        // replace the mode object while the friends stay on screen.
        if (const auto duels = FindGameMode(GameModeData::DuelsId)) {
            duels->SetOpponentPlayerName(player ? player->Name() : "");
        }
        UpdatePlayButtonState();
    };
    MustQFromInstance<SubScreen>(*this, "pvp-hub-screen__content")
        .LoadContent("PvPGameModeSubScreenDuels", friends);
}

void PvPHubScreen::ShowGameMode(const GameModeData::Ptr& mode) {
    const auto button = MustQFromInstance<StandardButton>(*this, GameModeButton).GetOrCreateData();
    button->SetLabelText(mode->LabelText());
    button->SetIcon(mode->Icon());
    // Repeated here for a mode object that has come with a new list and wasn't there when the
    // friend was chosen.
    mode->SetOpponentPlayerName(_opponent ? _opponent->Name() : "");
    MustQFromInstance<GameInfo>(*this, "pvp-hub-screen__game-mode").SetDataSource(mode);
    FollowAvailability(mode);
}

void PvPHubScreen::OpenGameModes() {
    // The drawer copies this callback into the modes' OnClick, where it can remain after the
    // drawer has closed, hence the WhileAlive around a lambda that uses `this`. An ID that has
    // left the list in the meantime is ignored.
    const auto select = WhileAlive(*this, [this](const std::string& id) {
        if (const auto mode = FindGameMode(id)) HandleGameModeSelected(mode);
    });
    const auto choice =
        std::make_shared<PvPGameModeSelectionOverlayData>(Data()->AvailableGameModes, select);
    _choice = choice;
    ScreenManager::Instance()->ShowOverlay<PvPGameModeSelectionOverlay>(choice);
}

void PvPHubScreen::FollowAvailability(const GameModeData::Ptr& mode) {
    _availability =
        mode->Window.Observe().ObserveOnMainThread().Subscribe([this, mode](AvailabilityState now) {
            // The lambda shares ownership of the mode, so the mode stays alive while it is
            // followed, even if the list drops it. `_team` is read on each call, so the state goes
            // to the team that is on screen now.
            mode->SetAvailability(now);
            if (_team) _team->SetIsReadOnly(!mode->IsLive());
            UpdatePlayButtonState();
        });
}

void PvPHubScreen::UpdatePlayButtonState() {
    const auto mode = FindGameMode(Data()->SelectedGameModeId());
    const bool isLive = mode && mode->IsLive();
    const auto button = MustQFromInstance<StandardButton>(*this, PlayButton).GetOrCreateData();
    button->SetIsEnabled(isLive && (_team ? _team->Team->Fighters->Team().size() == DuelTeam::Size
                                          : _opponent != nullptr));
    // The hint appears only if the player can do something about it. A live mode with an
    // incomplete team asks for heroes, while a closed mode disables the button without a hint,
    // even if the team is complete.
    button->SetPopperWhenDisabled(isLive);
    button->SetPopperText(
        Text{_team ? "ID_SCREENS_PVP_BASE_CHOOSE_TEAM" : "ID_SCREENS_PVP_BASE_CHOOSE_FRIEND"});
}

// Relies on UpdatePlayButtonState, which enables the button only with a chosen friend or a full
// team. Without that, `_opponent` could be null or the fighters at 0 and 1 missing.
void PvPHubScreen::HandlePlayClicked() {
    const std::shared_ptr<PvPHubScreenData> data = Data();
    // Ignores another click while a request is under way.
    if (data->Processing()) return;
    data->SetProcessing(true);
    // Captures the data instead of `this`, so a reply that comes after the screen has gone changes
    // only the data.
    const auto done = [data](const auto&...) { data->SetProcessing(false); };
    if (!_team) {
        GameUIManager::SendUIMessage(
            TrovSendDuelInvite(_opponent->PlayerID(), FriendsStrings::DuelInviteMessageText), done,
            done);
        return;
    }
    GameUIManager::SendUIMessage(
        StartMatchMakingMessage(data->SelectedGameModeId(), _team->Team->Fighters->At(0),
                                _team->Team->Fighters->At(1)),
        done, done);
}

void PvPHubScreen::HandleTicket(const std::string& ticket) {
    Data()->SetProcessing(false);
    const bool isSearching = !ticket.empty();
    // Acts only when a search starts or ends. From no ticket to "a" the modal opens, from "a" to
    // "b" nothing happens, and from "b" to an empty ticket it closes.
    if (std::exchange(Data()->IsMatchmaking, isSearching) == isSearching) return;
    auto& screens = *ScreenManager::Instance();
    if (isSearching) {
        screens.ShowOverlay<PvPSearchModal>(std::make_shared<PvPSearchModalData>());
    } else {
        screens.CloseOverlay<PvPSearchModal>();
    }
}

void PvPHubScreen::HandleBotMatch(const BotMatchNotification& match) {
    auto setup = zek::assets::proto2any::common::TryUnpack<BotSetup::Message>(match.game_setup());
    // A message that can't be unpacked or lacks either side is reported to the player, and no
    // match is opened.
    if (!setup || !setup->has_player_setup() || !setup->has_bot_setup()) {
        engine::Log::Error("PvPHubScreen: the server's message contains no match");
        ModalUtils::InformOfUnexpected();
        return;
    }
    const auto bot =
        std::make_shared<BotSetup>(std::make_shared<const BotSetup::Message>(*std::move(setup)));
    // The same object serves as both arguments of the modal's data, so they share one setup.
    ScreenManager::Instance()->ShowOverlay<PvPMatchModal>(
        std::make_shared<PvPMatchModalData>(bot, bot));
}

}  // namespace ui
