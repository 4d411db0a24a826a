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

/// Forward to a new screen, or back to an earlier one.
enum class ScreenDirection { Forward, Backward };
ENUM_NAMES(ScreenDirection, Forward, Backward)

/// The names of the header's states. The game's header knows more.
struct HeaderState {
    static constexpr const char* HIDDEN = "HIDDEN";
};
struct BackgroundState {
    static constexpr const char *HIDDEN = "HIDDEN", *VISIBLE = "VISIBLE";
};
struct BackgroundType {
    static constexpr const char* DEFAULT = "DEFAULT";
};

/// What the header is to show. The game's header takes more.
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

/// How a screen is to be surrounded.
struct ScreenLayout : VisualElementDataWithComputedProperties {
    /// A click on the scrim closes the overlay, or goes back from the screen.
    bool ClickBlockerToDismiss = true;
    std::string HeaderTitle;
    std::optional<std::string> HeaderState;  ///< none leaves the header as it is
    HeaderDataPtr HeaderData;                ///< overrules what would be made of the fields above
    bool BlurBackground = false;
    std::optional<std::string> BgType = BackgroundType::DEFAULT;
    /// What going back does instead.
    std::function<void()> OnBackOverride;
    bool IncludeBlockingScrim = true;
};

/// How a screen comes and goes.
struct ScreenTransition : ScreenLayout {
    enum class PriorityType {
        Immediate,    ///< the current screen leaves at once
        Queue,        ///< after all that wait already
        FrontOfQueue  ///< as soon as the current screen leaves
    };

    bool ShowTransitionIn = true;
    bool ShowTransitionOut = true;
    PriorityType priority = PriorityType::Immediate;
    std::function<void()> ShowCallback;  ///< once it has come in
    std::function<void()> HideCallback;  ///< once it has gone
    /// Shows nothing where the same screen is on show or next in the queue.
    bool IgnoreDuplicates = true;
    /// Whether snapshots remember it.
    bool IsInSnapshots = true;
    /// Keeps an overlay's element, to be shown again.
    bool UpdateExisting = false;
    /// As it was shown last; written by the screen manager.
    std::optional<ui::ScreenDirection> ScreenDirection;
};

/// What a screen is shown with: its view-model, and what the screen manager is to do. The data of a
/// screen lives as long as its place in the history.
class ScreenData : public ScreenTransition, public base::IWithSubscriptions {
public:
    ScreenData();

    const int DataInstanceID;
    bool IsDisposed() const { return _isDisposed; }

    void ClearSubscriptions() override { Subs.Clear(); }
    /// The data can still be shown afterwards; only its subscriptions are gone.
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

/// A place in the history or the queue.
struct ScreenStackEntry {
    std::string Id;
    ScreenDataPtr Data;

    bool IsValid() const { return !Id.empty() && Data; }
    std::string Describe() const;
};

struct OverlayOptions {
    /// For messages that block everything. They lie with the other overlays.
    bool IsSystemMessage = false;
};

/// What was on show at some time: the history and the overlays, the lowest first, and the queue.
struct ScreenSnapshot {
    std::string Id;
    std::vector<ScreenStackEntry> ScreenStackList, OverlayList, PendingList;
    HeaderDataPtr LastHeaderData;

    std::string Describe() const;
};

/// What screens tell one another, through the screen manager.
struct ScreenMessage : IUIMessage {
    /// The screen that is meant; empty for all that are open.
    std::string TargetId;
};

}  // namespace ui
