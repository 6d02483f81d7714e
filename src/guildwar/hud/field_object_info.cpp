/*
 * Opens the popups with details on a corps, a building, their passives and a corps' skills, and
 * keeps those on field objects current. A static Show or ShowInfo checks the data, creates the
 * popup, stores a shared pointer to the object and only then shows the panel, because UpdateUI()
 * reads that pointer. GuildWarFieldObjectPopup::OnUpdate() calls UpdateUI() about twice a second,
 * so each pass draws from the live object. The base class finds the widgets by name and leaves the
 * drawing to the shared functions of the GuildWar namespace.
 */
#include "guildwar/hud/field_object_info.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/rounding.h"
#include "core/scene_util.h"
#include "data/tables/guild_war.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "engine/widgets/grid.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/entities/names.h"
#include "guildwar/hud/corps_views.h"
#include "guildwar/render/guild_war_material.h"
#include "guildwar/render/renderer_build.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarCorpsDetails)
COMPONENT(UIGuildWarBuildingInfo)
COMPONENT(UIGuildWarPopupPassiveList)
COMPONENT(UIGuildWarCorpsSkillList)

using namespace GuildWar;

namespace {

// The names of all jobs of the type, the shown one brighter than the others; empty when the shown one stands
// for itself.
std::string RelatedJobs(const GuildWarCorpsJob& shown) {
    // Every job of the type is gathered, including the shown one, so fewer than two means it has
    // no relatives to list.
    std::vector<const GuildWarCorpsJob*> jobs;
    for (const GuildWarCorpsJob& job : Rows<GuildWarCorpsJob>())
        if (job.corpsJobType == shown.corpsJobType) jobs.push_back(&job);
    if (shown.isShowList != 1 || jobs.size() < 2) return "";
    std::ranges::stable_sort(jobs, {}, &GuildWarCorpsJob::orderNumber);
    std::string names;
    for (const GuildWarCorpsJob* const job : jobs) {
        const std::string name = LocalizedText(job->name).Build();
        // Jobs are compared by address, so shown has to be the table's own row; a copy would be
        // coloured like the others. Two spaces part the names.
        names += (names.empty() ? "" : "  ") + (job == &shown ? name : "[8A867CFF]" + name + "[-]");
    }
    return names;
}

// Applies the passives on a corps to its stats: first what raises a stat, then what lowers it.
struct Modifiers {
    // Only a reference is kept, so the map has to live as long as this object.
    const std::map<int, int>& passives;

    int Of(EPassiveId id) const {
        // A passive that is not on the corps counts as 0, which leaves a stat unchanged in
        // Apply().
        const auto found = passives.find(ToInt(id));
        return found == passives.end() ? 0 : found->second;
    }
    int Apply(int stat, EPassiveId raises, EPassiveId lowers) const {
        constexpr int whole = 10000;
        // Shares are in ten-thousandths, and the result is rounded down after each step, so the
        // order and the steps matter. A stat of 159 with 1000 raising and 500 lowering goes 159 ×
        // 1.1 = 174.9, so 174, then 174 × 0.95 = 165.3, so 165; in a single step it would be 166.
        for (const int share : {whole + Of(raises), whole - Of(lowers)})
            stat = FloorToInt(static_cast<float>(stat) * (static_cast<float>(share) / whole));
        return stat;
    }
};

}  // namespace

// ---- Parts that all popups share

void GuildWarFieldObjectPopup::OnUpdate() {
    constexpr float often = 0.5f;  // seconds
    // Unscaled time is counted, so remaining times and bars keep moving while game time is slowed
    // or stopped.
    m_untilUpdate -= engine::Application::instance().time().unscaledDelta;
    if (m_untilUpdate > 0) return;
    m_untilUpdate = often;
    UpdateUI();
}
void GuildWarFieldObjectPopup::ShowGuild(const GuildWar::GuildData* guild) {
    // Without an owner the name is emptied and the mark hidden, which also clears what an earlier
    // pass showed if the owner has changed.
    Util::SetUILabel(object().Find("Guild"),
                     {"{0}", guild ? text::AsWritten(guild->guild_name()) : std::string()});
    Util::SetObjectVisible(object().Find("Mark"), guild);
    if (guild)
        Util::ShowGuildMark(object().Find("Mark"), guild->emblem_sprite_index(), guild->guildwar_rank());
}
void GuildWarFieldObjectPopup::ShowStat(const char* name, int value) {
    // The namespace is needed: inside this class the plain name finds the member, not the free
    // function. ShowBar() below does the same.
    GuildWar::ShowStat(object().Find(std::string("Stats/") + name), value);
}
void GuildWarFieldObjectPopup::ShowBar(const char* name, std::int64_t value, std::int64_t most) {
    engine::Object* const bar = object().Find(std::string("Bars/") + name);
    // A maximum of 0 or less hides the bar. UIGuildWarCorpsDetails uses this to leave out
    // Durability for a corps that is no siege weapon.
    Util::SetObjectVisible(bar, most > 0);
    GuildWar::ShowBar(bar, value, most);
}
void GuildWarFieldObjectPopup::ShowPassives(const auto& passives, int now) {
    // The same now goes into the summary and the view, so which passives count and how long they
    // last are judged at one moment.
    if (auto* const view = object().GetInChildren<PassiveView>(true))
        view->Show(PassiveSummary::Of(passives, now), now);
}

