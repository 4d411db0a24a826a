/*
 * Fills three stat groups from separate sources. Bind prepares blank values and tooltips, and
 * OnAttach then starts the loading that PlayerId calls for. For the local player, power and hero
 * count follow a subscription to the roster, while fights won are fetched once per attachment. For
 * another player only that fetch runs. A source whose manager is missing leaves its value blank.
 */
#include "screens/system/FeaturedStats.h"

#include <algorithm>
#include <set>

#include "engine/device/Log.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/login/LoginManager.h"
#include "pursuits/leaderboards/GameStatsManager.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/SocialHelpers.h"
#include "ui/widgets/stats/StatWidgets.h"

namespace ui {

using namespace PlayerProfileStrings;
using pursuits::GameStatsManager;

namespace {

struct Stat {
    const char *Part, *Icon;
    Text Label;
    const char* TooltipId;
    Text Explanation;
};
constexpr Stat Power{"stat-power", "icon-stat-power", TeamPower, "total_power", PowerTT};
constexpr Stat Heroes{"stat-legends", "icon-hero", Legends, "legend_count", LegendsTT};
constexpr Stat Fights{"stat-wins", "icon-trophy", Wins, "fights_won", WinsTT};

/// Returns the average power of the four strongest heroes. `heroes` must be sorted by power.
int TeamPowerOf(const heroes::CharactersManager::CharacterList& heroes) {
    // With fewer than four heroes the average is taken over those present: powers 300 and 101 give
    // 401 / 2 = 200, as integer division drops the rest. With 400, 300, 200, 100 and 50 the fifth
    // is ignored and the result is 250.
    const size_t count = std::min<size_t>(heroes.size(), 4);
    int sum = 0;
    for (size_t i = 0; i < count; ++i) sum += heroes[i]->PowerLevel();
    // An empty roster gives 0 instead of a division by zero.
    return count == 0 ? 0 : sum / static_cast<int>(count);
}

void SetValue(toolkit::Element& stats, const Stat& stat, const std::string& value) {
    MustQFromInstance<StatGroup>(stats, stat.Part)
        .SetDataAddressable(stat.Icon, StringUtils::ToUpper(std::string(stat.Label)), value);
}

}  // namespace

void FeaturedStats::Bind() {
    // Binding again starts from an empty list, so there is one explanation per stat.
    _explanations.clear();
    for (const Stat* const stat : {&Power, &Heroes, &Fights}) {
        SetValue(*this, *stat, "");
        auto& explained = MustQFromInstance(*this, stat->Part, "stat-icon");
        _explanations.push_back(std::make_unique<Explanation>(explained));
        _explanations.back()->Set(stat->TooltipId, "", stat->Explanation, UIPosition::Right);
    }
}

void FeaturedStats::OnAttach() {
    // The roster manager is asked only about the local player, so these two groups are hidden for
    // others.
    SetVisible(Q(Power.Part), PlayerId.empty());
    SetVisible(Q(Heroes.Part), PlayerId.empty());
    if (!PlayerId.empty()) return base::FireAndForget(FetchFightsWon(PlayerId));

    if (const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>()) {
        Subs.Add(heroes->ObserveCharactersByPowerLevel().ObserveOnMainThread().Subscribe(
            [this](const heroes::CharactersManager::CharacterList& list) {
                std::set<std::string> templates;
                // The set counts each template once, so two heroes with the same template ID add
                // one to the number shown.
                for (const auto& hero : list) templates.insert(hero->TemplateID());
                SetValue(*this, Power, StringUtils::FormatNumber(TeamPowerOf(list)));
                SetValue(*this, Heroes, std::to_string(templates.size()));
            }));
    }
    if (const auto* const login = GameUIManager::ManagerOfType<platform::LoginManager>()) {
        base::FireAndForget(FetchFightsWon(login->LocalPlayerID()));
    }
}

// The ID is taken by value, because the coroutine goes on after its caller has returned and a
// reference could dangle.
base::Task<> FeaturedStats::FetchFightsWon(std::string playerId) {
    // Keeps the element alive while the request is pending, since the code after the await uses
    // its members.
    const auto self = shared_from_this();
    auto* const stats = GameUIManager::ManagerOfType<GameStatsManager>();
    if (!stats || playerId.empty()) co_return;
    try {
        const char* const key = GameStatsManager::GameStatFightsWonKey;
        auto values = co_await stats->GetStatsForPlayer(playerId, {key});
        SetValue(*this, Fights, StringUtils::FormatNumber(static_cast<int64_t>(values[key])));
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Loading a player's stats");
        // If the element has left the panel in the meantime, the failure is logged but the player
        // sees no toast.
        if (!GetPanel()) co_return;
        GameUIManager::SendUIMessage(TrovToastMessage(
            {.Title = PlayerId.empty()
                          ? std::string(StatsError)
                          : StringUtils::Format(
                                FriendStatsError,
                                TrovUtils::Highlight(SocialHelpers::NameOf(playerId)))}));
    }
}

}  // namespace ui
