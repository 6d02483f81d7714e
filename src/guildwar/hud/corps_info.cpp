/*
 * Lets the player choose the job and face of a new corps, shows what such a corps would be like,
 * and then sends him to the battlefield to choose its place. ShowNewCreate settles the price
 * before it opens the popup, and ShowPanelImpl fills the face, the tabs and the list of jobs.
 * Choosing a job leads to RefreshCorpsData, which remembers it for OnBtnCreate. That method tests
 * the conditions and hands the choice to the scene; no corps is made here.
 */
#include "guildwar/hud/corps_info.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/guild_war.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/backend/manager.h"
#include "guildwar/battlefield/battle_field_controller.h"
#include "guildwar/hud/corps_views.h"
#include "guildwar/render/guild_war_material.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(UIGuildWarCorpsInfo)

using namespace GuildWar;

namespace {

// Null when the player has no user data in the war. The data table itself must exist, so
// OnBtnCreate tests for it before calling this.
const UserCorpsData* MyCommand() {
    const GuildWar::UserData* const me = Manager::instance().GetDataTable()->myUser();
    return me ? me->userCorps.first() : nullptr;
}
void Say(const char* text) {
    PanelPopup1BtnConfirm::ShowPopup(
        "알림", text, {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true});
}

// The price of the next corps after so many paid ones.
int CostAfter(int paid) {
    using enum EGuildWarConstantsId;
    constexpr EGuildWarConstantsId costs[] = {corpsChargeCreate1, corpsChargeCreate2, corpsChargeCreate3};
    // The clamp holds the first price for 0 or less and the third for 2 or more; exactly 1 gives
    // the second.
    return GetPermanentDataGuildWarConst(costs[std::clamp(paid, 0, static_cast<int>(std::size(costs)) - 1)]);
}

}  // namespace

void UIGuildWarCorpsInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Create", &UIGuildWarCorpsInfo::OnBtnCreate);
    type.Operation("ChooseFace", &UIGuildWarCorpsInfo::OnClickFace);
}

void UIGuildWarCorpsInfo::ShowNewCreate(bool isFree) {
    auto* const popup = Util::InstantiateOnUIRoot<UIGuildWarCorpsInfo>(PrefabsLib::GuildWarCorpsInfo());
    if (!popup) return;
    popup->m_isFree = isFree;
    // Only a paid corps needs a price. The free ones are taken off the count first: with 5 free
    // and 6 created, 1 was paid, so the second price applies.
    if (const UserCorpsData* const command = isFree ? nullptr : MyCommand())
        popup->m_createCost =
            CostAfter(command->create_count() -
                      GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsFreeLimitCreateCount));
    // Comes last because the panel writes the price on its button while it opens.
    popup->ShowPanel();
}

void UIGuildWarCorpsInfo::OnClickFace() {
    PopupSkinItemInfo::ChooseFace(m_face, {this, &UIGuildWarCorpsInfo::ChangeFace});
}
void UIGuildWarCorpsInfo::ChangeFace(PopupSkinItemInfo::FaceChoice face) {
    m_face = face;
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(face.unitId, face.skinItemId));
}

void UIGuildWarCorpsInfo::ShowPanelImpl() {
    const auto& player = *Mine().info;
    // Starts with the face that the player shows now, so that a corps can be created without
    // choosing one.
    ChangeFace({player.VisibleFaceUnitID(), player.SkinItemID});
    Util::SetUILabel(
        object().Find("Create/Label"),
        m_isFree ? LocalizedText("군단 생성") : LocalizedText("군자금 {0}", Util::Commify(m_createCost)));
    if (auto* const pages = object().GetInChildren<ZorvikTabButtons>(true)) {
        // Listening begins before the tab is selected, so that a change reported by the selection
        // isn't missed.
        pages->OnTabChanged.Add({this, &UIGuildWarCorpsInfo::OnTabChanged});
        pages->SelectTab("BtnInfo");
    }
    if (auto* const jobs = object().GetInChildren<CorpsJobList>(true)) {
        // Set before the list is filled, for the same reason: a job selected during filling must
        // reach RefreshCorpsData. Only jobs with canCreate equal to 1 are listed.
        jobs->onSelect = {this, &UIGuildWarCorpsInfo::RefreshCorpsData};
        jobs->Fill([](const GuildWarCorpsJob& job) { return job.canCreate == 1; });
    }
}

void UIGuildWarCorpsInfo::OnTabChanged(ZorvikButton& button) {
    // Each tab other than this one shows the basic information, so exactly one of the two pages is
    // visible.
    const bool showsPassives = button.object().name() == "BtnPassive";
    Util::SetObjectVisible(object().Find("BasicInfo"), !showsPassives);
    Util::SetObjectVisible(object().Find("PassiveList"), showsPassives);
}

