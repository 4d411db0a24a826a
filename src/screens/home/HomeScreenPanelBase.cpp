/*
 * Connects a tile to its entry in the store and turns presses into link messages. Bind combines
 * the entry, including its later changes, with a dynamic title, and ShowPanel writes each result
 * into the elements. Pictures are only noted by ShowImage until the owner has called LoadImages
 * once; from then on changes load at once. SetLocked switches the press handler, the styles and
 * the red dots together, and an accepted press ends in Follow.
 */
#include "screens/home/HomeScreenPanelBase.h"

#include "base/Operators.h"
#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "presentation/assets/images/client/parallax.pb.h"
#include "screens/home/DynamicPanels.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/ParallaxComponent.h"
#include "ui/widgets/base/RedDotBadge.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using engine::Ease;

namespace {

using Tween = PressTween;
constexpr Tween Down[] = {{"", Tween::Scale, 1, 0.95f, 0.2f}};
// Starts at the scale where Down ends, so a release continues from the pressed size without a
// jump.
constexpr Tween Up[] = {{"", Tween::Scale, 0.95f, 1, 0.2f, Ease::OutBack}};
constexpr PressLook Look{.Down = Down,
                         .Leave = Up,
                         .Up = Up,
                         .DownSound = "event:/Sfx/_UI/Home/UI_Home_Select",
                         .DisabledSound = "event:/Sfx/_UI/Home/UI_Generic_Fail",
                         .ClickSound = AudioEvents::Click,
                         .ClicksAfterTweens = true};

/// By then, the screen opened by the first click is there.
constexpr double SecondsBetweenClicks = 2.5;

}  // namespace

HomeScreenPanelBase::HomeScreenPanelBase() : _press(*this, Look) {
    _press.OnClick = [this] { Follow(); };
}

void HomeScreenPanelBase::Bind() {
    _press.SetTarget(Q("button"));
    // Without load info there is nothing to follow, and the tile keeps reporting that it has no
    // data.
    if (!_loadInfo) return;
    const auto& store = GameUIManager::Instance().Store;
    AddSubscription(
        base::CombineLatest(
            [](const engagement::PanelPtr& panel, const std::optional<std::string>& title) {
                // A missing title hides the tile even if its entry exists, while an empty one
                // makes ShowPanel use the title of the entry.
                return std::pair(title ? panel : nullptr, title.value_or(""));
            },
            store
                .Select(RootSelectors::HomeScreenPanelsConnector.SelectEntityById,
                        _loadInfo->PanelID())
                .SelectSwitch([](const engagement::PanelPtr& panel) {
                    // A missing entry must still emit a null value. Otherwise CombineLatest would
                    // have nothing to combine, and the tile wouldn't learn that its data is gone.
                    return panel ? panel->Changed()
                                 : base::Observable<engagement::PanelPtr>(base::Return(panel));
                }),
            GetDynamicPanelTitleAsObservable(_loadInfo->Dynamic()))
            .Subscribe([this](const std::pair<engagement::PanelPtr, std::string>& now) {
                ShowPanel(now.first.get(), now.second);
            }));
}

void HomeScreenPanelBase::ShowPanel(const engagement::IPanel* panel, const std::string& title) {
    _hasData = panel;
    SetVisible(this, _hasData);
    // Runs after `_hasData` is set, because the owner reads HasData in it, and before the return,
    // so that the loss of data is reported too.
    if (OnData) OnData();
    if (!panel) return;
    ShowImage(*panel);
    ShowText(*this, "title", title.empty() ? panel->Title() : title);
    ShowText(*this, "subtitle", panel->Subtitle());
    ShowText(*this, "description", panel->Description());
    SetVisible(Q("fade-bottom"), !panel->Description().empty());
    EnableClass("blank-panel", panel->IsBlank());
    _link = panel->CallToAction();
    std::string key = _loadInfo->RedDotKey();
    // The key from the layout takes precedence over the one from the entry.
    if (key.empty()) key = panel->RedDotKey();
    _redDotKeys.clear();
    if (!key.empty()) _redDotKeys.push_back(key);
    // Comes after the keys are collected, since it passes them on to the badge.
    SetLocked(panel->IsLocked());
}

void HomeScreenPanelBase::ShowImage(const engagement::IPanel& panel) {
    ParallaxImage image;
    if (const auto layers = panel.Image()) {
        for (const auto& layer : layers->parallax_layers()) image.Layers.push_back(layer.image());
    }
    // A single layer goes to the flat image if the document has one. No layers, several layers, or
    // a document without that element lead to the parallax component.
    const bool isFlat = image.Layers.size() == 1 && Q<TrovImage>("flat-bg-image");
    _flatImage = isFlat ? image.Layers.front() : std::string();
    if (auto* const parallax = Q<ParallaxComponent>()) {
        // For a flat picture the component gets an empty image, so that layers of an earlier
        // picture don't remain.
        parallax->SetParallaxImage(isFlat ? ParallaxImage() : image, false);
    }
    if (_mayLoadImages) LoadImages();
}

void HomeScreenPanelBase::LoadImages() {
    // Remembered even if there is no data yet, so that ShowImage can load the pictures when it
    // arrives.
    _mayLoadImages = true;
    auto* const flat = Q<TrovImage>("flat-bg-image");
    // The wall calls this on every scroll step while the tile is near, so a picture that is
    // already set isn't set again.
    if (flat && !_flatImage.empty() && flat->ImageKey() != _flatImage) flat->SetImage(_flatImage);
    auto* const parallax = Q<ParallaxComponent>();
    if (parallax && !parallax->HaveImagesLoaded()) parallax->LoadBackgroundImages();
}

void HomeScreenPanelBase::SetParallaxPosition(float position) {
    if (auto* const parallax = Q<ParallaxComponent>()) parallax->SetParallaxPosition(position);
}

void HomeScreenPanelBase::SetLocked(bool locked) {
    _press.IsEnabled = !locked;
    if (auto* const parallax = Q<ParallaxComponent>()) parallax->SetLocked(locked);
    EnableClass("locked", locked);
    if (Element* const image = Q("flat-bg-image")) image->EnableClass("desaturate", locked);
    if (Element* const text = Q("description")) text->EnableClass("locked-description", locked);
    if (Element* const fade = Q("fade-bottom")) fade->EnableClass("fade-bottom--unlocked", !locked);
    if (auto* const badge = Q<NotificationBadge>()) {
        // A locked tile follows no keys and so shows no red dots.
        _dots = FollowRedDots(*badge, locked ? std::vector<std::string>() : _redDotKeys, true);
    }
}

void HomeScreenPanelBase::Follow() {
    if (_link.empty()) return;
    // Ignore the click if another tile or the back button was tapped during this tile's animation.
    const auto* const screens = ScreenManager::Instance();
    if (screens && screens->CurrentState() != ScreenStates::ShowingScreen) return;
    const double now = engine::Time().time;
    // A click at second 10 blocks further ones until 12.5. One at second 11 is dropped and doesn't
    // extend the pause.
    if (now < _clickableFrom) {
        return engine::Log::Information("spam clicking detected - ignoring");
    }
    _clickableFrom = now + SecondsBetweenClicks;
    GameUIManager::SendUIMessage(TrovLinkMessage(_link));
}

void HomeScreenPanelBase::Dispose() {
    // This subscription wasn't handed to AddSubscription, so it is ended here.
    _dots.End();
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
