/*
 * Runs the home menu: it places the server's menu entries on buttons that already exist in the
 * document, and opens the hero's details on a tap. Bind subscribes to the store and to a pose
 * shared by all instances, and each emission redraws its part of the screen. ShowSideNavs sorts
 * entries by location and gives them to ShowSideNav one button at a time. The show and hide
 * sequences both come from one animation member.
 */
#include "screens/home/HomeMenuScreen.h"

#include "base/Operators.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "engine/device/Log.h"
#include "screens/herodetails/HeroInspectScreen.h"
#include "screens/home/PopTweens.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace ui {

namespace {

// One subject serves the whole program. It starts with an empty string and gives its latest value
// to each new subscriber, which is how a pose set earlier reaches a screen created later.
const base::BehaviorSubject<std::string>& No3DModelPose() {
    static const base::BehaviorSubject<std::string> pose;
    return pose;
}

/// The icon and notifications of a menu entry. They depend on the entry's own icon, or else on its
/// button.
struct Decoration {
    // Button is compared with the name of the button's parent, not of the button. Icon is both a
    // key to search by and the icon that is shown.
    const char *Button, *Icon;
    std::vector<std::string> NotificationKeys;
    bool ShowNotificationCount = false;
};

// An entry's own icon takes precedence over its place. "icon_hs_store" on "button-roster" finds
// the store's row, and an empty icon there finds the roster's. An icon that is not in the table
// gives null; the button's name isn't tried then.
const Decoration* DecorationOf(const std::string& icon, const std::string& button) {
    namespace Keys = engagement::RedDotKeys;
    static const Decoration decorations[] = {
        {"button-summon", "icon_hs_summon_legend", {}},
        {"button-inventory", "icon_hs_inventory", {}},
        {"button-store", "icon_hs_store", {}},
        {"button-roster", "icon_hs_roster", {Keys::Roster}},
        {"button-objectives", "icon_hs_objectives", {Keys::ObjectivesTag("home").Value()}, true},
        {"button-social", "icon_hs_social", {Keys::Social}, true},
    };
    const auto* const found = std::ranges::find_if(decorations, [&](const Decoration& one) {
        return icon.empty() ? one.Button == button : one.Icon == icon;
    });
    return found == std::end(decorations) ? nullptr : found;
}

void ShowSideNav(StandardButton& button, const engagement::SideNav& sideNav, bool isEnabled) {
    // The button's data is reused for whichever entry lands on it, so every property is written
    // each time, including the empty values that clear what the previous entry set.
    const auto data = button.GetOrCreateData();
    const Decoration* const decoration = DecorationOf(sideNav.Icon(), button.Parent()->Name());
    // Without a decoration, the server's icon is used as it is.
    data->SetIcon(decoration ? decoration->Icon : sideNav.Icon());
    data->SetShowNotificationCount(decoration && decoration->ShowNotificationCount);
    data->SetNotificationKeys(decoration ? decoration->NotificationKeys
                                         : std::vector<std::string>());
    data->SetLabelText(sideNav.Label());
    // The link is copied, as the handler outlives this call's reference to the entry.
    data->OnClick = [link = sideNav.CallToAction()](auto&) {
        engagement::LinkRoutingManager::Instance().ProcessURL(link);
    };
    // A button is disabled by a tutorial or by a lock, but only a lock has an explanation to show.
    // A button that just the tutorial disables therefore gets no popper.
    data->SetIsEnabled(isEnabled && !sideNav.IsLocked());
    data->SetPopperWhenDisabled(sideNav.IsLocked());
    data->SetPopperText(sideNav.LockedDescription());
}

// Accepts null, so it can wrap a lookup of an optional element.
toolkit::Element* ParentOf(toolkit::Element* element) {
    return element ? element->Parent() : nullptr;
}

}  // namespace

HomeMenuScreenData::HomeMenuScreenData() {
    BgType = TrovBackgroundType::EMPTY_HOME;
    HeaderData =
        std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_FULL, ResourceBarState::Currencies);
}

void HomeMenuScreen::SetNo3DModelPose(const std::string& image) { No3DModelPose().OnNext(image); }

base::Observable<std::string> HomeMenuScreen::No3DModelPoseAsObservable() {
    return No3DModelPose();
}

// A group that the document lacks gives an empty list, so the callers' loops simply do nothing.
std::vector<StandardButton*> HomeMenuScreen::ButtonsIn(const char* group) {
    Element* const container = Q(group);
    return container ? container->All<StandardButton>() : std::vector<StandardButton*>();
}

void HomeMenuScreen::OnInit() {
    GameUIManager::SendUIMessage(TrovSetPresenceMessage(PresenceStrings::HomePresenceText));
}

void HomeMenuScreen::Bind() {
    const auto& store = GameUIManager::Instance().Store;
    // The entries and the exceptions are combined because a change of either alters which buttons
    // are enabled. Nothing is shown until both have emitted once; after that, each change brings
    // the latest of both.
    AddSubscription(
        base::CombineLatest(
            [](const SideNavs& sideNavs, const std::optional<Names>& exceptions) {
                return std::pair(sideNavs, exceptions);
            },
            store.Select(RootSelectors::HomeSideNavsConnector.SelectEntities),
            store.Select(RootSelectors::SelectDisabledHomeExceptions))
            .Subscribe([this](const auto& shown) { ShowSideNavs(shown.first, shown.second); }));
    AddSubscription(
        store.Select(RootSelectors::SelectServerInfo).Subscribe([this](const auto& info) {
            ShowServerInfo(info.get());
        }));
    // The subject emits on subscription, so this also sets the initial state: an empty name hides
    // the picture.
    AddSubscription(No3DModelPose().Subscribe([this](const std::string& image) {
        auto* const pose = Q<TrovImage>("no-3d-models-image");
        if (!pose) return;
        pose->SetImageOrNone(image);
        SetVisible(pose, !image.empty());
    }));
    FollowTapsOnHero();
}

