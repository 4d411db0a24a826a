/*
 * Binds a volume's data to its spine, lays out one element per book and folds that row open or
 * shut. Changes in the data arrive through the callbacks set up in Bind; a new book list rebuilds
 * the row and goes through SetExpanded, which sizes the holder to fit. A tap travels the other
 * way: it plays the flashes and, after a short delay, hands the volume's ID to the owner, who may
 * answer by calling SetExpanded.
 */
#include "screens/missions/select/Volume.h"

#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using engine::Ease;

namespace {

constexpr float BookSpacing = 16, BookWidth = 154, LastSpacing = 12;

using Tween = PressTween;
constexpr const char* Spine = "volume-selector";
// Down ends at the scale where Up starts, 0.85, so the two values must change together or the
// spine jumps on release.
constexpr Tween Down[] = {{Spine, Tween::Scale, 1, 0.85f, 0.25f}};
constexpr Tween Leave[] = {{Spine, Tween::Scale, {}, 1, 0.15f}};
constexpr Tween Up[] = {{Spine, Tween::Scale, 0.85f, 1, 0.25f, Ease::OutBack}};
constexpr PressLook Look{.Down = Down, .Leave = Leave, .Up = Up};

/// The flashes over a spine when it is tapped. They move from one position to another, in percent
/// of its height.
constexpr struct {
    // While it moves, a flash fades from Opacity to 0. In each row the fade lasts as long as the
    // move, so both end together.
    const char* Name;
    float From, To, Seconds, Opacity, FadeSeconds;
    Ease Move;
} flashes[] = {{"halftone-flash", -100, 0, 0.75f, 1, 0.75f, Ease::OutCirc},
               {"location-flash", 0, -100, 0.4f, 0.5f, 0.4f, Ease::InCirc},
               {"grad-flash", 0, 100, 0.25f, 0.5f, 0.25f, Ease::InCirc}};

// Indexed by the number of the spine type, so the order must match SpineTypeEnum, as it does in
// GetBackgroundType.
constexpr const char* spineClasses[] = {"harbour", "rooftop", "courtyard", "foundry", "default"};

void ReportExpanded() {
    GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::VolumeExpanded));
}

}  // namespace

Volume::Volume() : _press(*this, Look) {
    _press.OnClick = [this] { Toggle(); };
}

void Volume::Bind() {
    _press.SetTarget(Q("volume-button"));
    RegisterPropertyChangeCallback("SpineType", [this](VolumeData& data) {
        AddClass(spineClasses[static_cast<int>(data.SpineType())]);
    });
    RegisterPropertyChangeCallback(
        "Title", [this](VolumeData& data) { WriteText(*this, "title", data.Title()); });
    RegisterPropertyChangeCallback("SubTitle", [this](VolumeData& data) {
        ShowText(*this, "subtitle", StringUtils::ToUpper(data.SubTitle()));
    });
    RegisterPropertyChangeCallback("Image", [this](VolumeData& data) {
        if (auto* const picture = Q<TrovImage>("hero-logo")) picture->SetImageOrNone(data.Image());
    });
    RegisterPropertyChangeCallback("IsLocked", [this](VolumeData& data) {
        EnableClass("locked", data.IsLocked());
        EnableClass("bookmarked", !data.IsLocked());
    });
    RegisterPropertyChangeCallback("Books", [this](VolumeData& data) { MakeBooks(data.Books()); });
}

void Volume::MakeBooks(const VolumeData::BookList& books) {
    Element& holder = MustQ(*this, "book-holder");
    holder.Clear();
    // _books holds bare pointers to elements in the holder, so both are emptied together.
    _books.clear();
    float width = 0;
    for (const BookDataPtr& data : books) {
        auto& book = AddInstance<Book>(holder);
        // Here width is what the earlier books take up: the first book lands at 16, the second at
        // 170 + 16 = 186, the third at 356.
        AbsoluteAt(*book.Parent(), width + BookSpacing);
        width += BookSpacing + BookWidth;
        book.SetName(data->Id());
        book.SetDataSource(data);
        book.OnSelected = [this](Book& selected) {
            if (const auto listener = OnBookSelected) listener(selected);
        };
        _books.push_back(&book);
    }
    // If books are added during the animation, it starts over with them: tutorials wait for its
    // end.
    const bool isUnfolding = _isExpanded && _animExpand.IsPlaying();
    // Clearing the flag makes SetExpanded see a change from closed to open, so it fades in all the
    // books and reports the end. In the other case the state stays as it was and only the new
    // width has to be applied, without animation.
    if (isUnfolding) _isExpanded = false;
    SetExpanded(isUnfolding || _isExpanded, !isUnfolding);
}

void Volume::SetExpanded(bool isExpanded, bool skipAnim) {
    using namespace MarbolenTween;
    // With skipAnim the rest runs even if the state is unchanged, because MakeBooks needs it to
    // fit the holder to a new number of books.
    if (!skipAnim && isExpanded == _isExpanded) {
        // Tutorials that open a volume wait for this event, even if the volume is already open.
        if (isExpanded && !_animExpand.IsPlaying()) ReportExpanded();
        return;
    }
    Element& holder = MustQ(*this, "book-holder");
    const bool wasExpanded = std::exchange(_isExpanded, isExpanded);
    EnableClass("volume--open", isExpanded);
    // Three books need 3 * 170 + 12 = 522: the last one starts at 356, ends at 510 and leaves 12
    // free.
    const float width =
        isExpanded ? static_cast<float>(_books.size()) * (BookSpacing + BookWidth) + LastSpacing
                   : 0;
    const auto expand = _animExpand.Begin();
    expand->TimeScale = 1.25f;
    expand->Insert(0, Width(holder, width, 0.35f, Ease::InOutQuad));
    expand->Insert(0,
                   Fade(MustQ(*this, "volume-bg"), isExpanded ? 0.69f : 0, 0.35f, Ease::InOutQuad));
    expand->Insert(0, MarginLeft(*Parent(), isExpanded ? LastSpacing : 0, 0.35f, Ease::InOutQuad));
    float start = 0;
    for (Book* const book : _books) {
        if (!isExpanded || wasExpanded) break;
        // The fades start 0.12 apart, the third at 0.24. Without this line a book would be visible
        // until its turn comes.
        book->InlineStyle().SetOpacity(0);
        expand->Insert(start, FadeFromTo(*book, 0, 1, 0.25f, Ease::InOutQuad));
        expand->Insert(start, ScaleFromTo(*book, 0.25f, 0.55f, 1, Ease::InOutQuad));
        start += 0.12f;
    }
    if (isExpanded && !wasExpanded) expand->OnComplete = ReportExpanded;
    if (skipAnim) _animExpand.End(true);
}

void Volume::Toggle() {
    using namespace MarbolenTween;
    const auto sequence = _animFlash.Begin();
    for (const auto& flash : flashes) {
        Element* const element = Q(flash.Name);
        if (!element) continue;
        sequence->Insert(
            0, TopFromTo(*element, flash.From, flash.To, flash.Seconds, flash.Move, 0, {}, true));
        sequence->Insert(0, FadeFromTo(*element, flash.Opacity, 0, flash.FadeSeconds));
    }
    // The delay lets the flashes start before the owner reacts. The ID is read when the delayed
    // call runs, not at the tap.
    Schedule([this](auto) {
        if (const auto toggled = OnVolumeToggled) toggled(DataSourceOfType()->Id());
    })->ExecuteLater(120);
}

}  // namespace ui
