#include "guildwar/hud/field_object_info.h"

#include "core/number_util.h"
#include "core/prefabs_lib.h"
#include "core/rounding.h"
#include "core/sprites_lib.h"
#include "data/permanent_data.h"
#include "data/tables/guild_war.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/text.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/entities/names.h"
#include "guildwar/hud/corps_views.h"
#include "guildwar/render/guild_war_material.h"
#include "guildwar/render/renderer_build.h"
#include "ui/cells.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarFieldObjectInfo)
COMPONENT(UIGuildWarCorpsSkillList)

using namespace GuildWar;

namespace {

// Those that count end one by one; 0: none does.
int EndOf(const UIGuildWarPassiveData& kind) {
    int end = 0;
    for (const auto& part : kind.parts)
        if (part.enabled && part.end_date > 0) end = end ? std::min(end, part.end_date) : part.end_date;
    return end;
}

// The kinds of corps of its type, the shown one brighter than what others of it are; empty when it stands for
// itself.
std::string RelatedJobs(const GuildWarCorpsJob& shown) {
    std::vector<const GuildWarCorpsJob*> jobs;
    for (const GuildWarCorpsJob& job : PermanentData::instance().guildWarCorpsJobs)
        if (job.corpsJobType == shown.corpsJobType) jobs.push_back(&job);
    if (shown.isShowList != 1 || jobs.size() < 2) return "";
    std::ranges::stable_sort(jobs, {}, &GuildWarCorpsJob::orderNumber);
    std::string names;
    for (const GuildWarCorpsJob* const job : jobs) {
        const std::string name = LocalizedText(job->name).Build();
        names += (names.empty() ? "" : "  ") + (job == &shown ? name : "[8A867CFF]" + name + "[-]");
    }
    return names;
}

// With what weighs on the corps: first what raises it, then what lowers it.
struct Modifiers {
    const std::map<int, int>& passives;

    int Of(EPassiveId id) const {
        const auto found = passives.find(ToInt(id));
        return found == passives.end() ? 0 : found->second;
    }
    int Apply(int stat, EPassiveId raises, EPassiveId lowers) const {
        constexpr int whole = 10000;
        for (const int share : {whole + Of(raises), whole - Of(lowers)})
            stat = FloorToInt(static_cast<float>(stat) * (static_cast<float>(share) / whole));
        return stat;
    }
};

}  // namespace

void UIGuildWarFieldObjectInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowSkills", &UIGuildWarFieldObjectInfo::OnClickSkills);
}

UIGuildWarFieldObjectInfo* UIGuildWarFieldObjectInfo::Open() {
    return Util::InstantiateOnUIRoot<UIGuildWarFieldObjectInfo>(PrefabsLib::GuildWarFieldObjectInfo());
}
void UIGuildWarFieldObjectInfo::Show(const CorpsData& corps) {
    auto* const popup = corps.info && corps.info->p_job ? Open() : nullptr;
    if (!popup) return;
    popup->m_corps = corps.shared_from_this();
    popup->ShowPanel();
}
void UIGuildWarFieldObjectInfo::Show(const BuildingData& building) {
    auto* const popup = building.p_building && building.p_buildingBattleData ? Open() : nullptr;
    if (!popup) return;
    popup->m_building = building.shared_from_this();
    popup->ShowPanel();
}

void UIGuildWarFieldObjectInfo::OnUpdate() {
    constexpr float often = 0.5f;  // seconds
    m_untilUpdate -= engine::Application::instance().time().unscaledDelta;
    if (m_untilUpdate > 0) return;
    m_untilUpdate = often;
    UpdateUI();
}
// What has gone stays as it was seen last.
void UIGuildWarFieldObjectInfo::UpdateUI() {
    if (m_corps && m_corps->GetDataTables() && m_corps->info) ShowCorps(*m_corps);
    if (m_building && m_building->GetDataTables()) ShowBuilding(*m_building);
    const engine::Object* const bars = object().Find("Bars");
    if (auto* const grid = bars ? bars->Get<engine::Grid>() : nullptr) grid->Reposition();
}

