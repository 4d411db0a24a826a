/*
 * Iterates over the entities of a frame that have one set of components and none of another. The
 * iterator walks the chunks in order and combines the presence bits of the component types into
 * one mask per chunk, so that a whole chunk is tested at once. It holds a position rather than a
 * list of results, and recomputes the mask at each step.
 */
#pragma once

#include "simulation/core/Frame.h"

namespace simulation {

/// The entities that have all of the components `Cs`; see `Frame::Filter`.
template <class FrameType, class... Cs>
class FilterRange {
public:
    // The excluded types are copied into a fixed array, so a filter may name at most this many.
    static constexpr int kMaxWithout = 4;
    template <class C>
    using Value = std::conditional_t<std::is_const_v<FrameType>, const C, C>;

    FilterRange(FrameType& f, std::array<uint16_t, sizeof...(Cs)> with,
                std::initializer_list<uint16_t> without)
        : _f(f), _with(with), _withoutCount(static_cast<int>(without.size())) {
        std::copy(without.begin(), without.end(), _without.begin());
    }

    struct End {};
    class Iterator {
    public:
        explicit Iterator(const FilterRange& range)
            : _range(range), _chunkIndex(range._f.FirstChunkWith(range._with)) {
            if (EnterChunk()) Seek();
        }
        bool operator!=(End) const { return _chunk != nullptr; }
        void operator++() {
            ++_place;
            Seek();
        }
        std::tuple<EntityRef, Value<Cs>&...> operator*() const {
            return Current(std::index_sequence_for<Cs...>());
        }

    private:
        /// Moves to the next match, starting at `_place`.
        void Seek() {
            for (;; _place = 0) {
                // After the last place of a chunk, a shift by the full width of the mask would be
                // undefined, hence the test. With matches at places 3 and 9 and `_place` at 5, the
                // shifted mask has 4 trailing zeros, which gives 9.
                if (const uint64_t found = _place < kChunkSize ? Matches() >> _place : 0) {
                    _place += std::countr_zero(found);
                    return;
                }
                ++_chunkIndex;
                if (!EnterChunk()) return;
            }
        }
        /// Returns false at the end.
        bool EnterChunk() {
            // `Frame::Create` fills the chunk table without gaps, so the first missing chunk ends
            // the loop.
            _chunk = _chunkIndex < kMaxChunks ? _range._f.ChunkAt(_chunkIndex) : nullptr;
            if (!_chunk) return false;
            for (size_t i = 0; i < sizeof...(Cs); ++i) {
                _slots[i] = _range._f.SlotsAt(*_chunk, _range._with[i]);
            }
            return true;
        }
        /// Returns a bit for each matching entity of the chunk.
        uint64_t Matches() const {
            uint64_t found = _chunk->Live;
            for (const ComponentSlots* slots : _slots) found &= slots ? slots->Present : 0;
            for (const uint16_t type : _range.Without()) {
                // Looked up anew each time, because the loop body may add the first component of
                // this type to the chunk.
                const ComponentSlots* slots = _range._f.SlotsAt(*_chunk, type);
                if (slots) found &= ~slots->Present;
            }
            return found;
        }
        template <size_t... Is>
        std::tuple<EntityRef, Value<Cs>&...> Current(std::index_sequence<Is...>) const {
            // The slots can't be null here: a chunk that lacks one of them yields an empty mask,
            // and `Seek` passes over it.
            return {EntityRef{_chunkIndex * kChunkSize + _place, _chunk->Versions[_place]},
                    *static_cast<Cs*>(
                        _range._f.ComponentAt(*_slots[Is], Frame::SizeOf<Cs>, _place))...};
        }

        // The range must outlive its iterators.
        const FilterRange& _range;
        int _chunkIndex;
        int _place = 0;
        const EntityChunk* _chunk = nullptr;  // null at the end
        std::array<const ComponentSlots*, sizeof...(Cs)> _slots;
    };

    Iterator begin() const { return Iterator(*this); }
    End end() const { return {}; }

private:
    std::span<const uint16_t> Without() const {
        return std::span(_without).first(static_cast<size_t>(_withoutCount));
    }

    FrameType& _f;
    std::array<uint16_t, sizeof...(Cs)> _with;
    std::array<uint16_t, kMaxWithout> _without{};
    int _withoutCount;
};

}  // namespace simulation
