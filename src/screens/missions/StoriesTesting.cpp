/*
 * Runs screens on a test client that has been given its content and logged in. The constructor
 * prepares the client first and opens the screens last; tests then advance both together by time,
 * by condition or by tapping. Reopening replaces the screens but keeps the client and its
 * progress.
 */
#include "screens/missions/StoriesTesting.h"

#include "base/testing/Waiting.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/gamestore/GamestoreManager.h"
#include "engine/device/Preferences.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/ActivitiesService.h"
#include "modes/fighting/FightingManager.h"
#include "modes/fighting/MissionInterludeManager.h"
#include "modes/rifts/RiftsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "player/assets/activities/common/activities.pb.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "ui/core/store/Actions.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/LocalizedLabel.h"

namespace ui {

namespace {

// Reports the same entity ID in each test, so that test data can name the player.
class LocalPlayer : public platform::Manager, public platform::ILocalEntityProvider {
public:
    explicit LocalPlayer(platform::Root& root) : Manager(root, "login") {}
    std::string LocalEntityID() const override { return "me"; }
    std::string LocalParentID() const override { return ""; }
};

}  // namespace

using platform::CreateManager;

StoriesTest::StoriesTest()
    : MissionsTest(
          {CreateManager<LocalPlayer>, CreateManager<platform::StatTypesManager>,
           CreateManager<platform::TagsManager>, CreateManager<economy::GamestoreManager>,
           CreateManager<heroes::GearsManager>, CreateManager<heroes::CharactersManager>,
           CreateManager<modes::FightingManager>, CreateManager<modes::MissionInterludeManager>,
           CreateManager<modes::RiftsManager>, CreateManager<pursuits::ActivitiesManager>}) {
    client.Server.Get<localserver::ActivitiesService>();
    // The category has to be in place before the content is loaded and the player logs in.
    client.Assets.Put("activities", "prg",
                      platform::Parse<pursuits::ActivitiesManager::Category>("max_active: 1"));
    LoadContent();
    Login();
    // Waits for the activities, so that the screens don't open before this step is done.
    client.Get<pursuits::ActivitiesManager>().OnLogin().Get();
    LocalizedLabel::SetGetLocalizedTextForKey([](const std::string& id, const auto& show) {
        // A key without an English text is shown as the key itself, which keeps the label
        // recognizable in a test.
        const std::string text = EnglishText(id);
        show(text.empty() ? id : text);
    });
    Reopen(Outputs::None, 1280);
}

StoriesTest::~StoriesTest() {
    // The screens go first, while the client that they use still exists. The text lookup is shared
    // by all labels, so it is reset for whatever runs next.
    Stage.reset();
    LocalizedLabel::SetGetLocalizedTextForKey({});
}

void StoriesTest::Reopen(Outputs output, float width) {
    Stage.reset();
    Stage.emplace(std::map<std::string, std::string>(), output, width);
    // Preferences and messages left by the former screens would otherwise show up in the next part
    // of a test.
    engine::Preferences::DeleteAll();
    Sent.clear();
    _messages = GameUIManager::OnUIMessage().Subscribe(
        [this](const UICommand& command) { Sent.push_back(command); });
    // Comes after the subscription, so that messages caused by the new root are collected too.
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
}

void StoriesTest::Run(float seconds) {
    // Advances in steps of 0.1 seconds, the client before the screens, so that the screens see its
    // newest state. The 0.5 seconds after a tap make five steps.
    for (float passed = 0; passed < seconds; passed += 0.1f) {
        client.Root->Update();
        Stage->Run(0.1f);
    }
}

void StoriesTest::RunUntil(const std::function<bool()>& condition) {
    // Updates the client between checks. `Await` depends on this, since blocking on a task would
    // leave the client without updates.
    base::RunFramesUntil(condition, [this] {
        client.Root->Update();
        Stage->Test.Application.Run(1);
    });
}

void StoriesTest::Tap(const toolkit::Element& element) {
    Stage->Test.Tap(element);
    Run(0.5f);
}

}  // namespace ui
