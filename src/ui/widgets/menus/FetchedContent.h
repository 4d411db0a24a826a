#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

enum class ContentState { Ready, Waiting, Empty, Failed };
ENUM_NAMES(ContentState, Ready, Waiting, Empty, Failed)

/// Wraps a list or other content that has to be fetched. As long as there is nothing to show, a
/// notice takes its place: that the content is loading, that it is empty, or that it failed to
/// load, with a button to try again:
///
///     <FetchedContent name="friends" class="flex-grow" empty-text="ID_…" empty-icon="icon-…">
///       <ItemListView name="list"/>
///     </FetchedContent>
///
///     MustQ<FetchedContent>(*this, "friends")
///         .Fetch([&] { return manager.GetFriends(); },
///                [this](const Friends& friends) { return ShowFriends(friends) > 0; });
///
/// If the content arrives without being fetched, its owner or a binding sets the state.
class FetchedContent : public VisualElementWithSubscriptions {
public:
    FetchedContent();

    /// `fetch` returns a task; `show` receives its result and returns whether there is anything to
    /// see. A new call replaces an earlier one. Content that is already shown stays until the new
    /// result arrives.
    template <class F, class S>
    void Fetch(F fetch, S show) {
        OnTryAgain = [this, fetch = std::move(fetch), show = std::move(show)] {
            const auto result = fetch();
            Await(result, [result, show] { return show(result.Get()); });
        };
        const auto first = OnTryAgain;
        first();
    }
    /// Called by the button that tries again. Without it, there is no button.
    std::function<void()> OnTryAgain;

    ContentState State() const { return _state; }
    void SetState(ContentState state);
    /// Sets `Failed`, logs the error, and explains maintenance and required updates to the player.
    void Fail(const std::exception_ptr& error);
    /// Takes a text or a text id.
    void SetEmptyText(const std::string& text);
    /// Takes the icon's style class.
    void SetEmptyIcon(const std::string& icon);

    Element& ContentContainer() override { return *_content; }
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void Await(const base::AnyTask& result, std::function<bool()> show);
    void Update();
    void ShowNotice();

    const toolkit::ElementPtr _content;
    toolkit::ElementPtr _notice;  // created when there is something to report
    ContentState _state = ContentState::Ready;
    bool _isFilled = false;  // whether the last fetch returned something to show
    std::string _emptyText, _emptyIcon;
    std::string _icon;  // current style class of the notice's icon
    toolkit::ItemPtr _patience;
    LatestRequest _result;
};

}  // namespace ui
