/*
 * Keeps a panel up to date with how far the player has got in the guild war, and carries out the
 * panel's buttons. Find() works out the standing from the war tables; OnUpdate() passes it to
 * UpdateText() about ten times a second, which shows the blocks for that one status. A Standing is
 * not stored between calls: the handlers that need a corps call Find() again, so they act on the
 * tables as they are at the tap. Joining runs as a routine that asks for payment, sends the
 * request and then has the user created. The panel moves on once the tables hold the new state.
 */
#include "guildwar/hud/corps_management.h"

#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/guild_war.h"
#include "engine/application.h"
#include "guild/guild_manager.h"
#include "guildwar/backend/manager.h"
#include "guildwar/battlefield/battle_field_controller.h"
#include "guildwar/hud/corps_info.h"
#include "guildwar/hud/corps_views.h"
#include "guildwar/hud/field_object_info.h"
#include "guildwar/lobby/season.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarCorpsManagement)

using namespace GuildWar;
using enum EGuildWarConstantsId;

namespace {

std::uint64_t Me() { return Mine().info->uid; }
int Const(EGuildWarConstantsId id) { return GetPermanentDataGuildWarConst(id); }
void Say(const char* text) { PanelPopup1BtnConfirm::ShowPopup("알림", text); }

// The order is part of the contract: season, season detail, battle world, town. The join code
// below reads the result by index, and HasPaid() uses it as part of a key.
GuildWarBattleJoin::Place PlaceOf(const WorldData& world) {
    return {world.season_key(), world.season_detail_key(), world.p_battle_world_id(),
            world.p_guildwar_town_id()};
}
// Only a join recorded for exactly this place, guild and uid counts; one for another town or made
// with another guild does not.
bool HasPaid(const WorldData& world) {
    return MyGuildWar::season().myGuildBattleJoins.Find(
        std::tuple(PlaceOf(world), GuildManager::myGuildId(), Me()));
}

}  // namespace

void UIGuildWarCorpsManagement::Describe(engine::ComponentClass& type) {
    type.Operation("Join", &UIGuildWarCorpsManagement::OnClickBattleWorldJoin);
    type.Operation("CreateCorps", &UIGuildWarCorpsManagement::OnClickCreateCorps);
    type.Operation("ShowInfo", &UIGuildWarCorpsManagement::OnClickInfo);
    type.Operation("ShowPassives", &UIGuildWarCorpsManagement::OnClickPassives);
    type.Operation("Dismiss", &UIGuildWarCorpsManagement::OnClickDismiss);
    type.Operation("MoveCamera", &UIGuildWarCorpsManagement::OnClickCameraMove);
}

// ---- The player's standing

UIGuildWarCorpsManagement::Standing UIGuildWarCorpsManagement::Find() {
    using enum UIStatus;
    // The checks go from the least to the most a player can have, and later ones rely on earlier
    // ones. Without tables or an own guild the status stays None, which hides all blocks; without
    // a user in this war it is EntryCost.
    DataTables* const tables = WarTables();
    if (!tables || !tables->myGuild()) return {};
    GuildWar::UserData* const me = tables->myUser();
    if (!me) return {.status = EntryCost};
    // command stays null while userCorps is empty. The status is CorpsCreate then, and the callers
    // count the corps created so far as 0.
    Standing standing{.status = CorpsCreate, .command = me->userCorps.first()};
    if (!standing.command) return standing;
    standing.corps = standing.command->corps;
    const int now = tables->GetCurrentTimeStamp();
    const CorpsData* const corps = standing.corps;
    // The waiting time is tested first, so it wins even if command still points to a corps. With
    // now 5000 and corps_creatable_date 8000 the result is Respawn, whether corps is null or not.
    if (now < standing.command->corps_creatable_date())
        standing.status = Respawn;
    else if (!corps)
        standing.status = CorpsCreate;
    else
        standing.status = corps->siegeWeapon && now < corps->siegeWeapon->mount_complete_date()
                              ? MountingSiegeWeapon
                              : CorpsInfo;
    return standing;
}

void UIGuildWarCorpsManagement::OnUpdate() {
    constexpr float often = 0.1f;  // seconds
    // The countdown starts at 0, so the first update draws at once. Unscaled time keeps the panel
    // going while game time is slowed or stopped.
    m_untilUpdate -= engine::Application::instance().time().unscaledDelta;
    if (m_untilUpdate > 0) return;
    m_untilUpdate = often;
    UpdateText(Find());
}

