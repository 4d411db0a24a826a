/*
 * Describes how effects look on screen as plain data: an icon, a gauge style, a timeline event or
 * a callout text. The types hold no logic. The icon, gauge and timeline types share the base
 * VisualEffectData, so code can refer to them alike through it.
 */
#pragma once

#include "simulation/model/Enums.h"
#include "simulation/model/Strings.h"

/// Assets that tell the presentation how to display effects. The simulation only refers to them.
namespace simulation {

enum class IconEffectType : int32_t { Buff, Debuff, None };
ENUM_NAMES(IconEffectType, Buff, Debuff, None)

class VisualEffectData : public AssetObject {
public:
    FIELDS_DERIVED(VisualEffectData, AssetObject)
};

class UIIconEffectData : public VisualEffectData {
public:
    std::string Icon;
    IconEffectType Type{};
    OBJECT_FIELDS(UIIconEffectData, VisualEffectData, Icon, Type)
};

class UIGaugeEffectData : public VisualEffectData {
public:
    UIGaugeStyle Style{};
    OBJECT_FIELDS(UIGaugeEffectData, VisualEffectData, Style)
};

class NorvuTimelineEffectData : public VisualEffectData {
public:
    AssetRef<SimString> TimelineEventName;
    OBJECT_FIELDS(NorvuTimelineEffectData, VisualEffectData, TimelineEventName)
};

// Derives straight from AssetObject, so it can't stand in where a VisualEffectData is expected.
class UICalloutEffectData : public AssetObject {
public:
    std::string Message;
    std::string IconAddress;
    IconEffectType Type{};
    OBJECT_FIELDS(UICalloutEffectData, AssetObject, Message, IconAddress, Type)
};

}  // namespace simulation
