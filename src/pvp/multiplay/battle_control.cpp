/*
 * Turns controls and stickers into flat JSON objects and back. Read and Serialize must use the
 * same keys, because what one client writes is read by the others. The flag applied is in neither,
 * since it tells what has happened on this client alone.
 */
#include "pvp/multiplay/battle_control.h"

using namespace BattlePlay;

// Reads an enum's number even if this client has no member for it.
template <class E>
static void ReadNumber(const JsonObject& json, std::string_view key, E& value) {
    // The current value serves as the default, so a missing key changes nothing. An unknown number
    // is kept and Serialize writes it out again unchanged.
    value = static_cast<E>(json.Get(key, ToInt(value)));
}

void BattleControl::Read(const JsonObject& json) {
    json.Read("uid", uid);
    ReadNumber(json, "type", type);
    json.Read("controlIdx", controlIdx);
    json.Read("randomIdx", randomIdx);
    ReadNumber(json, "status", status);
    ReadNumber(json, "controlUnitSlot", unit.slot);
    json.Read("controlUnitId", unit.unitId);
    ReadNumber(json, "targetUnitSlot", target.slot);
    json.Read("targetUnitId", target.unitId);
    json.Read("tileIdx", tileIdx);
    json.Read("skillId", skillId);
    json.Read("itemId", itemId);
    json.Read("mouseGridPosX", mouseGridPos.x);
    json.Read("mouseGridPosY", mouseGridPos.y);
    json.Read("turnIdx", turnIdx);
    // Time that has run out never turns negative: -2 is read as 0.
    remainedSec = std::max(json.Get("remainedSec", remainedSec), 0);
    // Entries of the two lists belong together by index. With two sides but one id no pairing is
    // possible, so both lists keep what they had, while the fields above are already read. Fields
    // read after this return would be lost in that case.
    if (json.Array("targetUnitSides").size() != json.Array("targetUnitIds").size()) return;
    json.Read("targetUnitSides", targetUnitSides);
    json.Read("targetUnitIds", targetUnitIds);
}
void BattleControl::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("uid", uid);
    writer.Write("type", ToInt(type));
    writer.Write("controlIdx", controlIdx);
    writer.Write("randomIdx", randomIdx);
    writer.Write("status", ToInt(status));
    writer.Write("controlUnitSlot", ToInt(unit.slot));
    writer.Write("controlUnitId", unit.unitId);
    writer.Write("targetUnitSlot", ToInt(target.slot));
    writer.Write("targetUnitId", target.unitId);
    writer.Write("tileIdx", tileIdx);
    writer.Write("skillId", skillId);
    writer.Write("itemId", itemId);
    writer.Write("mouseGridPosX", mouseGridPos.x);
    writer.Write("mouseGridPosY", mouseGridPos.y);
    writer.Write("turnIdx", turnIdx);
    writer.Write("remainedSec", remainedSec);
    // The lists are written as a pair or not at all.
    if (!targetUnitIds.empty()) {
        writer.Write("targetUnitSides", targetUnitSides);
        writer.Write("targetUnitIds", targetUnitIds);
    }
    writer.EndObject();
}

void BattleSticker::Read(const JsonObject& json) {
    json.Read("uid", uid);
    json.Read("stickerId", stickerId);
    json.Read("turnIdx", turnIdx);
    remainedSec = std::max(json.Get("remainedSec", remainedSec), 0);
}
void BattleSticker::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("uid", uid);
    writer.Write("stickerId", stickerId);
    writer.Write("turnIdx", turnIdx);
    writer.Write("remainedSec", remainedSec);
    writer.EndObject();
}