void UIGuildWarFieldObjectInfo::ShowCorps(const CorpsData& corps) {
    using enum EPassiveId;
    const GuildWarCorpsJob& job = *corps.info->p_job;
    const bool isWeapon = corps.IsSiegeWeapon();
    const int power = isWeapon ? corps.siegeWeapon->oldCorps_military_power() : corps.CurrentMilitaryPower();
    if (engine::Object* const picture = object().Find("Corps"))
        picture->GetOrAdd<GuildWarMaterial>()->SetCorpsMaterial(
            corps.GetGuildColors(), GetCorpsSizeGrade(power, isWeapon), corps.GetPrefabPrefix());
    Util::SetUILabel(object().Find("Name"), job.name);
    Util::SetUILabel(object().Find("Kind"),
                     {"LV.{0} {1}", corps.level(), text::AsWritten(corps.nationName())});
    Util::SetUILabel(object().Find("MaxLevel"), {"최대 LV.{0}", corps.maxLevel()});
    Util::SetUILabel(object().Find("Desc"), job.desc);
    Util::SetUILabel(object().Find("Jobs"), {"{0}", RelatedJobs(job)});
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(corps.info->face_unit_id(),
                                                                       corps.info->face_skinitem_id()));
    ShowGuild(corps.owner_guild());
    ShowRank(object().Find("Grade"), job);

    ShowBar("Strength", power,
            isWeapon ? corps.siegeWeapon->oldCorpsInfo_max_military_power() : corps.MaxMilitaryPower());
    ShowBar("Durability", corps.CurrentMilitaryPower(), isWeapon ? corps.MaxMilitaryPower() : 0);
    ShowBar("Action", corps.GetCurrentActionPoint(), corps.GetCurrentMaxActionPoint());
    const GuildWarLevelExp* const row = PermanentData::instance().guildWarLevelExps[corps.level()];
    if (corps.level() < corps.maxLevel() && row) {
        ShowBar("Exp", corps.CurrentExp() - row->corpsExpSum, row->corpsNeedExp);
    } else {
        ShowBar("Exp", 1, 1);
        Util::SetUILabel(object().Find("Bars/Exp/Value"), "MAX");
    }

    const Modifiers modifiers{corps.corpsPassiveValues()};
    ShowStat("Atk", modifiers.Apply(corps.atk(), AddStatPercentAtk, ReduceStatPercentAtk));
    ShowStat("Def", modifiers.Apply(corps.def(), AddStatPercentDef, ReduceStatPercentDef));
    ShowStat("Inte", modifiers.Apply(corps.inte(), AddStatPercentInte, ReduceStatPercentInte));
    ShowStat("Agi", modifiers.Apply(corps.agi(), AddStatPercentAgi, ReduceStatPercentAgi));
    ShowStat("Mor", modifiers.Apply(corps.mor(), AddStatPercentMor, ReduceStatPercentMor));
    ShowStat("Move", (job.move + modifiers.Of(AddMovePoint) - modifiers.Of(ReduceMovePoint)) / 10);

    const GuildWarCombatActiveFunction* const attack = corps.p_basicAttackFunction();
    Util::SetUITexture(object().Find("HitRange"),
                       SpritesLib::GetGuildWarTargetRangeTexture(attack ? attack->targetRange : 0));
    Util::SetUITexture(object().Find("EffectRange"),
                       SpritesLib::GetGuildWarTargetEffectTexture(attack ? attack->effectArea : 0));
    Util::SetObjectVisible(object().Find("BtnArtifice"),
                           std::ranges::any_of(job.functionId, [](int id) { return id > 0; }));
    ShowPassives(corps.passives, corps.GetDataTables()->GetCurrentTimeStamp());
}

void UIGuildWarFieldObjectInfo::ShowBuilding(const BuildingData& building) {
    const GuildWarBuilding& row = *building.p_building;
    const GuildWarBuildingBattleData& battle = *building.p_buildingBattleData;
    if (engine::Object* const picture = object().Find("Building"))
        picture->GetOrAdd<GuildWarMaterial>()->SetBuildingMaterial(
            building.GetGuildColors(), GuildWarRendererBuild::AnimationState(building),
            GuildWarRendererBuild::PrefabName(building));
    Util::SetUILabel(object().Find("Name"), row.name);
    Util::SetUILabel(object().Find("Kind"), row.buildingType);
    Util::SetUILabel(object().Find("Desc"), row.desc);
    const Hero* const keeper = PermanentData::instance().heros[row.faceHeroId];
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetFaceTextureByFaceId(keeper ? keeper->faceId : 0));
    ShowGuild(building.ownerGuild);
    Util::SetObjectVisible(object().Find("Grade"), false);
    for (const char* const name : {"Strength", "Action", "Exp"}) ShowBar(name, 0, 0);
    ShowBar("Durability", building.CurrentHP(), building.MaxHP());
    ShowStat("Atk", battle.atk);
    ShowStat("Def", battle.def);
    ShowStat("Inte", battle.inte);
    ShowStat("Agi", battle.agi);
    ShowStat("Mor", battle.mor);
    ShowStat("Move", std::nullopt);
    Util::SetUITexture(object().Find("HitRange"),
                       SpritesLib::GetGuildWarTargetRangeTexture(battle.autoMaxRange));
    Util::SetUITexture(object().Find("EffectRange"), SpritesLib::GetGuildWarTargetEffectTexture(0));
    Util::SetObjectVisible(object().Find("BtnArtifice"), false);
    ShowPassives(building.passiveLists, building.GetDataTables()->GetCurrentTimeStamp());
}

