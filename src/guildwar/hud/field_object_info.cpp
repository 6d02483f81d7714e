#include "guildwar/hud/field_object_info.h"

#include "core/number_util.h"
#include "core/prefabs_lib.h"
#include "data/tables/guild_war.h"
#include "engine/text.h"
#include "guildwar/entities/names.h"
#include "guildwar/hud/corps_views.h"
#include "guildwar/render/guild_war_material.h"
#include "guildwar/render/renderer_build.h"
#include "ui/cells.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarFieldObjectInfo)

using namespace GuildWar;

namespace {

// When the first of those that count ends; 0: none does.
int EndOf(const UIGuildWarPassiveData& kind) {
    int end = 0;
    for (const auto& part : kind.parts)
        if (part.enabled && part.end_date > 0) end = end ? std::min(end, part.end_date) : part.end_date;
    return end;
}

}  // namespace

void UIGuildWarFieldObjectInfo::Show(const CorpsData& corps) {
    const GuildWarCorpsJob* const job = corps.info ? corps.info->p_job : nullptr;
    auto* const popup =
        job ? Util::InstantiateOnUIRoot<UIGuildWarFieldObjectInfo>(PrefabsLib::GuildWarFieldObjectInfo())
            : nullptr;
    if (!popup) return;
    const engine::Object& panel = popup->object();
    const int power = corps.CurrentMilitaryPower();
    if (engine::Object* const picture = panel.Find("Corps"))
        picture->GetOrAdd<GuildWarMaterial>()->SetCorpsMaterial(
            corps.GetGuildColors(), GetCorpsSizeGrade(power, corps.IsSiegeWeapon()), corps.GetPrefabPrefix());
    Util::SetUILabel(panel.Find("Name"), job->name);
    Util::SetUILabel(panel.Find("Kind"), {"LV.{0} {1}", corps.level(), text::AsWritten(corps.nationName())});
    Util::SetUILabel(panel.Find("Desc"), job->desc);
    popup->ShowCommon(corps.owner_guild(), {corps.atk(), corps.def(), corps.inte(), corps.agi(), corps.mor()},
                      power, corps.MaxMilitaryPower());
    popup->ShowPassives(corps.passives, corps.GetDataTables()->GetCurrentTimeStamp());
    popup->ShowPanel();
}

void UIGuildWarFieldObjectInfo::Show(const BuildingData& building) {
    const GuildWarBuilding* const row = building.p_building;
    const GuildWarBuildingBattleData* const battle = building.p_buildingBattleData;
    auto* const popup =
        row && battle
            ? Util::InstantiateOnUIRoot<UIGuildWarFieldObjectInfo>(PrefabsLib::GuildWarFieldObjectInfo())
            : nullptr;
    if (!popup) return;
    const engine::Object& panel = popup->object();
    if (engine::Object* const picture = panel.Find("Building"))
        picture->GetOrAdd<GuildWarMaterial>()->SetBuildingMaterial(
            building.GetGuildColors(), GuildWarRendererBuild::AnimationState(building),
            GuildWarRendererBuild::PrefabName(building));
    Util::SetUILabel(panel.Find("Name"), row->name);
    Util::SetUILabel(panel.Find("Kind"), row->buildingType);
    Util::SetUILabel(panel.Find("Desc"), row->desc);
    popup->ShowCommon(building.ownerGuild, {battle->atk, battle->def, battle->inte, battle->agi, battle->mor},
                      building.CurrentHP(), building.MaxHP());
    popup->ShowPassives(building.passiveLists, building.GetDataTables()->GetCurrentTimeStamp());
    popup->ShowPanel();
}

void UIGuildWarFieldObjectInfo::ShowCommon(const GuildWar::GuildData* guild, const Stats& stats, int power,
                                           int most) {
    Util::SetUILabel(object().Find("Guild"),
                     {"{0}", guild ? text::AsWritten(guild->guild_name()) : std::string()});
    Util::SetUIGauge(
        object().Find("Bar/Fill"),
        most > 0 ? std::clamp(static_cast<float>(power) / static_cast<float>(most), 0.0f, 1.0f) : 0);
    Util::SetUILabel(object().Find("Bar/Value"), {"{0} / {1}", Util::Commify(power), Util::Commify(most)});
    const std::pair<const char*, int> values[] = {
        {"Atk", stats.atk}, {"Def", stats.def}, {"Inte", stats.inte}, {"Agi", stats.agi}, {"Mor", stats.mor}};
    for (const auto& [name, value] : values)
        Util::SetUILabel(object().Find(Format("Stats/{0}/Value", name)), Util::Commify(value));
}

void UIGuildWarFieldObjectInfo::ShowPassives(const auto& passives, int now) {
    constexpr CatalogueEntry<engine::Object> rowPrefab{"Prefabs/GUIPrefabs/GuildWar/PassiveRow"};
    Util::Cells rows(object().Find("Passives/Scroll View/Grid"), rowPrefab());
    for (const UIGuildWarPassiveData& kind : PassiveSummary::Of(passives, now)) {
        const GuildWarPassiveAttribute* const look = kind.p_passiveAttribute;
        engine::Object* const row = look ? rows.Next() : nullptr;
        if (!row) continue;
        ShowIcon(row->Find("Icon"), look->atlas, look->icon);
        Util::SetUILabel(row->Find("Name"), {"{0}", GetPassiveAttributeName(*look, kind.passiveValue)});
        Util::SetUILabel(row->Find("Desc"),
                         {"{0}", GetPassiveAttributeDescription(*look, kind.passiveValue)});
        const int end = EndOf(kind);
        Util::SetUILabel(row->Find("Time"),
                         {"{0}", end > now ? GetShortTimeSpanText(end - now) : std::string()});
    }
    Util::SetObjectVisible(object().Find("Passives/None"), rows.count() == 0);
    rows.End();
}