void HomeMenuScreen::FollowTapsOnHero() {
    Element* const area = Q("temp-inspect-button");
    if (!area) return;
    // The start of the press is kept to measure, at the click, how far the pointer has moved.
    Subs.Add(area->On<toolkit::PointerDownEvent>(
        [this](const auto& down) { _heroPressedAt = down.Position; }));
    Subs.Add(area->On<toolkit::ClickEvent>([this](const auto& click) {
        // A drag across the hero turns the hero instead.
        constexpr float mostMovement = 8;
        const auto hero = GameUIManager::Instance().Store.State()->HeroModelStatus;
        const bool isThere = hero && hero->Status == HeroModelStatus::Staged;
        // The hero must be staged and the pointer nearly still. A move by (3, 4) has length 5 and
        // opens the screen; one by (6, 8) has length 10 and doesn't. Exactly 8 still counts as a
        // tap.
        if (!isThere || (click.Position - _heroPressedAt).Length() > mostMovement) return;
        ScreenManager::Instance()->ShowScreen<HeroInspectScreen>(
            std::make_shared<HeroInspectScreenData>());
    }));
}

void HomeMenuScreen::ShowSideNavs(const SideNavs& sideNavs,
                                  const std::optional<Names>& exceptions) {
    // Unset exceptions mean that nothing is disabled. A list, even an empty one, disables the
    // elements with the class "tutorial-disable" except those it names; elements without the class
    // stay enabled.
    const auto isEnabled = [&](const Element& element) {
        return !exceptions || !element.HasClass("tutorial-disable") ||
               std::ranges::find(*exceptions, element.Name()) != exceptions->end();
    };
    std::map<std::string, SideNavs> groups;
    for (const auto& group : engagement::GroupByLocation(sideNavs)) {
        // Taking the location from the first entry requires that no group is empty.
        groups[group.front()->Location()] = group;
    }
    for (const auto& [location, container] :
         {std::pair("left", "top-left"), {"bottom", "bottom-left"}, {"right", "bottom-right"}}) {
        // Moving the group out leaves an empty one behind, which marks the location as handled for
        // the warning below. A location without entries is created empty here, and its buttons are
        // hidden.
        const SideNavs group = std::exchange(groups[location], {});
        size_t place = 0;
        for (StandardButton* const button : ButtonsIn(container)) {
            const bool isUsed = place < group.size();
            // Entries fill the buttons in order. With two entries and three buttons, the third
            // button's parent is hidden; entries beyond the last button are not shown.
            if (isUsed) ShowSideNav(*button, *group[place++], isEnabled(*button->Parent()));
            SetVisible(button->Parent(), isUsed);
        }
    }
    if (Element* const banner = Q("MOTDBanner")) {
        // The banner appears only for an unlocked entry with the ID "motd"; other entries at this
        // location don't show it.
        const bool hasMotd = std::ranges::any_of(groups["banner"], [](const auto& sideNav) {
            return sideNav->ID() == "motd" && !sideNav->IsLocked();
        });
        SetVisible(banner, hasMotd && isEnabled(*banner));
    }
    // The banner isn't a button group, so its entries must be gone before the leftovers are
    // reported.
    groups.erase("banner");
    for (const auto& [location, group] : groups) {
        if (group.empty()) continue;
        engine::Log::Warning("Could not find appropriate button group for " + location);
    }
}

void HomeMenuScreen::ShowServerInfo(const zek::services::login::game::v1::ServerInfo* info) {
    // Missing information and a label not meant for this screen both end as empty text.
    ShowText(*this, "server-info-label",
             info && info->include_on_home_screen() ? info->home_screen_label() : std::string());
}

std::shared_ptr<engine::Sequence> HomeMenuScreen::ShowSequence(Callback done, Direction direction) {
    // The starting value depends on the direction: coming back begins at 1.25, any other way at 0.
    const float from = direction == ScreenDirection::Backward ? 1.25f : 0;
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = std::move(done);
    // In the first frame, the buttons have no icons yet.
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.1f));
    if (Element* const play = Q("button-play")) PopTweens::Show(*sequence, 0, *play, from);
    // The banner's parent is animated, as in HideSequence, so both sequences act on the same
    // element. It starts 0.24 after the play button.
    if (Element* const banner = ParentOf(Q("MOTDBanner"))) {
        PopTweens::Show(*sequence, 0.24f, *banner, from);
    }
    // Sent while the sequence is being built, before the caller can play it to its end.
    GameUIManager::SendUIMessage(
        TrovHeroDetailsMessage(TrovHeroDetailsMessage::HeroDetailsType::OnHome));
    return sequence;
}

std::shared_ptr<engine::Sequence> HomeMenuScreen::HideSequence(Callback done, Direction direction) {
    const float to = direction == ScreenDirection::Backward ? 0 : 0.85f;
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = std::move(done);
    for (Element* const part : {Q("button-play"), ParentOf(Q("MOTDBanner"))}) {
        if (part) PopTweens::Hide(*sequence, 0, *part, to);
    }
    for (const char* const group : {"top-left", "bottom-left"}) {
        // The offset restarts for each group, so both groups leave at the same time while their
        // buttons follow one another at 0, 0.04, 0.08 and so on. Hidden buttons take up a step
        // too.
        float at = 0;
        for (StandardButton* const button : ButtonsIn(group)) {
            PopTweens::Hide(*sequence, at, *button->Parent(), to);
            at += 0.04f;
        }
    }
    return sequence;
}

}  // namespace ui