void UIGuildWarFieldObjectInfo::ShowGuild(const GuildWar::GuildData* guild) {
    Util::SetUILabel(object().Find("Guild"),
                     {"{0}", guild ? text::AsWritten(guild->guild_name()) : std::string()});
    Util::SetObjectVisible(object().Find("Mark"), guild);
    if (guild)
        Util::ShowGuildMark(object().Find("Mark"), guild->emblem_sprite_index(), guild->guildwar_rank());
}
void UIGuildWarFieldObjectInfo::ShowStat(const char* name, std::optional<int> value) {
    engine::Object* const row = object().Find(std::string("Stats/") + name);
    Util::SetObjectVisible(row, value.has_value());
    if (row && value) Util::SetUILabel(row->Find("Value"), Util::Commify(*value));
}
void UIGuildWarFieldObjectInfo::ShowBar(const char* name, std::int64_t value, std::int64_t most) {
    engine::Object* const bar = object().Find(std::string("Bars/") + name);
    Util::SetObjectVisible(bar, most > 0);
    if (!bar || most <= 0) return;
    Util::SetUIGauge(bar->Find("Fill"),
                     std::clamp(static_cast<float>(value) / static_cast<float>(most), 0.0f, 1.0f));
    Util::SetUILabel(bar->Find("Value"), {"{0} / {1}", Util::Commify(value), Util::Commify(most)});
}

// One kind after the other, the selected one with all that it comes from: what doesn't count is pale.
void UIGuildWarFieldObjectInfo::ShowPassives(const auto& passives, int now) {
    constexpr CatalogueEntry<engine::Object> rowPrefab{"Prefabs/GUIPrefabs/GuildWar/PassiveRow"};
    const auto kinds = PassiveSummary::Of(passives, now);
    if (std::ranges::find(kinds, m_passive, &UIGuildWarPassiveData::p_passiveAttribute) == kinds.end())
        m_passive = kinds.empty() ? nullptr : kinds.front().p_passiveAttribute;
    Util::Cells rows(object().Find("Passives/Scroll View/Grid"), rowPrefab());
    const auto add = [&](const GuildWarPassiveAttribute& look, int value, int end, bool isPart, bool counts) {
        engine::Object* const row = rows.Next();
        if (!row) return;
        ShowIcon(row->Find("Icon"), look.atlas, look.icon);
        Util::SetUILabel(row->Find("Name"), {"{0}", GetPassiveAttributeName(look, value)});
        Util::SetUILabel(row->Find("Desc"),
                         {"{0}", isPart ? std::string() : GetPassiveAttributeDescription(look, value)});
        Util::SetUILabel(row->Find("Time"),
                         {"{0}", end > 0 ? GetShortTimeSpanText(std::max(0, end - now)) : std::string()});
        Util::SetObjectVisible(row->Find("Back"), !isPart);
        Util::SetObjectVisible(row->Find("Select"), !isPart && &look == m_passive);
        Util::SetObjectVisible(row->Find("Dim"), !counts);
        Util::ReplaceButtonClick(row, {this, [this, kind = &look] {
                                           m_passive = kind;
                                           UpdateUI();
                                       }});
    };
    for (const UIGuildWarPassiveData& kind : kinds) {
        const GuildWarPassiveAttribute* const look = kind.p_passiveAttribute;
        if (!look) continue;
        add(*look, kind.passiveValue, EndOf(kind), false, true);
        if (look != m_passive || kind.parts.size() < 2) continue;
        for (const auto& part : kind.parts)
            add(*look, part.p_passiveList->passiveValue, part.end_date, true, part.enabled);
    }
    Util::SetObjectVisible(object().Find("Passives/None"), rows.count() == 0);
    rows.End();
}

void UIGuildWarFieldObjectInfo::OnClickSkills() {
    if (m_corps && m_corps->info && m_corps->info->p_job)
        UIGuildWarCorpsSkillList::ShowInfo(
            {m_corps->info->p_job->functionId.begin(), m_corps->info->p_job->functionId.end()});
}

void UIGuildWarCorpsSkillList::ShowInfo(std::vector<int> functionIds) {
    std::erase_if(functionIds, [](int id) { return id < 1; });
    auto* const popup =
        functionIds.empty()
            ? nullptr
            : Util::InstantiateOnUIRoot<UIGuildWarCorpsSkillList>(PrefabsLib::GuildWarCorpsSkillList());
    if (!popup) return;
    if (auto* const skills = popup->object().GetInChildren<CorpsSkillView>(true))
        skills->Show(std::move(functionIds));
    popup->ShowPanel();
}
