/*
 * Builds a row of volumes in a scroll view and animates it: the volumes slide in, open or close as
 * their data says, and give way to a selected book. Bind has to run first, because SetData and the
 * scrolling use the view it finds. SetData replaces the volumes and plays Enter, which ends in
 * UpdateData. Taps on volumes and books are passed on to the owner, who can change the data and
 * call UpdateData again.
 */
#include "screens/missions/select/VolumeAndBookSelect.h"

#include <algorithm>

#include "engine/math/Math.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;

namespace {
constexpr float SpineWidth = 88;
constexpr float ScrollDecelerationRate = 0.001f;
}  // namespace

void VolumeAndBookSelect::Bind() {
    _scrollView = &MustQ<toolkit::ScrollView>(*this, "volume-scroll-view");
    _scrollView->SetDecelerationRate(ScrollDecelerationRate);
    _scrollView->Viewport().InlineStyle().SetOverflow(toolkit::Overflow::Visible);
}

void VolumeAndBookSelect::SetData(VolumeList volumes) {
    // The lists are compared by pointer. VolumesOf reuses the data of known volumes, so a mere
    // change of progress keeps the elements and plays no entrance.
    if (std::exchange(_data, std::move(volumes)) == _data) return;
    _scrollView->Clear();
    _volumes.clear();
    for (const VolumeDataPtr& data : _data) {
        auto& volume = AddInstance<Volume>(*_scrollView);
        volume.SetName(data->Id());
        volume.SetDataSource(data);
        volume.OnVolumeToggled = [this](const std::string& id) {
            if (const auto toggled = OnVolumeToggled) toggled(id);
        };
        volume.OnBookSelected = [this](Book& book) {
            if (const auto selected = OnBookSelected) selected(book);
        };
        _volumes.push_back(&volume);
    }
    Enter();
}

void VolumeAndBookSelect::Enter() {
    const auto enter = _animEnter.Begin();
    float start = 0;
    for (Volume* const volume : _volumes) {
        enter->Insert(start, MarbolenTween::FadeFromTo(*volume, 0, 1, 0.15f));
        enter->Insert(start, MarbolenTween::PosXFromTo(*volume, 250, 0, 0.4f, Ease::OutBack));
        // Later volumes wait for their turn, the third until 0.2, and must not be seen before.
        volume->InlineStyle().SetOpacity(0);
        start += 0.1f;
    }
    enter->OnComplete = [this] { UpdateData(); };
}

void VolumeAndBookSelect::UpdateData() {
    float offset = 0;
    for (size_t i = 0; i < _volumes.size(); ++i) {
        _volumes[i]->SetExpanded(_data[i]->IsExpanded);
        // The folded volumes before the open one take SpineWidth each: for index 2 the offset is 2
        // * 88 = 176. With none open it stays 0, the start of the row.
        if (_data[i]->IsExpanded) offset = static_cast<float>(i) * SpineWidth;
    }
    ScrollToVolume(offset);
}

void VolumeAndBookSelect::ScrollToVolume(float offset) {
    _scrollView->SetDecelerationRate(0);  // stop gliding
    const auto scroll = _animScroll.Begin();
    scroll->TimeScale = 1.25f;
    // The tween starts from the current offset and writes each step itself, so a leftover glide
    // must not move the view as well. The normal rate returns when the tween ends.
    scroll->Insert(0, MarbolenTween::FloatUpdate(_scrollView->ScrollOffset().x, offset, 0.35f,
                                                 Ease::InOutQuad, 0, [this](float x) {
                                                     _scrollView->SetScrollOffset({x, 0});
                                                 }));
    scroll->OnComplete = [this] { _scrollView->SetDecelerationRate(ScrollDecelerationRate); };
}

void VolumeAndBookSelect::SelectBook(Book& book, std::function<void()> done) {
    using namespace MarbolenTween;
    Element& holder = MustQ(*this, "selected-book-holder");
    const auto lifted = book.Parent()->shared_from_this();
    // Measured before the move, while the book still has its old parent, so that it keeps its
    // place on the screen when the holder takes it over.
    const toolkit::Vector2 at = lifted->LocalTo(holder, {0, 0});
    holder.Add(lifted);
    AbsoluteAt(*lifted, at.x, at.y);
    const float angle =
        engine::Random::Range(2.f, 4.f) * (engine::Random::Value() < 0.5f ? -1.f : 1.f);

    const auto select = _animSelect.Begin();
    select->Insert(0, Scale(*lifted, 1.45f, 0.4f, Ease::OutBack));
    select->Insert(0, Rotation(*lifted, 0, angle, 0.25f, Ease::InOutQuad));
    select->Insert(0, Shake(holder, {}, 0.15f, {8, 8, 0}, 20, 1));
    select->Insert(0, Scale(*_scrollView, 0.85f, 0.25f, Ease::OutBack));
    // The first shrink of the scroll view ends at 0.25, where these two tweens start, so the
    // scalings don't overlap. They end at 0.5, after the book's own 0.4.
    select->Insert(0.25f, Fade(*_scrollView, 0, 0.25f, Ease::InCirc));
    select->Insert(0.25f, Scale(*_scrollView, 0.45f, 0.25f, Ease::InCirc));
    select->OnComplete = std::move(done);
}

}  // namespace ui
