#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Fields.h"
#include "ui/foundation/elements/VisualElementData.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

/// Forward to a new screen, or backward to an earlier one.
enum class ScreenDirection { Forward, Backward };
ENUM_NAMES(ScreenDirection, Forward, Backward)

/// The names of the header's states. The game's header defines more.
struct HeaderState {
    static constexpr const char* HIDDEN = "HIDDEN";
};
struct BackgroundState {
    static constexpr const char *HIDDEN = "HIDDEN", *VISIBLE = "VISIBLE";
};
struct BackgroundType {
    static constexpr const char* DEFAULT = "DEFAULT";
};

/// The content of the header. The game's header derives its own class from it.
struct HeaderData {
    HeaderData() = default;
    virtual ~HeaderData() = default;
    explicit HeaderData(std::string state, std::string title = {},
                        std::function<void()> onBack = {})
        : Title(std::move(title)), OnBackCallback(std::move(onBack)), State(std::move(state)) {}

    std::string Title;
    std::function<void()> OnBackCallback;
    std::function<void()> OnHomeCallback;
    bool ShowQueueLocation = false;
    std::string State;
};
using HeaderDataPtr = std::shared_ptr<HeaderData>;

/// The surroundings of a screen: header, background and scrim.
struct ScreenLayout : VisualElementDataWithComputedProperties {
    /// If true, a click on the scrim closes the overlay, or goes back from the screen.
    bool ClickBlockerToDismiss = true;
    std::string HeaderTitle;
    std::optional<std::string> HeaderState;  ///< empty leaves the header as it is
    HeaderDataPtr HeaderData;  ///< replaces the header that is created from the fields above
    bool BlurBackground = false;
    std::optional<std::string> BgType = BackgroundType::DEFAULT;
    /// Called instead of going back.
    std::function<void()> OnBackOverride;
    bool IncludeBlockingScrim = true;
};

/// When and how a screen appears and disappears.
struct ScreenTransition : ScreenLayout {
    enum class PriorityType {
        Immediate,    ///< the current screen closes at once
        Queue,        ///< after all screens that are already waiting
        FrontOfQueue  ///< when the current screen closes
    };

    bool ShowTransitionIn = true;
    bool ShowTransitionOut = true;
    PriorityType priority = PriorityType::Immediate;
    std::function<void()> ShowCallback;  ///< called when the screen has appeared
    std::function<void()> HideCallback;  ///< called when the screen has disappeared
    /// Ignores the request if the same screen is already visible or next in the queue.
    bool IgnoreDuplicates = true;
    /// Whether snapshots include this screen.
    bool IsInSnapshots = true;
    /// Keeps the element of an overlay in memory, and uses it again the next time.
    bool UpdateExisting = false;
    /// How the screen was last reached. Set by the screen manager.
    std::optional<ui::ScreenDirection> ScreenDirection;
};

/// The data of a screen: its view-model, and instructions for the screen manager. It lives as long
/// as the screen's entry in the history.
class ScreenData : public ScreenTransition, public base::IWithSubscriptions {
public:
    ScreenData();

    const int DataInstanceID;
    bool IsDisposed() const { return _isDisposed; }

    void ClearSubscriptions() override { Subs.Clear(); }
    /// Ends the subscriptions. The data remains valid and can be shown again.
    virtual void Dispose() {
        _isDisposed = true;
        ClearSubscriptions();
    }

protected:
    base::DisposableCollection Subs;

private:
    bool _isDisposed = false;
};
using ScreenDataPtr = std::shared_ptr<ScreenData>;

class ScreenDataWithDetails : public ScreenData {
public:
    explicit ScreenDataWithDetails(std::string title = {}, std::string description = {})
        : Title(std::move(title)), Description(std::move(description)) {}
    std::string Title, Description;
};

/// An entry in the history or the queue.
struct ScreenStackEntry {
    std::string Id;
    ScreenDataPtr Data;

    bool IsValid() const { return !Id.empty() && Data; }
    std::string Describe() const;
};

struct OverlayOptions {
    /// For messages that block everything. They are shown among the other overlays all the same.
    bool IsSystemMessage = false;
};

/// A saved state of the screen manager: the history and the overlays, bottom first, and the queue.
struct ScreenSnapshot {
    std::string Id;
    std::vector<ScreenStackEntry> ScreenStackList, OverlayList, PendingList;
    HeaderDataPtr LastHeaderData;

    std::string Describe() const;
};

/// A message from one screen to others, sent by way of the screen manager.
struct ScreenMessage : IUIMessage {
    /// The id of the receiver; empty for all open screens.
    std::string TargetId;
};

}  // namespace ui
