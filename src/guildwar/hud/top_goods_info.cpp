#include "guildwar/hud/top_goods_info.h"

#include "core/number_util.h"
#include "guildwar/backend/manager.h"
#include "guildwar/lobby/popup_guild_war_battle_history.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarTopGoodsInfo)

using namespace GuildWar;

static DataTables* Tables() { return Manager::HasInstance() ? Manager::instance().GetDataTable() : nullptr; }

void UIGuildWarTopGoodsInfo::Describe(engine::ComponentClass& type) {
    type.Operation("ShowHistory", &UIGuildWarTopGoodsInfo::OnClickBattleHistory);
}

void UIGuildWarTopGoodsInfo::OnUpdate() {
    const DataTables* const tables = Tables();
    if (!tables) return;
    const int left = tables->GetLeftTime() / 1000;
    if (std::exchange(m_shownSecond, left) == left) return;  // all of it once a second
    Util::SetUILabel(object().Find("Time/Value"), {"{0:00}:{1:00}", left / 60, left % 60});
    const auto& player = *MyUserData::instance().info;
    const GuildWar::UserData* const me = tables->myUser();
    const UserTradingPostData* const post = me ? me->tradingPost : nullptr;
    const GuildWar::GuildData* const guild = tables->myGuild();
    const std::pair<const char*, std::int64_t> values[] = {
        {"Food", player.food()},
        {"Silver", player.silver()},
        {"Fund", post ? post->get_gold() - post->use_gold() : 0},
        {"Contribution", me ? me->contribution() : 0}};
    for (const auto& [name, value] : values)
        Util::SetUILabel(object().Find(Format("{0}/Value", name)), Util::Commify(value));
    Util::SetUILabel(object().Find("Entry/Value"), {"{0} / {1}", guild ? guild->users.size() : 0,
                                                    guild ? guild->max_user_join_count() : 0});
}

void UIGuildWarTopGoodsInfo::OnClickBattleHistory() {
    if (Tables()) PopupGuildWarBattleHistory::Show(*Tables());
}
