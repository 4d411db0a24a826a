/*
 * Finds the font for a character in a given family, weight and style, and opens it for both
 * drawing with cairo and shaping with HarfBuzz. For asks a Family, which holds fontconfig's sorted
 * candidates, and goes through them in order; Opened loads a file on first use through Open.
 * Families and fonts are kept for the life of the process, so the returned pointers stay valid.
 * The maps have no lock, so calls must not overlap.
 */
#include "toolkit/look/Fonts.h"

#include "engine/device/Log.h"

#include <cairo-ft.h>
#include <fontconfig/fcfreetype.h>
#include <fontconfig/fontconfig.h>
#include <hb-ft.h>
#include <hb-ot.h>

#include <map>

namespace toolkit::Fonts {

namespace {

bool areFixed = false;

struct File {
    std::string Path;
    int Index;
    // As part of the key, this lets the same file be open twice, once upright and once slanted.
    bool IsSlanted;  // an upright font that we slant

    friend auto operator<=>(const File&, const File&) = default;
};

FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

/// Returns null if the file can't be read.
std::unique_ptr<Font> Open(const File& file) {
    FT_Face face = nullptr;
    if (FT_New_Face(Library(), file.Path.c_str(), file.Index, &face) != 0) {
        engine::Log::Warning("the font " + file.Path + " can't be read");
        return nullptr;
    }
    auto font = std::make_unique<Font>();
    // Cairo's font face uses the FreeType face without owning it, so that face has to stay open.
    // HarfBuzz takes references of its own: the font keeps the shaping face alive after the local
    // reference is dropped.
    font->Face = cairo_ft_font_face_create_for_ft_face(face, FT_LOAD_NO_HINTING);
    hb_face_t* shape = hb_ft_face_create_referenced(face);
    font->Shaper = hb_font_create(shape);
    hb_face_destroy(shape);
    // Metrics become shares of the font size; the fallback avoids dividing by zero for fonts
    // without an em size. FreeType's descender is usually negative, so -512 with an em of 2048
    // gives a descent of 0.25.
    const float em = face->units_per_EM ? face->units_per_EM : 1000;
    hb_font_set_scale(font->Shaper, face->units_per_EM, face->units_per_EM);
    hb_ot_font_set_funcs(font->Shaper);
    font->Slant = file.IsSlanted ? 0.2f : 0;
    font->Ascent = face->ascender / em;
    font->Descent = -face->descender / em;
    font->UnderlineAt = -face->underline_position / em;
    font->UnderlineWidth = face->underline_thickness / em;
    return font;
}

const Font* Opened(const File& file) {
    static auto& all = *new std::map<File, std::unique_ptr<Font>>;  // never freed
    const auto [at, isNew] = all.try_emplace(file);
    // A file that can't be read stays in the map as null, so it is neither tried nor logged again.
    if (isNew) at->second = Open(file);
    return at->second.get();
}

/// The system's fonts, sorted by how well they match a family, weight and style.
struct Family {
    struct Candidate {
        File Where;
        FcCharSet* Characters;
    };
    std::vector<Candidate> Candidates;

    Family(const std::string& name, FontWeight weight, FontStyle style) {
        FcPattern* wanted = FcPatternCreate();
        const auto add = [&](const char* family) {
            FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
        };
        if (!name.empty()) add(name.c_str());
        // Comes after the wanted family and so ranks behind it; without a name it is the first
        // choice.
        add("Noto Sans");
        FcPatternAddInteger(wanted, FC_WEIGHT,
                            weight == FontWeight::Bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
        const bool italic = style == FontStyle::Italic;
        FcPatternAddInteger(wanted, FC_SLANT, italic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
        FcPatternAddInteger(wanted, FC_WIDTH, FC_WIDTH_NORMAL);
        FcPatternAddBool(wanted, FC_SCALABLE, FcTrue);
        FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
        FcDefaultSubstitute(wanted);
        FcResult result;
        // The third argument drops fonts that add no characters to those before them, which keeps
        // the list short.
        FcFontSet* sorted = FcFontSort(nullptr, wanted, FcTrue, nullptr, &result);
        for (int i = 0; sorted && i < sorted->nfont; ++i) {
            FcChar8* file = nullptr;
            int index = 0;
            FcCharSet* characters = nullptr;
            int slant = FC_SLANT_ROMAN;
            FcBool scalable = FcTrue;
            FcPatternGetBool(sorted->fonts[i], FC_SCALABLE, 0, &scalable);
            FcPatternGetInteger(sorted->fonts[i], FC_INDEX, 0, &index);
            FcPatternGetInteger(sorted->fonts[i], FC_SLANT, 0, &slant);
            if (!scalable || FcPatternGetString(sorted->fonts[i], FC_FILE, 0, &file) ||
                FcPatternGetCharSet(sorted->fonts[i], FC_CHARSET, 0, &characters)) {
                continue;
            }
            // The path and the character set belong to the sorted set, which is destroyed below,
            // so the candidate needs its own hold on both. A font is marked for slanting only if
            // italic was wanted and fontconfig offered an upright one.
            Candidates.push_back(
                {{reinterpret_cast<const char*>(file), index, italic && slant == FC_SLANT_ROMAN},
                 FcCharSetCopy(characters)});
        }
        if (sorted) FcFontSetDestroy(sorted);
        FcPatternDestroy(wanted);
    }
};

}  // namespace

void UseFixedMetrics(bool fixed) { areFixed = fixed; }
bool AreFixed() { return areFixed; }

const Font* For(Atom family, FontWeight weight, FontStyle style, char32_t character, bool& hasIt) {
    static auto& families = *new std::map<std::tuple<Atom, FontWeight, FontStyle>, Family>;
    auto at = families.find({family, weight, style});
    if (at == families.end()) {
        at = families.try_emplace({family, weight, style}, family.Text(), weight, style).first;
    }
    const auto& candidates = at->second.Candidates;
    hasIt = false;
    for (const Family::Candidate& candidate : candidates) {
        if (!FcCharSetHasChar(candidate.Characters, character)) continue;
        const Font* font = Opened(candidate.Where);
        if (!font) continue;
        hasIt = true;
        return font;
    }
    // No readable font has the character, so the best one that opens is returned while hasIt stays
    // false. The result is null only if none can be opened.
    for (const Family::Candidate& candidate : candidates) {
        if (const Font* font = Opened(candidate.Where)) return font;
    }
    return nullptr;
}

}  // namespace toolkit::Fonts
