#pragma once

#include "simulation/core/Frame.h"

namespace simulation {

/// The entities that have all of the components `Cs`; see `Frame::Filter`.
template <class FrameType, class... Cs>
class FilterRange {
public:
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
        explicit Iterator(const FilterRange& range) : _range(range) { Seek(); }
        bool operator!=(End) const { return _index >= 0; }
        void operator++() {
            ++_index;
            Seek();
        }
        std::tuple<EntityRef, Value<Cs>&...> operator*() const {
            const auto& chunk = *_range._f.ChunkAt(_index / kChunkSize);
            return {EntityRef{_index, chunk.Versions[_index % kChunkSize]},
                    *static_cast<Cs*>(_range._f.ComponentAt(chunk, ComponentNumber<Cs>,
                                                            Frame::SizeOf<Cs>, _index))...};
        }

    private:
        void Seek() { _index = _range._f.Next(_index, _range._with, _range.Without()); }

        const FilterRange& _range;
        int _index = 0;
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
