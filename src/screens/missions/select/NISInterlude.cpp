/*
 * Plays a comic page by page, up to four panels at a time, and calls back once at its end.
 * StartInterlude must come after Bind, which finds the meter that even an empty comic uses. A tap
 * goes to Advance, which reveals the pending art, the next text or the next panel, in that order.
 * Holding shows a meter, and its completed timer skips the rest. _panel, _texts and _isArtToCome
 * record how far the player has come, and an empty _panels means that nothing is playing.
 */
#include "screens/missions/select/NISInterlude.h"

#include "modes/fighting/Panels.h"
#include "trov/assets/fighting/common/panels/panels.pb.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/base/TrovRadialnputMeter.h"
#include "ui/widgets/texts/ComicBubble.h"
#include "ui/widgets/texts/ComicLabel.h"

namespace ui {

using namespace trov::assets::fighting::common::panels;
using engine::Ease;

namespace {

constexpr const char *Art = "panels-art-holder", *Texts = "panels-text-holder";
constexpr float ArtToCome = 0.3f;  // the opacity of a panel while only its caption is revealed

/// The positions of texts in a panel, and where the tail of a speech bubble points from there.
constexpr struct {
    const char* Place;
    TailPosition Tail;
} places[] = {{"", TailPosition::BottomLeft},           {"-top", TailPosition::BottomCenter},
              {"-bottom", TailPosition::TopCenter},     {"-left", TailPosition::RightCenter},
              {"-right", TailPosition::LeftCenter},     {"-top-left", TailPosition::BottomRight},
              {"-top-right", TailPosition::BottomLeft}, {"-bottom-left", TailPosition::TopRight},
              {"-bottom-right", TailPosition::TopLeft}};

bool IsBubble(const ComicStripPanelText& text) {
    return text.text_shape() == TEXT_SHAPE_SPEECH_BUBBLE ||
           text.text_shape() == TEXT_SHAPE_THOUGHT_BUBBLE;
}

}  // namespace

void NISInterlude::Bind() {
    // Clears whatever the layout contains in the places, so that nothing shows before the first
    // panel.
    HideAllPanels();
    WriteText(*this, "hold-and-skip-label", CommonStrings::NisHoldToSkip);
    _meter = &MustQ<TrovRadialnputMeter>(*this);
    _meter->InlineStyle().SetPosition(toolkit::Position::Absolute);
    // Moves the meter back by half its own size, so that the left and top set in MoveMeter mark
    // its centre. With a width of 100 and the pointer at 300 it spans 250 to 350.
    _meter->InlineStyle().SetTranslate(
        toolkit::Translation{toolkit::Length::Percent(-50), toolkit::Length::Percent(-50)});
    _meter->onTimerCompleteCallback = [this] { SkipInterlude(); };
    Subs.Add(On<toolkit::PointerDownEvent>([this](auto& down) { Press(down); }));
    Subs.Add(On<toolkit::PointerMoveEvent>([this](auto& move) {
        if (_isHeld) MoveMeter(move);
    }));
    Subs.Add(On<toolkit::PointerUpEvent>([this](auto&) { Release(); }));
    Subs.Add(On<toolkit::PointerCancelEvent>([this](auto&) { Release(); }));
    Subs.Add(On<toolkit::ClickEvent>([this](auto&) {
        // In a tap the pointer goes up before the click arrives, so _isHeld is false again by
        // then. The click that ends a completed long press also gets here, but Advance ignores it
        // because the panels are gone.
        if (!_isHeld) Advance();
    }));
}

void NISInterlude::StartInterlude(Panels panels) {
    _panels = std::move(panels);
    if (_panels.empty()) return SkipInterlude();
    ShowPanel(0);
}

// Ends the comic in every case: after a long press, after the last panel and for an empty comic.
void NISInterlude::SkipInterlude() {
    _panels.clear();  // ignore further taps
    Release();
    // The callback is emptied before it is called, so a second call, even one from within the
    // callback, doesn't report the end again.
    if (const auto done = std::exchange(OnInterludeCompleteCallback, nullptr)) done();
}

toolkit::Element& NISInterlude::Place(const char* holder, int panel) {
    // Panels of later pages reuse the places: panel 5 goes into child 1. Each holder therefore
    // needs at least four children.
    return *MustQ(*this, holder).Children().at(panel % MaxPanelsOnScreen);
}

void NISInterlude::HideAllPanels() {
    // The running reveal must end before the places are reset, or it could change the opacity of a
    // panel that was just hidden.
    _reveal.End(true);
    for (int panel = 0; panel < MaxPanelsOnScreen; ++panel) {
        Place(Art, panel).InlineStyle().SetOpacity(0);
        Place(Texts, panel).Clear();
    }
}

void NISInterlude::ShowPanel(int index) {
    // A new page starts at panels 0, 4, 8 and so on; the others join the panels already visible.
    if (index % MaxPanelsOnScreen == 0) {
        HideAllPanels();
        // A last panel that would be alone on its page gets the splash layout. With 5 panels,
        // panel 4 opens the second page and 4 + 1 equals 5; with 6 panels it doesn't.
        EnableClass("comic-page--splash", index + 1 == std::ssize(_panels));
    }
    const Panel& panel = *_panels[index];
    const auto& layers = panel.image().parallax_layers();
    dynamic_cast<TrovImage&>(Place(Art, index))
        .SetImageOrNone(layers.empty() ? "" : layers[0].image());
    for (const PanelText& text : panel.panel_texts()) AddText(Place(Texts, index), panel, text);
    _panel = index;
    _texts = 0;
    // Only a comic that opens with a caption holds back its art. Say the first panel has a caption
    // and a bubble: the caption shows over faint art, the first tap brings the art, the second the
    // bubble, the third the next panel. Elsewhere the art comes first.
    _isArtToCome = index == 0 && !panel.panel_texts().empty() && !IsBubble(panel.panel_texts(0));
    _isArtToCome ? RevealText() : RevealArt();
    if (_isArtToCome) {
        Place(Art, index).InlineStyle().SetOpacity(ArtToCome);
        Beckon();
    }
}

/// Shows a tapping hand until the player taps. With only a caption visible, nothing else indicates
/// that the story waits.
void NISInterlude::Beckon() {
    Element& hand = MustQ(*this, "tap-hint");
    const auto beckon = _beckon.Begin();
    // One round lasts 2.1 seconds: the hand fades in at 0.7, shrinks at 1 and springs back at 1.15
    // as if tapping, then fades out at 1.9. ScaleFromTo takes its duration before the two values,
    // FadeFromTo after them.
    beckon->Insert(0.7f, MarbolenTween::FadeFromTo(hand, 0, 1, 0.2f));
    beckon->Insert(1, MarbolenTween::ScaleFromTo(hand, 0.15f, 1, 0.8f));
    beckon->Insert(1.15f, MarbolenTween::ScaleFromTo(hand, 0.25f, 0.8f, 1, Ease::OutBack));
    beckon->Insert(1.9f, MarbolenTween::FadeFromTo(hand, 1, 0, 0.2f));
    beckon->Loops = -1;
}

void NISInterlude::AddText(Element& place, const Panel& panel, const PanelText& text) {
    const int offset = text.text_offset();
    // An offset past the end of the table falls back to the first entry. Offset 2 selects
    // "-bottom", which makes the class "bubble-bottom" or "caption-bottom".
    const auto& [side, tail] = places[offset < std::ssize(places) ? offset : 0];
    const auto moved = GetOffsetOf(panel, text);
    const auto add = [&]<class T>(T& label, const char* shape) {
        label.SetText(text.text().translated());
        label.SetOffset(static_cast<float>(moved.x()), static_cast<float>(moved.y()));
        label.Parent()->AddClass(std::string(shape) + side);
        // The parent is hidden rather than the label, because RevealText later shows the holder's
        // children one by one.
        Hide(label.Parent());
    };
    if (IsBubble(text)) {
        auto& bubble = AddInstance<ComicBubble>(place);
        bubble.SetTailPosition(tail);
        add(bubble, "bubble");
    } else {
        add(AddInstance<ComicLabel>(place), "caption");
    }
}

void NISInterlude::RevealArt() {
    _isArtToCome = false;
    Element& art = Place(Art, _panel);
    _reveal.End(true);
    const auto reveal = _reveal.Begin();
    // The fade has no starting value, so it works from 0 as well as from the faint opacity of a
    // first panel.
    reveal->Insert(0, MarbolenTween::Fade(art, 1, 0.25f));
    reveal->Insert(0, MarbolenTween::ScaleFromTo(art, 0.35f, 1.04f, 1));
}

void NISInterlude::RevealText() {
    // _texts is both the number of revealed texts and the index of the next one. It must be below
    // the number of children, which Advance checks and ShowPanel ensures by requiring a caption.
    Element& text = *Place(Texts, _panel).Children().at(_texts++);
    Show(&text);
    // Art and texts share one animation, so a quick tap ends the previous reveal before the next
    // begins.
    _reveal.End(true);
    const auto reveal = _reveal.Begin();
    if (auto* const bubble = text.Q<ComicBubble>()) {
        reveal->Insert(0, MarbolenTween::ScaleFromTo(*bubble, 0.3f, 0, 1, Ease::OutBack));
    } else {
        Element& label = *text.Q<ComicLabel>();
        reveal->Insert(0, MarbolenTween::FadeFromTo(label, 0, 1, 0.2f));
        reveal->Insert(0, MarbolenTween::PosXFromTo(label, -30, 0, 0.3f));
    }
}

void NISInterlude::Advance() {
    // Taps before the start and after the end have no panel to work on.
    if (_panels.empty()) return;
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Generic_PageChange");
    _beckon.End();
    // The loop can be stopped at any point, so the hand is hidden explicitly.
    MustQ(*this, "tap-hint").InlineStyle().SetOpacity(0);
    if (_isArtToCome) {
        RevealArt();
    } else if (_texts < Place(Texts, _panel).ChildCount()) {
        RevealText();
    } else if (_panel + 1 < std::ssize(_panels)) {
        ShowPanel(_panel + 1);
    } else {
        SkipInterlude();
    }
}

void NISInterlude::Press(const toolkit::PointerEvent& down) {
    // A second finger doesn't move or restart the meter of the first.
    if (_panels.empty() || _isHeld) return;
    _isHeld = true;
    // The meter is placed before it is shown, so it doesn't flash at the position of the last
    // press.
    MoveMeter(down);
    _meter->Show();
}

void NISInterlude::MoveMeter(const toolkit::PointerEvent& pointer) {
    const toolkit::Vector2 at = pointer.LocalPosition();
    _meter->InlineStyle().SetLeft(at.x);
    _meter->InlineStyle().SetTop(at.y);
}

// Also called when nothing is held, for instance by SkipInterlude at the normal end of the comic.
void NISInterlude::Release() {
    _isHeld = false;
    _meter->Hide();
}

}  // namespace ui
