#include "guild/siege/siege_popups.h"

#include "core/client_const.h"
#include "core/prefabs_lib.h"
#include "core/sprites_lib.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/guild_siege.h"
#include "engine/text.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "player/user_unit.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(GuildPopupSiegeWarAttackDeck)
COMPONENT(GuildPopupSiegeWarHeadquarter)

// ---- Who goes out

void GuildPopupSiegeWarAttackDeck::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("SkipButton", &GuildPopupSiegeWarAttackDeck::SkipButton);
    type.Operation("EditButton", &GuildPopupSiegeWarAttackDeck::EditButton);
}

void GuildPopupSiegeWarAttackDeck::Show(const std::string& enemyGuildName,
                                        engine::Callback<void()> callback) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupSiegeWarAttackDeck>(PrefabsLib::guildSiegeWarPopupAttackDeck());
    if (!popup) return;
    popup->m_callback = std::move(callback);
    popup->UpdateUI(text::AsWritten(enemyGuildName));
    popup->ShowPanel();
}

static std::shared_ptr<GuildSiegeWarAttackDeck> MyDeck() {
    const GuildMember* const me = GuildManager::myInfo();
    return me ? me->siegeWarAttackDeck : nullptr;
}

void GuildPopupSiegeWarAttackDeck::UpdateUI(const std::string& enemyGuildName) const {
    Util::SetUILabel(
        object().Find("Desc"),
        {"{0} 연합과의 연합공방전에 출정할 장수를 선택합니다.\n({1} 부대를 선택할 수 있으며, 이는 {2}과의\n"
         "{3}차례 공방전이 끝날 때까지 유지됩니다.)",
         enemyGuildName, ClientConst::GuildSiegeWarAttackDeckUnit, enemyGuildName,
         ClientConst::GuildSiegeWarSiegePerLeague});
    const auto deck = MyDeck();
    Util::SetObjectVisible(object().Find("Btn1"), !deck);
    Util::SetObjectVisible(object().Find("Btn2"), deck != nullptr);
    const auto heroes = deck ? deck->GetUserUnits() : std::vector<UserUnits::Pointer>();
    const engine::Object* const faces = object().Find("Faces");
    for (int i = 0; faces && i < faces->childCount(); ++i)
        Util::SetUITexture(faces->Child(i)->Find("Face"),
                           i < static_cast<int>(heroes.size())
                               ? SpritesLib::GetFaceTexture(heroes[static_cast<std::size_t>(i)].get())
                               : nullptr);
}

void GuildPopupSiegeWarAttackDeck::SkipButton() {
    const auto deck = MyDeck();
    if (!deck || deck->unitInfos.empty()) return EditButton();
    if (!m_request.IsRunning()) m_request = StartRoutine(Inherit());
}
engine::Routine GuildPopupSiegeWarAttackDeck::Inherit() {
    GuildSiegeWarFlowController::instance().initAttackMode = false;
    const bool isKept = co_await GuildSiegeWar::InheritAttackDeck();
    const auto callback = m_callback;
    ClosePanel();
    if (isKept) callback();
}
void GuildPopupSiegeWarAttackDeck::EditButton() {
    GuildSiegeWarFlowController::instance().initAttackMode = true;
    const auto callback = m_callback;
    ClosePanel();
    callback();
}

// ---- What a facility is good for

void GuildPopupSiegeWarHeadquarter::Show(int fortressId, int facilityId, int facilityExp) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupSiegeWarHeadquarter>(PrefabsLib::guildSiegeWarPopupHeadquarter());
    if (!popup) return;
    popup->UpdateUI(fortressId, facilityId, facilityExp);
    popup->ShowPanel();
}

void GuildPopupSiegeWarHeadquarter::UpdateUI(int fortressId, int facilityId, int facilityExp) const {
    const PermanentData& data = PermanentData::instance();
    const GuildSiegeTownFacility* const facility = data.guildSiegeTownFacilities[facilityId];
    if (!facility) return;
    const GuildSiegeTownFacility* const fortress = data.guildSiegeTownFacilities[fortressId];
    Util::SetUILabel(object().Find("Desc"),
                     {"{0} 기관이 유지되면\n모든 부대가 다음과 같은 효과를 요새{1}에서 받습니다.",
                      facility->name, fortress ? " " + LocalizedText(fortress->name).Build() : ""});
    const int level = LevelUtil::GetGuildFacilityLevel(facilityId, facilityExp);
    const GuildSiegeTownFacilityByLV* const row =
        level <= facility->byLv.size() ? data.guildSiegeTownFacilityByLVs[facility->byLv[level - 1]]
                                       : nullptr;
    const GuildSiegeCommander* const commander = row ? data.guildSiegeCommanders[row->commander] : nullptr;
    if (commander && commander->passiveVal.size() > 2)
        Util::SetUILabel(object().Find("Passive"),
                         {commander->desc, commander->passiveVal[1], commander->passiveVal[2]});
}
