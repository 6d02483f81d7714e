/*
 * Fills the two halves of the card, "Own" and "Enemy", with face, kingdom, name, strength and
 * figure. Show passes both fighters through ShowSide, which draws on the tables of units and
 * heroes. The own hero may appear in another's look, and then the name, face and kingdom follow
 * that look while the strength stays the hero's own.
 */
#include "modes/duel/duel_intro.h"

#include "battle/units/unit_data.h"
#include "core/looks/portraits.h"
#include "core/texts/localization.h"
#include "data/tables/units.h"
#include "engine/log.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/hero_figure.h"

COMPONENT(DuelIntroSceneController)

LocalizedText DuelIntroSceneController::GetKingdomString(int kingdom) {
    constexpr int count = 18;
    // Accepts 0 to 17; anything else is logged and gives an empty text. ShowSide replaces negative
    // numbers before it calls.
    if (kingdom < 0 || kingdom >= count) {
        engine::LogError("알맞지 않은 kingdom입니다. kingdom: " + std::to_string(kingdom));
        return {};
    }
    static constexpr std::pair<int, const char*> known[] = {
        {0, "무소속"}, {9, "서량군"}, {12, "태평도"}, {13, "남만군"}, {17, "산월군"}};
    for (const auto& [number, name] : known)
        if (number == kingdom) return name;
    // Heroes without a kingdom are named after their troop's leader, the first of its heroes.
    for (const Unit& unit : Rows<Unit>())
        if (const Hero* const hero = Rows<Hero>()[unit.heroId]; hero && hero->kingdom == kingdom)
            return {"{0}군", Localization::Get(unit.name)};
    // Reached when no unit's hero belongs to the kingdom.
    return "무소속";
}

void DuelIntroSceneController::Show(const UnitData& own, int ownKingdom, const UnitData& enemy,
                                    int enemyKingdom) {
    // A look of 0 means undisguised, so the enemy is shown as itself whatever its look says.
    ShowSide("Own", own, ownKingdom, own.look().lookUnitId);
    ShowSide("Enemy", enemy, enemyKingdom, 0);
}

void DuelIntroSceneController::ShowSide(std::string_view side, const UnitData& unit, int kingdom,
                                        int lookUnitId) {
    const engine::Object* const part = object().Find(side);
    // The row of the look's unit if there is one, else of the unit itself.
    const Unit* const row = Rows<Unit>()[lookUnitId > 0 ? lookUnitId : unit.unitId()];
    if (!part || !row) return;
    UnitLook look = unit.look();
    look.lookUnitId = lookUnitId;
    if (side == "Enemy") look.skinId = 0;
    const Hero* const hero = Rows<Hero>()[row->heroId];
    // The kingdom comes from the row chosen above, hence from the borrowed look if there is one;
    // without a hero it is 0.
    if (kingdom < 0) kingdom = hero ? hero->kingdom : 0;
    using namespace PermanentDataUtil;
    Util::SetUITexture(part->Find("Face"),
                       SpritesLib::GetPortrait(SpritesLib::GetFacePath(
                           lookUnitId > 0 ? GetFaceIdFromUnitId(lookUnitId)
                                          : GetFaceIdFromUnitIdAndSkinId(unit.unitId(), look.skinId))));
    Util::SetUILabel(part->Find("Forces"), GetKingdomString(kingdom));
    Util::SetUILabel(part->Find("Name"), row->name);
    // Taken from the real unit, not from the row.
    Util::SetUILabel(part->Find("Force"), {"무력 {0}", unit.userUnit().str()});
    using enum Zorvik::UnitDirection;
    // The same directions as on the duel's stage.
    look.faceDirection = side == "Enemy" ? right : left;
    if (auto* const figure = HeroFigure::Create(look, part->Find("Figure"), 240)) figure->SetDepth(6);
}