// ---- Corps

void UIGuildWarCorpsDetails::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowSkills", &UIGuildWarCorpsDetails::OnClickSkills);
}
void UIGuildWarCorpsDetails::ShowInfo(const CorpsData& corps) {
    // UpdateUI() dereferences p_job without a test of its own, so a corps without it gets no
    // popup.
    auto* const popup =
        corps.info && corps.info->p_job
            ? Util::InstantiateOnUIRoot<UIGuildWarCorpsDetails>(PrefabsLib::GuildWarCorpsDetails())
            : nullptr;
    if (!popup) return;
    // Sharing ownership keeps the corps alive while the popup is open, even if others let go of
    // it. The corps must already be held by a shared_ptr, or shared_from_this() throws.
    popup->m_corps = corps.shared_from_this();
    popup->ShowPanel();
}

void UIGuildWarCorpsDetails::UpdateUI() {
    using enum EPassiveId;
    const CorpsData& corps = *m_corps;
    // A corps can outlast its tables through the shared pointer. Nothing is drawn then, and the
    // popup keeps what it showed last.
    if (!corps.GetDataTables() || !corps.info) return;
    const GuildWarCorpsJob& job = *corps.info->p_job;
    const bool isWeapon = corps.IsSiegeWeapon();
    // For a siege weapon Strength is the power of the corps that turned into it, and the weapon's
    // own power goes to Durability. With 800 of 1000 from the old corps and 300 of 500 of its own,
    // the bars read 800 / 1000 and 300 / 500; an ordinary corps with 300 of 500 shows just that as
    // Strength.
    const int power = isWeapon ? corps.siegeWeapon->oldCorps_military_power() : corps.CurrentMilitaryPower();
    // As this runs on each refresh, GetOrAdd() attaches the material on the first pass and reuses
    // it later.
    if (engine::Object* const picture = object().Find("Picture"))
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
    ShowExp(object().Find("Bars/Exp"), corps);

    // The braces matter: if the call returns a map by value, aggregate initialisation with braces
    // keeps it alive as long as modifiers, while parentheses would not.
    const Modifiers modifiers{corps.corpsPassiveValues()};
    ShowStat("Atk", modifiers.Apply(corps.atk(), AddStatPercentAtk, ReduceStatPercentAtk));
    ShowStat("Def", modifiers.Apply(corps.def(), AddStatPercentDef, ReduceStatPercentDef));
    ShowStat("Inte", modifiers.Apply(corps.inte(), AddStatPercentInte, ReduceStatPercentInte));
    ShowStat("Agi", modifiers.Apply(corps.agi(), AddStatPercentAgi, ReduceStatPercentAgi));
    ShowStat("Mor", modifiers.Apply(corps.mor(), AddStatPercentMor, ReduceStatPercentMor));
    // Movement passives are points to add or take away, not shares, so Apply() is not used. A move
    // of 40 with 10 added and 5 taken off is 45, which ShowMovement() prints as 4.
    ShowMovement(object().Find("Stats/Move"),
                 job.move + modifiers.Of(AddMovePoint) - modifiers.Of(ReduceMovePoint));

    // A corps may have no basic attack; range and effect then use the pictures for 0.
    const GuildWarCombatActiveFunction* const attack = corps.p_basicAttackFunction();
    Util::SetUITexture(object().Find("HitRange"),
                       SpritesLib::GetGuildWarTargetRangeTexture(attack ? attack->targetRange : 0));
    Util::SetUITexture(object().Find("EffectRange"),
                       SpritesLib::GetGuildWarTargetEffectTexture(attack ? attack->effectArea : 0));
    // The test is the same as the filter in UIGuildWarCorpsSkillList::ShowInfo(), so the button
    // appears only if the list would have something to show.
    Util::SetObjectVisible(object().Find("BtnArtifice"),
                           std::ranges::any_of(job.functionId, [](int id) { return id > 0; }));
    ShowPassives(corps.passives, corps.GetDataTables()->GetCurrentTimeStamp());
    // Bars may have been shown or hidden above, so the grid is laid out again after the last of
    // them is set.
    if (auto* const bars = Util::GetSpecificComponent<engine::Grid>(&object(), "Bars")) bars->Reposition();
}

