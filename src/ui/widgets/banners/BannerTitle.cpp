/*
 * Animates a banner's title and the icon beside it. SetData writes the texts or the image, and the
 * reveal and the leave add scaling, turning and shaking to the slides of the base class. For the
 * title, the mood selects the reveal and decides whether the line above is shown, so it has to be
 * set before SetData.
 */
#include "ui/widgets/banners/BannerTitle.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using engine::Ease;
using namespace MarbolenTween;

namespace {

// The title has no offset of its own because AddReveal moves it according to the mood.
constexpr BannerSlide TitleSlides[] = {{"sub-title", -20, 0}, {"title", 0, 0}};
constexpr BannerSlide IconSlides[] = {{"icon-holder", 0, 0}};

// A colored copy of the title, with the time for which it is visible and the strength of its
// shake.
struct Copy {
    const char* Name;
    float Seconds;
    Vector3 Strength;
};
constexpr Copy Copies[] = {{"title-blue", 0.2f, {12, 6, 0}}, {"title-red", 0.25f, {6, 12, 0}}};

}  // namespace

BannerTitle::BannerTitle() : BannerBody(TitleSlides) {}

void BannerTitle::SetData(const BannerData& data) {
    ShowText(*this, "sub-title", Mood == BannerMood::Plain ? data.SubTitle : "");
    WriteText(*this, "title", data.Title);
    for (const Copy& copy : Copies) WriteText(*this, copy.Name, data.Title);
}

void BannerTitle::AddReveal(engine::Sequence& reveal) {
    BannerBody::AddReveal(reveal);
    // An earlier reveal may have been stopped after it showed the copies and before it hid them,
    // so they are hidden again here.
    for (const Copy& copy : Copies) SetVisible(Q(copy.Name), false);
    Element* const title = Q("title");
    if (!title) return;
    switch (Mood) {
        case BannerMood::Plain:
            reveal.Insert(0, ScaleFromTo(*title, 0.25f, 0, 1, Ease::OutBack));
            reveal.Insert(0.2f, Shake(*title, {}, 0.1f, {2, 6, 0}));
            break;
        case BannerMood::Win:
            reveal.Insert(0, ScaleFromTo(*title, 0.25f, 1.5f, 1, Ease::OutBack));
            reveal.Insert(0.2f, Shake(*title, {}, 0.1f, {6, 6, 0}));
            for (const Copy& copy : Copies) {
                Element* const echo = Q(copy.Name);
                if (!echo) continue;
                // The copies flash when the title has nearly shrunk to its size: both appear at
                // 0.2 s, the blue one goes at 0.4 s and the red one at 0.45 s.
                reveal.InsertCallback(0.2f, [echo] { SetVisible(echo, true); });
                reveal.Insert(0.2f, Shake(*echo, {}, copy.Seconds, copy.Strength));
                reveal.InsertCallback(0.2f + copy.Seconds, [echo] { SetVisible(echo, false); });
            }
            break;
        case BannerMood::Loss:
            reveal.Insert(0, ScaleFromTo(*title, 0.15f, 0.45f, 1));
            reveal.Insert(0, PosYFromTo(*title, -40, 0, 0.25f, Ease::InCirc));
            // The shake starts at 0.25 s, exactly when the fall ends, and is vertical like an
            // impact.
            reveal.Insert(0.25f, Shake(*title, {}, 0.1f, {0, 8, 0}));
            break;
    }
}

void BannerTitle::AddLeave(engine::Sequence& leave) {
    BannerBody::AddLeave(leave);
    for (const Copy& copy : Copies) SetVisible(Q(copy.Name), false);
    if (Element* const title = Q("title")) leave.Insert(0, Scale(*title, 0, 0.15f, Ease::InCirc));
}

BannerIcon::BannerIcon() : BannerBody(IconSlides) {}

void BannerIcon::SetData(const BannerData& data) {
    if (auto* const icon = Q<TrovImage>("icon-asset")) icon->SetImageOrNone(data.BannerIcon);
}

void BannerIcon::AddReveal(engine::Sequence& reveal) {
    BannerBody::AddReveal(reveal);
    Element* const holder = Q("icon-holder");
    if (!holder) return;
    reveal.Insert(0, ScaleFromTo(*holder, 1.35f, 0, 1));
    reveal.Insert(0, Rotation(*holder, 180, 0, 0.45f, Ease::InOutQuad));
    if (Element* const icon = Q("icon-asset")) {
        // The icon's own growth starts at 0.35 s, so it is shrunk to nothing now; otherwise it
        // would be seen at full size inside the growing holder.
        icon->SetTransformScale({0, 0, 1});
        reveal.Insert(0.35f, ScaleFromTo(*icon, 0.45f, 0, 1));
    }
}

void BannerIcon::AddLeave(engine::Sequence& leave) {
    BannerBody::AddLeave(leave);
    Element* const holder = Q("icon-holder");
    if (!holder) return;
    leave.Insert(0, Scale(*holder, 0, 0.25f, Ease::InCirc));
    leave.Insert(0, Rotation(*holder, 0, -90, 0.25f, Ease::InOutQuad));
}

}  // namespace ui
