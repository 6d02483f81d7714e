#include "guild/siege/guild_siege_war.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/guild_siege.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "net/login_steps.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"

using EnumData::GuildSiegeFacilitySlot;
using Done = GuildSiegeWar::Done;
using Defender = GuildSiegeWar::Defender;

// ---- Reading

void GuildSiegeWar::Read(const JsonObject& json) {
    const auto forMembers = [&](const char* list, void (GuildMember::*read)(const JsonObject&)) {
        for (const json::value& told : json.Array(list))
            engine::Guard(list, [&] {
                const auto uid = JsonObject(told).Get("user_id", std::uint64_t{0});
                if (GuildMember* const member = uid == 0 ? nullptr : m_guild.GetMember(uid))
                    (member->*read)(told);
            });
    };
    forMembers("defence_etc_info", &GuildMember::DeserializeSiegeWarDefenceEtcInfo);
    forMembers("defence_decks", &GuildMember::DeserializeOneSiegeWarDefenceDeck);
    if (json.Find("facilities")) facilities.Read(json.Array("facilities"));
    if (json.Find("facility_wars")) facilityWars.Read(json.Array("facility_wars"));
    json.Read("stat", stat);
}

void GuildSiegeWar::Clear() {
    facilities.id2Facility.Clear();
    facilityWars.Clear();
    stat = {};
}

std::vector<int> GuildSiegeWar::GetChangableFacilityIds(const GuildSiegeWarFacilityWar& war) const {
    using enum GuildSiegeFacilitySlot;
    if (war.slotType() == EnumData::GuildSiegeFacilitySlotType::Dependent) return {};
    std::vector<int> ids;
    for (const auto& [id, facility] : facilities.id2Facility) {
        const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[id];
        if (row && row->slotType == ToInt(war.slotType())) ids.push_back(id);
    }
    // A facility stands at one place of a side only.
    const auto leaveOut = [&](std::initializer_list<GuildSiegeFacilitySlot> slots) {
        for (const GuildSiegeFacilitySlot slot : slots)
            if (const GuildSiegeWarFacilityWar* const placed = facilityWars[slot])
                std::erase(ids, placed->facilityId);
    };
    if (war.slot == LeftFree1 || war.slot == LeftFree2) leaveOut({LeftFree1, LeftFree2});
    if (war.slot == RightFree1 || war.slot == RightFree2) leaveOut({RightFree1, RightFree2});
    if (war.slot == Common) leaveOut({Common});
    return ids;
}

// ---- Requests

namespace {

Done Ask(const char* path, RequestArguments arguments) {
    const Reply reply = co_await GuildManager::SendHttpRequest(path, std::move(arguments));
    co_return reply.success();
}
std::uint64_t MyUid() { return Mine().info->uid; }

// A member's first deck has no serial yet.
template <class Deck>
RequestArguments AboutMy(std::shared_ptr<Deck> GuildMember::*deck) {
    const GuildMember* const me = GuildManager::myInfo();
    return {{"srl", me && me->*deck ? (me->*deck)->srl : 0},
            {"user_id", MyUid()},
            {"guild_id", GuildManager::myGuildId()}};
}

json::array PickedUnitIds() {
    json::array ids;
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls) ids.push_back(pick.unitID);
    return ids;
}

}  // namespace

Done GuildSiegeWar::UpdateAllFacilityWars() const {
    return Ask("/guildSiegeWar/getAllFacilityWars", {{"guild_id", m_guild.info.guildId}});
}
Done GuildSiegeWar::SetLoadedMembers(std::map<GuildSiegeFacilitySlot, std::vector<Defender>> members) const {
    if (members.empty()) co_return false;
    JsonWriter facilities;
    facilities.BeginObject();
    for (const auto& [slot, loaded] : members) facilities.Write(std::to_string(ToInt(slot)), loaded);
    facilities.EndObject();
    co_return co_await Ask("/guildSiegeWar/loadMembers", {{"guild_id", m_guild.info.guildId},
                                                          {"facilities", json::parse(facilities.text())}});
}

Done GuildSiegeWar::GetFacilityDefenceInfo(GuildSiegeFacilitySlot slot, bool forceUpdate) {
    std::vector<Defender> unknown;
    if (const GuildSiegeWarFacilityWar* const war = facilityWars[slot])
        for (const auto& loaded : war->loadedMembers) {
            const GuildMember* const member = m_guild.GetMember(loaded.memberId);
            if (member &&
                (forceUpdate || !member->siegeWarUserInfo || !member->GetSiegeWarDefenceDeck(loaded.slot)))
                unknown.push_back({loaded.memberId, loaded.slot});
        }
    if (unknown.empty()) co_return true;
    co_return co_await Ask(
        "/guildSiegeWar/getFacilityDefenceInfo",
        {{"guild_id", m_guild.info.guildId}, {"facility_slot", ToInt(slot)}, {"member_list", unknown}});
}
Done GuildSiegeWar::GetAllDefenceDecks() const {
    return Ask("/guildSiegeWar/getAllDefenceDecks", {{"guild_id", m_guild.info.guildId}});
}