void UIGuildWarCorpsDetails::OnClickSkills() {
    // Only functionId is passed on; unlike FunctionsOf(), this leaves out the basic attack.
    if (m_corps->info && m_corps->info->p_job)
        UIGuildWarCorpsSkillList::ShowInfo(
            {m_corps->info->p_job->functionId.begin(), m_corps->info->p_job->functionId.end()});
}

void UIGuildWarCorpsSkillList::ShowInfo(std::vector<int> functionIds) {
    // Ids below 1 go first, so a job with none but empty places opens no popup at all.
    std::erase_if(functionIds, [](int id) { return id < 1; });
    auto* const popup =
        functionIds.empty()
            ? nullptr
            : Util::InstantiateOnUIRoot<UIGuildWarCorpsSkillList>(PrefabsLib::GuildWarCorpsSkillList());
    if (!popup) return;
    // The view is filled once, before the panel is shown; it takes the ids over and needs no link
    // to the corps.
    if (auto* const skills = popup->object().GetInChildren<CorpsSkillView>(true))
        skills->Show(std::move(functionIds));
    popup->ShowPanel();
}

// ---- Buildings

void UIGuildWarBuildingInfo::ShowInfo(const BuildingData& building) {
    // Both table rows are required here because UpdateUI() dereferences them without asking again.
    auto* const popup =
        building.p_building && building.p_buildingBattleData
            ? Util::InstantiateOnUIRoot<UIGuildWarBuildingInfo>(PrefabsLib::GuildWarBuildingInfo())
            : nullptr;
    if (!popup) return;
    popup->m_building = building.shared_from_this();
    popup->ShowPanel();
}

void UIGuildWarBuildingInfo::UpdateUI() {
    const BuildingData& building = *m_building;
    // The time for the passives comes from the tables, so without them the pass is skipped and the
    // last picture stays.
    if (!building.GetDataTables()) return;
    const GuildWarBuilding& row = *building.p_building;
    const GuildWarBuildingBattleData& battle = *building.p_buildingBattleData;
    if (engine::Object* const picture = object().Find("Picture"))
        picture->GetOrAdd<GuildWarMaterial>()->SetBuildingMaterial(
            building.GetGuildColors(), GuildWarRendererBuild::AnimationState(building),
            GuildWarRendererBuild::PrefabName(building));
    Util::SetUILabel(object().Find("Name"), row.name);
    Util::SetUILabel(object().Find("Kind"), row.buildingType);
    Util::SetUILabel(object().Find("Desc"), row.desc);
    // If the building's faceHeroId matches no hero, face id 0 is asked for.
    const Hero* const keeper = Rows<Hero>()[row.faceHeroId];
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetFaceTextureByFaceId(keeper ? keeper->faceId : 0));
    ShowGuild(building.ownerGuild);
    ShowBar("Durability", building.CurrentHP(), building.MaxHP());
    // Unlike those of a corps, these stats come straight from the battle row; passives are listed
    // below but not worked into the numbers.
    ShowStat("Atk", battle.atk);
    ShowStat("Def", battle.def);
    ShowStat("Inte", battle.inte);
    ShowStat("Agi", battle.agi);
    ShowStat("Mor", battle.mor);
    Util::SetUITexture(object().Find("HitRange"),
                       SpritesLib::GetGuildWarTargetRangeTexture(battle.autoMaxRange));
    Util::SetUITexture(object().Find("EffectRange"), SpritesLib::GetGuildWarTargetEffectTexture(0));
    ShowPassives(building.passiveLists, building.GetDataTables()->GetCurrentTimeStamp());
}

// ---- Passives

void UIGuildWarPopupPassiveList::Show(std::shared_ptr<const CorpsData> corps,
                                      std::shared_ptr<const BuildingData> building) {
    auto* const popup =
        Util::InstantiateOnUIRoot<UIGuildWarPopupPassiveList>(PrefabsLib::GuildWarPopupPassiveList());
    if (!popup) return;
    // The two public overloads each pass one object and a null pointer, and UpdateUI() tells by
    // the pointer that is set which passives to show.
    popup->m_corps = std::move(corps);
    popup->m_building = std::move(building);
    popup->ShowInvisibleBgPanel();
}
void UIGuildWarPopupPassiveList::Show(const CorpsData& corps) { Show(corps.shared_from_this(), nullptr); }
void UIGuildWarPopupPassiveList::Show(const BuildingData& building) {
    Show(nullptr, building.shared_from_this());
}
void UIGuildWarPopupPassiveList::UpdateUI() {
    // Without tables there is no current time to judge the passives by, so the list stays as it
    // was.
    if (m_corps && m_corps->GetDataTables())
        ShowPassives(m_corps->passives, m_corps->GetDataTables()->GetCurrentTimeStamp());
    if (m_building && m_building->GetDataTables())
        ShowPassives(m_building->passiveLists, m_building->GetDataTables()->GetCurrentTimeStamp());
}
