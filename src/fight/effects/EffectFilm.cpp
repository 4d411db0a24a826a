/*
 * Draws effects from their JSON strokes into meshes ahead of time and looks these up by time. The
 * constructor steps through the film at a fixed rate and lets the strokes active at that moment
 * draw with one pen, whose result becomes the mesh. `EffectBook` parses the description after
 * loading and keeps one film for each combination of effect, strength and seed.
 */
#include "fight/effects/EffectFilm.h"

#include <cmath>

#include "engine/device/Log.h"
#include "fight/effects/Stroke.h"

namespace fight {

EffectFilm::EffectFilm(const base::Json& text, float strength, std::uint32_t seed)
    : _loops(text.contains("loops")) {
    std::vector<Stroke> strokes;
    float end = 0;
    // With the default of 0.5, the size goes from 0.75 at strength 0 to 1.25 at strength 1;
    // strength 0.5 gives 1 in any case.
    const float size = 1 + text.value("grows", 0.5f) * (strength - 0.5f);
    for (const base::Json& one : text.at("strokes")) {
        strokes.emplace_back(one, size);
        end = std::max(end, strokes.back().To);
    }
    if (_loops) end = text["loops"].get<float>();
    const int count = static_cast<int>(std::lround(end * DrawingsPerSecond));
    for (int i = 0; i < count; ++i) {
        // Each drawing shows the middle of its time span.
        const float time = (static_cast<float>(i) + 0.5f) / DrawingsPerSecond;
        Pen pen;
        std::uint32_t which = seed * 101;
        for (const Stroke& stroke : strokes) {
            // Counts skipped strokes too, so that a stroke keeps its number in all drawings of the
            // film.
            ++which;
            // In a loop of 1 s, a stroke from 0.8 to 1.2 gets `since` = 0.3 and an age of 0.75 at
            // time 0.1.
            float since = time - stroke.From;
            // Strokes that extend beyond the end of a loop continue at its start.
            if (_loops && since < 0) since += end;
            const float age = since / (stroke.To - stroke.From);
            if (age < 0 || age >= 1 || stroke.Strong > strength) continue;
            Draw(stroke, age, which, static_cast<std::uint32_t>(i), pen);
        }
        engine::Mesh& drawing = *_drawings.emplace_back(pen.Finish());
        // The drawing always faces the viewer, so its bounds must hold for every rotation.
        const engine::Bounds& box = drawing.Bounds;
        const float reach =
            (box.extents + engine::Vector3{std::abs(box.center.x), std::abs(box.center.y), 0})
                .Length();
        drawing.Bounds = {{}, engine::Vector3::One * reach};
    }
}

float EffectFilm::Seconds() const {
    return static_cast<float>(_drawings.size()) / DrawingsPerSecond;
}

const engine::Mesh* EffectFilm::At(float seconds) const {
    const auto count = static_cast<int>(_drawings.size());
    // The small addition keeps a time that rounding puts just below a drawing's start from showing
    // the previous one.
    auto drawing = static_cast<int>(std::floor(seconds * DrawingsPerSecond + 1e-3f));
    if (_loops && drawing >= 0 && count > 0) drawing %= count;
    return drawing >= 0 && drawing < count ? _drawings[static_cast<size_t>(drawing)].get()
                                           : nullptr;
}

void EffectBook::AfterLoad() {
    if (Text) _effects = base::ParseJson(Text->Bytes);
}

const EffectFilm* EffectBook::Film(std::string_view effect, float strength, std::uint32_t seed) {
    for (const Drawn& drawn : _films) {
        if (drawn.Effect == effect && drawn.Strength == strength && drawn.Seed == seed) {
            return drawn.Film.get();
        }
    }
    const auto text = _effects.find(effect);
    // Stored even if the effect is unknown, so the error is logged once per combination and later
    // requests return the stored null.
    Drawn& drawn = _films.emplace_back(std::string(effect), strength, seed, nullptr);
    if (text == _effects.end()) {
        engine::Log::Error("No drawing is defined for the effect " + drawn.Effect);
    } else {
        drawn.Film = std::make_unique<EffectFilm>(*text, strength, seed);
    }
    return drawn.Film.get();
}

}  // namespace fight