void UIGuildWarCorpsManagement::UpdateText(const Standing& standing) {
    using enum UIStatus;
    const UIStatus status = standing.status;
    const bool isWaiting = status == Respawn || status == MountingSiegeWeapon;
    const std::pair<const char*, bool> blocks[] = {{"EntryCost", status == EntryCost},
                                                   {"CorpsCreate", status == CorpsCreate},
                                                   {"CorpsInfo", status == CorpsInfo},
                                                   {"Timer", isWaiting},
                                                   {"FaceDim", isWaiting}};
    // Both waiting statuses share Timer and FaceDim; status None matches no entry and hides all
    // five.
    for (const auto& [name, isShown] : blocks) Util::SetObjectVisible(object().Find(name), isShown);
    // This is reached with status None too, so tables and guild may be null; the colour is then
    // that of no team.
    const GuildWar::GuildData* const guild = WarTables() ? WarTables()->myGuild() : nullptr;
    Util::SetUISpriteColor(object().Find("Color"),
                           guild ? guild->GetGuildColors()[0] : GuildWarGuildColors::GetNoneTeamColors()[0]);
    const auto& player = *Mine().info;
    Util::SetUITexture(object().Find("Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                  player.VisibleFaceUnitID(), player.SkinItemID));
    if (status == EntryCost) {
        // Find() gives EntryCost only after it has seen the tables, so they can be dereferenced
        // here. Someone who has paid sees 0 for both goods, in step with Join(), which then skips
        // the payment.
        const bool isPaid = HasPaid(*WarTables()->worldData());
        Util::SetUILabel(object().Find("EntryCost/Food"),
                         Util::Commify(isPaid ? 0 : Const(battleJoinFoodCost)));
        Util::SetUILabel(object().Find("EntryCost/Silver"),
                         Util::Commify(isPaid ? 0 : Const(battleJoinSilverCost)));
    }
    if (status == CorpsCreate) {
        const int created = standing.command ? standing.command->create_count() : 0;
        // Free corps are counted down first, then those up to the overall limit. If the limits
        // were 3 and 5, a player with 2 created would see 1 free one left, with 3 created 2 paid
        // ones, and with 5 created 0 and a disabled button.
        const bool isFree = created < Const(corpsFreeLimitCreateCount);
        const int left = Const(isFree ? corpsFreeLimitCreateCount : corpsLimitCreateCount) - created;
        Util::SetUILabel(object().Find("CorpsCreate/Title"),
                         isFree ? "군단 징병 가능 횟수" : "군단 모병 가능 횟수");
        Util::SetUILabel(object().Find("CorpsCreate/Count"), Util::Commify(std::max(left, 0)));
        Util::SetButtonEnable(object().Find("CorpsCreate/Create"), left > 0);
    }
    // These dereferences rest on Find(): CorpsInfo implies a corps, Respawn a command, and
    // MountingSiegeWeapon a corps with a siegeWeapon.
    if (status == CorpsInfo) ShowCorps(*standing.corps);
    if (status == Respawn) ShowTimer("군단 생성 대기 시간", standing.command->corps_creatable_date());
    if (status == MountingSiegeWeapon)
        ShowTimer("공성 병기 조립 중", standing.corps->siegeWeapon->mount_complete_date());
}

void UIGuildWarCorpsManagement::ShowCorps(const CorpsData& corps) {
    const engine::Object* const block = object().Find("CorpsInfo");
    if (!block) return;
    Util::SetUILabel(block->Find("Level"), {"LV.{0}", corps.level()});
    if (corps.info && corps.info->p_job) Util::SetUILabel(block->Find("Job"), corps.info->p_job->name);
    ShowBar(block->Find("Strength"), corps.CurrentMilitaryPower(), corps.MaxMilitaryPower());
    Util::SetUISprite(block->Find("Strength/Fill"), corps.IsSiegeWeapon() ? "bar_red" : "bar_green");
    ShowBar(block->Find("Action"), corps.GetCurrentActionPoint(), corps.GetCurrentMaxActionPoint());
    ShowExp(block->Find("Exp"), corps);
    const engine::Object* const ground = block->Find("Ground");
    if (!ground) return;
    constexpr int mostSigns = 6;
    ShowGround(*ground, corps.tile);
    ShowPassiveIcons(ground->Find("Passives"),
                     PassiveSummary::Of(corps.passives, corps.GetDataTables()->GetCurrentTimeStamp()),
                     mostSigns);
}

void UIGuildWarCorpsManagement::ShowTimer(const char* what, std::int64_t until) {
    // Times are in milliseconds. With 12345 left the label reads 12.3, as 12345 / 1000 is 12 and
    // 345 / 100 is 3; the tenth is cut off, not rounded. A time already past shows 0.0.
    const std::int64_t left = std::max<std::int64_t>(until - WarTables()->GetCurrentTimeStamp(), 0);
    Util::SetUILabel(object().Find("Timer/Desc"), what);
    Util::SetUILabel(object().Find("Timer/Seconds"), {"{0}.{1}", left / 1000, left % 1000 / 100});
}

// ---- Buttons

void UIGuildWarCorpsManagement::OnClickBattleWorldJoin() {
    const DataTables* const tables = WarTables();
    const GuildWar::GuildData* const guild = tables ? tables->myGuild() : nullptr;
    if (!guild) return Say("해당 연합전에 참여중인 연합이 아닙니다.");
    // Being in the guild now is not enough: the war's own table must hold a grade for this player.
    const bool wasMember =
        tables->guildMemberGradeDataTables[GuildMemberGradeKey(guild->guild_id(), Me())] != nullptr;
    if (!wasMember) return Say("전장 진행중에 연합에 가입한 연합원은\n참전 할 수 없습니다.");
    const auto place = PlaceOf(*tables->worldData());
    const GuildWarBattleJoin* const other = MyGuildWar::season().JoinOf(Me());
    // Another join blocks only if it belongs to the same season and season detail, which are
    // place[0] and place[1]; joins of other seasons are ignored.
    const bool isElsewhere = other && other->place() != place && other->seasonKey == place[0] &&
                             other->seasonDetailKey == place[1];
    if (guild->users.size() >= guild->max_user_join_count())
        return Say("해당 전장의 참전 인원이 가득 찼습니다.");
    if (isElsewhere) return Say("다른 전장에 참전 중입니다.");
    // While one routine runs, further taps do nothing, so a second payment popup or request cannot
    // start beside the first.
    if (!m_joining.IsRunning()) m_joining = StartRoutine(Join());
}

engine::Routine UIGuildWarCorpsManagement::Join() {
    const WorldData& world = *WarTables()->worldData();
    if (!HasPaid(world)) {
        // A copy is taken before the first co_await, so the request names the place the player was
        // asked about, and world is not touched after a wait.
        const auto place = PlaceOf(world);
        // If the payment popup does not end in consent, the routine stops before anything is sent.
        if (!co_await ConsumingGoodsPopupController::WaitForPayment(
                {.title = "공성 전투 참전", .text = "공성 전투에 참전하시겠습니까?", .button = "참전"},
                {{EnumData::GoodsType::Food, Const(battleJoinFoodCost)},
                 {EnumData::GoodsType::Silver, Const(battleJoinSilverCost)}}))
            co_return;
        const Reply reply = co_await HttpRequest::SendAndWait("/guildWar/battleWorldJoin",
                                                              {{"season_key", place[0]},
                                                               {"season_detail_key", place[1]},
                                                               {"p_battleworld_id", place[2]},
                                                               {"p_guildwar_town_id", place[3]}});
        // A reply without success ends the routine in any case, but a message appears only if
        // failed() is true; two error types have their own text and the rest share one.
        if (!reply.success()) {
            if (reply.failed())
                Say(reply.errorType() == "already attend" ? "다른 전장에 참전 중입니다."
                    : reply.errorType() == "limit over" ? "참전 가능한 최대 인원이 초과되었습니다."
                                                        : "정보가 변경되었습니다.");
            co_return;
        }
        // The season takes in the reply before the user is requested. Once it holds the join,
        // HasPaid() is true, and a further press of Join goes straight to the creation of the
        // user.
        MyGuildWar::OnGuildWarResponse(reply);
    }
    // Both those who have just paid and those who had paid before get here.
    if (auto* const field = GuildWarBattleFieldController::instance())
        co_await field->Await(Manager::instance().RequestCreateUser());
}

void UIGuildWarCorpsManagement::OnClickCreateCorps() {
    // The drawn button may be up to a tenth of a second old, so status and limit are tested again.
    // Whether the corps is free follows the same comparison as in UpdateText().
    const Standing standing = Find();
    const int created = standing.command ? standing.command->create_count() : 0;
    if (standing.status == UIStatus::CorpsCreate && created < Const(corpsLimitCreateCount))
        UIGuildWarCorpsInfo::ShowNewCreate(created < Const(corpsFreeLimitCreateCount));
}

void UIGuildWarCorpsManagement::OnClickInfo() {
    // Find() can fill corps during Respawn and MountingSiegeWeapon as well, so the status does not
    // matter here, only whether there is a corps.
    if (const CorpsData* const corps = Find().corps) UIGuildWarCorpsDetails::ShowInfo(*corps);
}

void UIGuildWarCorpsManagement::OnClickPassives() {
    if (const CorpsData* const corps = Find().corps) UIGuildWarPopupPassiveList::Show(*corps);
}

void UIGuildWarCorpsManagement::OnClickDismiss() {
    constexpr auto dismiss = ECorpsCustomActionType::Dismiss;
    auto* const field = GuildWarBattleFieldController::Field();
    CorpsData* const corps = Find().corps;
    if (!field || !corps) return;
    for (const CorpsCustomFunctionData& action : corps->customFunctions) {
        // The first Dismiss action settles the matter: with a negative key nothing is started, and
        // later entries are not looked at.
        if (ECorpsCustomActionType{action.custom_action_type()} != dismiss) continue;
        if (action.custom_action_key() < 0) return;
        // The action is meant for the player's own corps, so that one is selected first if the
        // field has something else selected.
        if (field->GetSelectedMyCorps() != corps) field->SelectCorps(*corps);
        return GuildWarBattleFieldController::instance()->StartCorpsCustomFunction(
            dismiss, action.custom_action_key());
    }
}

void UIGuildWarCorpsManagement::OnClickCameraMove() {
    auto* const field = GuildWarBattleFieldController::Field();
    CorpsData* const corps = Find().corps;
    if (!field || !corps) return;
    field->SelectCorps(*corps);
    GuildWarBattleFieldController::instance()->MoveCamera(corps->GridPos());
}
