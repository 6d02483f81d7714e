/*
 * Puts a player's face, level and hero grade into a small profile, and copes with two layouts of
 * its objects.
 */
#include "ui/profile/user_common_profile_small.h"

#include "core/looks/sprites_lib.h"
#include "data/tables/units.h"
#include "player/units/unit_stats.h"
#include "player/user_info.h"
#include "ui/widget_util.h"

COMPONENT(UserCommonProfileSmall)

void UserCommonProfileSmall::UpdateUI(int faceId, int unitId, int userLev) {
    engine::Object* const frame = object().Find("Img_frame");
    // The face is the "Img" inside the frame if there is one, otherwise the object's own "Face".
    engine::Object* const face = frame && frame->Find("Img") ? frame->Find("Img") : object().Find("Face");
    Util::SetUITexture(face, SpritesLib::GetFaceTextureByFaceId(faceId));
    Util::SetObjectVisible(face, true);
    Util::SetUILabel(object().Find("Lv/Value"), std::to_string(userLev));
    const std::string grade = "Grade_" + std::string(UnitCommonFunc::GetUnitGrade(unitId));
    // The grade marks are looked for separately, since they can lie in the frame or directly on
    // the object. One mark at most stays visible; a grade outside S to D hides all five.
    engine::Object& grades = frame && frame->Find("Grade_S") ? *frame : object();
    for (const char* const each : {"Grade_S", "Grade_A", "Grade_B", "Grade_C", "Grade_D"})
        Util::SetObjectVisible(grades.Find(each), each == grade);
}
void UserCommonProfileSmall::UpdateUI(const UserInfo& player) {
    const int unit = player.VisibleFaceUnitID();
    UpdateUI(PermanentDataUtil::GetFaceIdFromUnitIdAndSkinItemId(unit, player.SkinItemID), unit,
             player.level());
}
