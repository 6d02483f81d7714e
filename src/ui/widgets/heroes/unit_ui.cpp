/*
 * Sets a hero's face from different sources and shows it in a matching frame. The setters store
 * the ids where they have them, fetch a texture and end in Show, which reads the stored id again
 * for the grade frame. The ids must therefore be set before Show is called.
 */
#include "ui/widgets/heroes/unit_ui.h"

#include "core/looks/sprites_lib.h"
#include "data/table.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

COMPONENT(UnitUI)

bool UnitUI::IsValid() const { return Rows<Unit>().Contains(m_unitId); }

void UnitUI::SetUserUnit(const UserUnit* unit) {
    if (!unit) return;
    m_unitId = unit->id;
    m_skinItemId = unit->skinItemId;
    Show(SpritesLib::GetFaceTexture(unit), false);
}
void UnitUI::SetUnit(int unitId, int skinItemId, bool isCash) {
    if (unitId <= 0 || skinItemId < 0) return;
    m_unitId = unitId;
    m_skinItemId = skinItemId;
    Show(SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(unitId, skinItemId), isCash);
}
void UnitUI::SetReward(const RewardInfo& reward) {
    // The check comes before anything is stored, so a refused reward leaves the icon as it was.
    if (reward.type != RewardInfo::Type::Unit)
        throw std::invalid_argument("UnitUI : invalid reawrdInfo.type : " + EnumName(reward.type));
    m_reward = reward;
    SetUnit(reward.id, 0);
}
void UnitUI::SetFace(int faceId, int faceType) {
    Show(SpritesLib::GetFaceTextureByFaceId(faceId, faceType), false);
}
void UnitUI::SetUnknown() {
    // Show also takes a stored id for a known hero, so the old one has to go first.
    m_unitId = m_skinItemId = 0;
    Show(nullptr, false);
}

void UnitUI::Show(std::shared_ptr<engine::Texture> face, bool isCash) {
    // Either is enough: a face set without a unit's id, or a unit of the table that has no
    // texture. Exactly one of the two backgrounds and "NoUnit" is then visible.
    const bool isKnown = face || IsValid();
    Util::SetObjectVisible(object().Find("face"), isKnown);
    Util::SetObjectVisible(object().Find("bg"), isKnown && !isCash);
    Util::SetObjectVisible(object().Find("bg_Cash"), isKnown && isCash);
    Util::SetObjectVisible(object().Find("NoUnit"), !isKnown);
    Util::SetUITexture(object().Find("face"), std::move(face));
    if (auto* const frame = object().GetInChildren<UnitGradeFrameController>(true))
        frame->UpdateProfileFrame(m_unitId);
}
