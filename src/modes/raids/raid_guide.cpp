#include "modes/raids/raid_guide.h"

#include "core/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/sprites_lib.h"
#include "data/passive_util.h"
#include "data/permanent_data.h"
#include "data/tables/passives.h"
#include "data/tables/raids.h"
#include "data/tables/skills.h"
#include "data/tables/units.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/skill_ui.h"
#include "ui/widgets/special_state_ui.h"

COMPONENT(RaidBossInfoPopup)

void RaidBossInfoPopup::Show(int raidType) {
    auto* const popup = Util::InstantiateOnUIRoot<RaidBossInfoPopup>(PrefabsLib::RaidBossInfoPopup());
    if (!popup) return;
    popup->ShowPanel();
    popup->Fill(raidType);
}

// Each unit, and below it what it can do.
void RaidBossInfoPopup::Fill(int raidType) const {
    engine::Object* const list = object().Find("List/Scroll View/Grid");
    if (!list) return;
    const PermanentData& data = PermanentData::instance();
    for (const RaidGuide& guide : data.raidGuides) {
        const Unit* const unit = data.units[guide.unitId];
        if (guide.raidType != raidType || !unit) continue;
        if (engine::Object* const head = Util::InstantiateOn(PrefabsLib::RaidBossInfoListItemHead(), list)) {
            Util::SetUITexture(head->Find("Face"), SpritesLib::GetFaceTextureByUnitId(guide.unitId));
            Util::SetUILabel(head->Find("Name"), unit->name);
            const Hero* const hero = data.heros[unit->heroId];
            Util::SetUILabel(head->Find("Description"), hero ? hero->desc : Text());
        }
        for (int i = 0; i < std::ssize(guide.icon); ++i) {
            const int id = guide.icon[i];
            engine::Object* const row = Util::InstantiateOn(PrefabsLib::RaidBossInfoListItemBody(), list);
            if (!row) continue;
            const Skill* const skill = data.skills[id];
            Util::SetObjectVisible(row->Find("Skill"), skill != nullptr);
            Util::SetObjectVisible(row->Find("Passive"), skill == nullptr);
            if (auto* const icon = Util::GetSpecificComponent<SkillUI>(row, "Skill"); icon && skill)
                icon->SetSkillId(id);
            if (auto* const icon = Util::GetSpecificComponent<PassiveUI>(row, "Passive"); icon && !skill)
                icon->SetPassive(data.passives[id], 0);
            Util::SetUILabel(row->Find("Name"), skill ? skill->name : Util::GetPassiveName(id, 0));
            Util::SetUILabel(row->Find("Description"),
                             i < std::ssize(guide.description) ? guide.description[i] : Text());
        }
    }
}