Done GuildSiegeWar::GetMySupportDeck() {
    if (!GuildManager::isGuildMember()) co_return false;
    co_return co_await Ask("/guildSiegeWar/getSupportDeck",
                           {{"user_id", MyUid()}, {"guild_id", GuildManager::myGuildId()}});
}
Done GuildSiegeWar::SetSupportDeck() {
    UserUnitGroup::UnitList units;
    for (const UserUnit* const unit : TheBattle().GetPickedUserUnits()) {
        units.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
        units.back()->unitId = unit->id;
    }
    RequestArguments arguments = AboutMy(&GuildMember::supportDeck);
    arguments.emplace_back("unit_list", Util::SerializeUnitInfos(units));
    if (!co_await Ask("/guildSiegeWar/setSupportDeck", std::move(arguments))) co_return false;
    PanelPopupCenterText::Show("지원군은 다음 공략 단계부터 방어 부대가 가장 적은 기관을 지킵니다.", 2);
    co_return true;
}

Done GuildSiegeWar::GetMyAttackDeck() {
    if (!GuildManager::isGuildMember()) co_return false;
    // An attack deck from before this war is asked for anew: it still tells who fought in the last war.
    if (const auto deck = GuildManager::myInfo()->siegeWarAttackDeck;
        deck && deck->updDate >= SiegeWar().GetWarBegin())
        co_return true;
    co_return co_await Ask("/guildSiegeWar/getAttackDeck",
                           {{"user_id", MyUid()}, {"guild_id", GuildManager::myGuildId()}});
}
Done GuildSiegeWar::InitAttackDeck() {
    constexpr int needed = ClientConst::GuildSiegeWarAttackDeckUnit;
    const json::array picked = PickedUnitIds();
    if (std::ssize(picked) < needed) {
        PanelPopup1BtnConfirm::ShowPopup("알림", {"공격군은 {0}명을 선택해야합니다.", needed});
        co_return false;
    }
    RequestArguments arguments = AboutMy(&GuildMember::siegeWarAttackDeck);
    arguments.emplace_back("unit_list", picked);
    co_return co_await Ask("/guildSiegeWar/initAttackDeck", std::move(arguments));
}
Done GuildSiegeWar::UpdateAttackDeck(GuildSiegeWarAttackDeck::UsedType usedType) {
    RequestArguments arguments = AboutMy(&GuildMember::siegeWarAttackDeck);
    arguments.emplace_back("unit_list", PickedUnitIds());
    arguments.emplace_back("used_type", ToInt(usedType));
    return Ask("/guildSiegeWar/updateAttackDeck", std::move(arguments));
}
Done GuildSiegeWar::InheritAttackDeck() {
    const GuildMember* const me = GuildManager::myInfo();
    if (!me || !me->siegeWarAttackDeck) co_return false;
    co_return co_await Ask("/guildSiegeWar/inheritAttackDeck",
                           {{"srl", me->siegeWarAttackDeck->srl}, {"guild_id", GuildManager::myGuildId()}});
}

Done GuildSiegeWar::ReconDefenceDeck(std::uint64_t opponentGuildId, std::uint64_t userId, int deckSlot) {
    const GuildSiegeWarWar* const war = SiegeWar().GetCurrentAtkWar();
    if (!war) co_return false;
    co_return co_await Ask("/guildSiegeWar/reconDefenceDeck", {{"guild_id", GuildManager::myGuildId()},
                                                               {"opponent_guild_id", opponentGuildId},
                                                               {"war_id", war->warId},
                                                               {"recon_user_id", userId},
                                                               {"slot", deckSlot}});
}
Done GuildSiegeWar::SetDefenceDeck(RequestArguments arguments) {
    return Ask("/guildSiegeWar/setDefenceDeck", std::move(arguments));
}

void GuildSiegeWar::SetSiegeWarDefaultDeck() {
    constexpr int inFortress = ClientConst::GuildSiegeWarFortressDefDeckNum,
                  inFacility = ClientConst::GuildSiegeWarFacilityDefDeckNum;
    if (!GuildManager::isGuildMember() || !UserOptions::instance().guildSiegeWarEnable) return;
    std::vector<UserUnits::Pointer> best(Mine().units->begin(), Mine().units->end());
    if (std::ssize(best) < inFortress + 2 * inFacility) return;
    std::ranges::stable_sort(best, std::greater(), [](const auto& unit) { return unit->combatPower(); });

    RequestArguments arguments{{"guild_id", GuildManager::myGuildId()}};
    auto next = best.begin();
    const auto add = [&](std::string_view list, std::string_view level, int count) {
        UserUnitGroup::UnitList units;
        int levels = 0;
        for (int i = 0; i < count; ++i, ++next) {
            levels += (*next)->level();
            units.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
            units.back()->unitId = (*next)->id;
        }
        arguments.emplace_back(list, Util::SerializeUnitInfos(units));
        arguments.emplace_back(level, levels / count);
    };
    add("fortress_unit_list", "fortress_lv", inFortress);
    add("facility_unit_list_0", "facility_lv_0", inFacility);
    add("facility_unit_list_1", "facility_lv_1", inFacility);
    HttpRequest::Send("/guildSiegeWar/registDefaultDeck", std::move(arguments), {},
                      {.showNetworkIndicator = false, .disableAutoRetry = true});
}
static const bool offersDefaultDeck =
    Steps<LoginStep>::Fill(LoginStep::readSiegeDeck, [] { GuildSiegeWar::SetSiegeWarDefaultDeck(); });