// Shows the corps as it would be when new: full strength, no experience, and the player's guild
// and nation. It needs the data table, but manages without a guild or user in it.
void UIGuildWarCorpsInfo::RefreshCorpsData(const GuildWarCorpsJob& job) {
    m_job = &job;
    const DataTables& tables = *Manager::instance().GetDataTable();
    const GuildWar::GuildData* const guild = tables.myGuild();
    // The component is reused when another job is chosen. The size is graded at the job's full
    // strength, with which OnBtnCreate also requests the corps; without a guild the neutral colors
    // are taken.
    if (engine::Object* const picture = object().Find("Portrate"))
        picture->GetOrAdd<GuildWarMaterial>()->SetCorpsMaterial(
            guild ? guild->GetGuildColors() : GuildWarGuildColors::GetNoneTeamColors(),
            GetCorpsSizeGrade(job.maxCorpsHp, false), job.corpsPrefab1);
    Util::SetUILabel(object().Find("Name"), job.name);
    constexpr int noExp = 0;
    const int level = GetCorpsLevel(noExp);
    Util::SetUILabel(object().Find("Kind"), {"LV.{0} {1}", level, text::AsWritten(Mine().info->nationName)});
    const GuildInfo& mine = GuildManager::myGuild();
    Util::SetUILabel(object().Find("Guild"), {"{0}", text::AsWritten(mine.name)});
    Util::ShowGuildMark(object().Find("Mark"), mine.markTextureIndex(), mine.guildwarRank());
    Util::SetUILabel(object().Find("Desc"), job.desc);

    const UserStatsData* const own = tables.myUser() ? tables.myUser()->stats : nullptr;
    // The rates apply to the greater of the player's own stat and the base of the job: 120 against
    // 100 counts as 120, 80 against 100 as 100. A player without stats counts as 0 and so gets the
    // base. At level 1 the rate for further levels adds nothing yet.
    const auto stat = [](int own, int base, int rate, int more) {
        return CalculateCorpsStat(std::max(own, base), rate, more, 1);
    };
    const auto row = [this](const char* name) { return object().Find(std::string("Stats/") + name); };
    const std::pair<const char*, int> stats[] = {
        {"Atk", stat(own ? own->base_atk() : 0, job.baseAtk, job.corpsAtkRate, job.corpsAtkRatePlus)},
        {"Def", stat(own ? own->base_def() : 0, job.baseDef, job.corpsDefRate, job.corpsDefRatePlus)},
        {"Inte", stat(own ? own->base_inte() : 0, job.baseInte, job.corpsInteRate, job.corpsInteRatePlus)},
        {"Agi", stat(own ? own->base_agi() : 0, job.baseAgi, job.corpsAgiRate, job.corpsAgiRatePlus)},
        {"Mor", stat(own ? own->base_mor() : 0, job.baseMor, job.corpsMorRate, job.corpsMorRatePlus)}};
    for (const auto& [name, value] : stats) ShowStat(row(name), value);
    ShowMovement(row("Move"), job.move);
    ShowStat(row("Power"), job.maxCorpsHp, 1);
    ShowStat(row("Exp"), noExp, 0);
    // The row of the present level holds the experience needed; without such a row the label keeps
    // what ShowStat wrote.
    if (const GuildWarLevelExp* const next = Rows<GuildWarLevelExp>()[level])
        Util::SetUILabel(object().Find("Stats/Exp/Value"),
                         {"{0} / {1}", noExp, Util::Commify(next->corpsNeedExp)});
    ShowStat(row("Action"), job.corpsMaxActionPoint, 1);
    ShowStat(row("MaxLevel"), job.maxCorpsLevel, 0);
    ShowRank(object().Find("Grade"), job);
    if (auto* const passives = object().GetInChildren<PassiveView>(true))
        passives->Show(PassiveSummary::OfAlways(job.passiveListId), 0);
    if (auto* const skills = object().GetInChildren<CorpsSkillView>(true)) skills->Show(FunctionsOf(job));
}

// The tests run from the tables, on which the others depend, to the place on the map. A running
// cool-down or an incomplete choice leaves the popup open, so that the player can try again; too
// little gold or no place closes it.
void UIGuildWarCorpsInfo::OnBtnCreate() {
    if (!Manager::HasInstance() || !Manager::instance().GetDataTable())
        return Say("연합정보가 존재하지 않습니다.");
    const DataTables& tables = *Manager::instance().GetDataTable();
    const UserCorpsData* const command = MyCommand();
    // Creation is possible from the very moment of the date on. Without corps data there is no
    // wait.
    if (command && tables.GetCurrentTimeStamp() < command->corps_creatable_date())
        return Say("군단 재사용 대기 중 입니다.");
    const GuildWar::UserData* const me = tables.myUser();
    const UserTradingPostData* const post = me ? me->tradingPost : nullptr;
    // What counts is the gold received less the gold used: 900 less 300 leaves 600, which just
    // covers a price of 600. Without a trading post there is none, and a free corps skips the
    // test.
    if (!m_isFree && (post ? post->get_gold() - post->use_gold() : 0) < m_createCost) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "병기 생성에 필요한 군자금이 부족합니다.");
        return ClosePanel();
    }
    auto* const scene = GuildWarBattleFieldController::instance();
    // The job is null until one has been selected in the list, and the face needs a positive unit
    // id.
    if (!m_job || !scene || m_face.unitId <= 0) return Say("군단 정보를 확인하세요.");
    // An empty result means that the player's guild has nowhere to put a corps, so there is no
    // point in starting the choice of a place.
    const bool hasPlace = !GetCreateCorpsPosition(tables, GuildManager::myGuildId()).empty();
    if (hasPlace)
        scene->ShowCreateCorpsPosition({.jobId = m_job->id,
                                        .jobTypeId = m_job->corpsJobType,
                                        .faceUnitId = m_face.unitId,
                                        .faceSkinItemId = m_face.skinItemId,
                                        .militaryPower = m_job->maxCorpsHp,
                                        .isFree = m_isFree});
    else
        Say("모든 군단 생성시설이 파괴되어 군단을 생성할 수 없습니다..");
    ClosePanel();
}
