/*
 * Fills the profile box with one player's level, experience, nation, guild, lord and mayor. Whose
 * they are is decided anew on each call of Shown: the opponent's on the recon screen of certain
 * battles, otherwise the player's own. While it is enabled, the box redraws itself when that
 * player's info or units change, and only its guild part when the guild's data do. Other screens
 * reach it through static methods, which do nothing when there is no box.
 */
#include "world/menu/panel_user_info.h"

#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/languages.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_fields.h"
#include "data/tables/units.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "heroes/looks/popup_skin_item_info.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/units/effect_bonus.h"
#include "player/units/user_unit.h"
#include "player/units/user_units.h"
#include "player/user_data_util.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/profile/popup_user_info.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/leader_effects.h"
#include "ui/widgets/heroes/unit_ui.h"
#include "ui/widgets/place_marks.h"
#include "world/court/panel_change_king.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

COMPONENT(PanelUserInfo)

void PanelUserInfo::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnProfile", &PanelUserInfo::OnBtnProfile);
    type.Operation("OnBtnUserInfo", &PanelUserInfo::OnBtnUserInfo);
    type.Operation("OnChangeKing", &PanelUserInfo::OnChangeKing);
    type.Operation("OnChangeFace", &PanelUserInfo::OnChangeFace);
}

static bool IsMode(std::initializer_list<BattleMode> modes) {
    return std::ranges::count(modes, TheBattle().battleMode()) > 0;
}

bool PanelUserInfo::IsOpponentShown() {
    // Both conditions are needed: in the same battle modes outside the recon screen, the box shows
    // the player's own data.
    return LoadedSceneCheckUtil::isRecon() &&
           IsMode({BattleMode::Siege, BattleMode::Sham, BattleMode::BattleField});
}
UserData& PanelUserInfo::Shown() {
    if (IsOpponentShown()) return OpponentUserData::instance();
    return Mine();
}

PanelUserInfo* PanelUserInfo::Find() {
    engine::Object* const box = Util::GetUIObjectOnRoot("Profile_01");
    return box ? box->Get<PanelUserInfo>() : nullptr;
}
void PanelUserInfo::Toggle(bool isVisible) {
    PanelUserInfo* const box = Find();
    if (!box) return;
    // An active battle deck keeps the box hidden even when it is asked to show.
    box->object().SetActive(isVisible && !UIComponents::instance().IsActiveSelf("Battle_Deck"));
    // The object is asked and not isVisible, because the deck may have overruled it.
    if (box->object().IsActiveSelf()) box->UpdateUI();
}
void PanelUserInfo::RefreshUI() {
    if (PanelUserInfo* const box = Find()) box->UpdateUI();
}

// The panel may have to show another player than before it was hidden.
void PanelUserInfo::OnEnabled() {
    UserData& shown = Shown();
    // OnDisabled must remove the callbacks from the same player they were added to. By then Shown
    // may give another one, as the scene or the mode can change in between. The reference is weak,
    // so the box doesn't keep an old opponent's data alive.
    m_listenedTo = shown.weak_from_this();
    shown.info->deserializeCallback.Add({this, &PanelUserInfo::UpdateUI});
    shown.units->deserializeCallback.Add({this, &PanelUserInfo::UpdateUI});
    MyGuildData::instance().deserializeMeCallback.Add({this, &PanelUserInfo::ShowGuild});
    UpdateUI();
}
void PanelUserInfo::OnDisabled() {
    // The guild's data may be gone before the box is, for example while the application ends.
    if (GuildDataSet::HasInstance())
        MyGuildData::instance().deserializeMeCallback.Remove({this, &PanelUserInfo::ShowGuild});
    const std::shared_ptr<UserData> shown = m_listenedTo.lock();
    // If that player's data have been freed, there is nothing left to remove the callbacks from.
    if (!shown) return;
    shown->info->deserializeCallback.Remove({this, &PanelUserInfo::UpdateUI});
    shown->units->deserializeCallback.Remove({this, &PanelUserInfo::UpdateUI});
}

void PanelUserInfo::UpdateUI() {
    const UserData& shown = Shown();
    Util::SetUILabel(object().Find("Level/Label"), std::to_string(shown.info->level()));
    ShowNation();
    ShowExp();
    Util::SetObjectVisible(object().Find("Cost"), !IsMode({BattleMode::BattleField}));
    Util::SetUILabel(object().Find("Cost/Limit"), std::to_string(shown.maxUnitCost()));
    Util::SetUITexture(object().Find("Face"), SpritesLib::GetUserVisibleFaceUnitTexture(&*shown.info));
    UpdateLordEffect();
    UpdateMayorEffect();
    ShowGuild();
}

void PanelUserInfo::ShowNation() const {
    UserInfo& info = *Shown().info;
    const int fieldId = ActingFieldId();
    const BattleField* const field = Rows<BattleField>()[fieldId];
    // The made-up name is written into the opponent's shared info, so it stays there after this
    // call and is made only once. The player's own info is never changed here, and an unknown
    // field leaves the name empty.
    if (IsOpponentShown() && info.nationName.empty() && IsMode({BattleMode::BattleField}) && field)
        info.nationName = LocalizedText("{0}의 군주", field->npcName).Build();
    if (auto* const label = Util::GetSpecificComponent<UILabelLocalized>(&object(), "Name")) {
        // A nation without a name goes by its lord's name. Only names that players have chosen stay
        // untranslated.
        const auto& king = Shown().kingUnit();
        // Both parts are needed: a uid below firstPlayerUid has a name that is used as a key to
        // translate, and an empty name was not chosen by anyone. In the second case the king's
        // name is the key, if there is a king.
        const bool isChosen = !info.nationName.empty() && info.uid >= firstPlayerUid;
        label->SetTransalatable(!isChosen);
        label->SetKey(isChosen                          ? text::AsWritten(info.nationName)
                      : info.nationName.empty() && king ? king->unitInfo()->name
                                                        : info.nationName);
    }
    if (auto* const flag = object().GetInChildren<NationFlagUI>(true))
        flag->SetNationCode(IsOpponentShown() ? Util::GetCountryCodeTo3letter() : "");
}

void PanelUserInfo::ShowGuild() const {
    engine::Object* const place = object().Find("Guild");
    const std::uint64_t uid = Shown().info->uid;
    // The player's own guild is shown only to its members. For an opponent, membership isn't known
    // here, so the uid alone decides.
    Util::SetObjectVisible(place,
                           UserOptions::instance().guildEnabled &&
                               (IsOpponentShown() ? uid >= firstPlayerUid : GuildManager::isGuildMember()));
    auto* const guild = place ? place->GetInChildren<GuildUIMarkName>(true) : nullptr;
    if (!guild || !place->IsActiveSelf()) return;
    // An opponent's guild is identified by the uid. For the player, 0 is set and the guild at hand
    // is passed directly.
    guild->SetUserId(IsOpponentShown() ? uid : 0);
    if (!IsOpponentShown()) guild->ShowGuild(&GuildManager::myGuild());
}

void PanelUserInfo::ShowExp() const {
    const UserInfo& info = *Shown().info;
    // A need of -1 marks the last level, which has a full gauge and the word Max in place of
    // numbers.
    const bool isLast = info.needExp() == -1;
    // The total includes the experience of earlier levels, so that part is taken off. With a total
    // of 1500, a base of 1200 and a need of 400, the gauge stands at 300 / 400 = 0.75 and the
    // label reads 300/400.
    const int gained = info.exp() - info.baseExpSum();
    Util::SetUIGauge(
        object().Find("Exp/Fill"),
        isLast ? 1 : static_cast<float>(gained) / static_cast<float>(std::max(info.needExp(), 1)));
    Util::SetUILabel(object().Find("ExpValue"),
                     isLast ? LocalizedText("Max")
                            : LocalizedText("{0}/{1}", Util::Commify(gained), Util::Commify(info.needExp())));
}

void PanelUserInfo::UpdateLordEffect() const {
    engine::Object* const place = object().Find("inst_LordEffect");
    const bool isShown = !IsMode({BattleMode::BattleField, BattleMode::BattleFieldDefenseDeck});
    Util::SetObjectVisible(place, isShown);
    auto* const effect = place ? place->GetInChildren<LordEffectUI>(true) : nullptr;
    if (effect && isShown && Shown().kingUnit()) effect->SetLordEffect(Shown().kingUnit());
}

// The mayor is that of the acting town, or of the opponent's town.
void PanelUserInfo::UpdateMayorEffect() const {
    engine::Object* const place = object().Find("governor");
    if (!place) return;
    const UserData& shown = Shown();
    std::shared_ptr<UserTown> town = (*shown.towns)[ActingTownId()];
    // The acting town counts only if it belongs to the player whose data it was found in. In other
    // cases the town of the battle's opponent takes its place, and that may be missing too.
    if (!town || town->owner() != town->uid) town = TheBattle().opponentTown;
    const bool isShown = town && town->isCastle() &&
                         !IsMode({BattleMode::BattleField, BattleMode::BattleFieldDefenseDeck,
                                  BattleMode::GuildSiegeWar, BattleMode::GuildSiegeWarDefenceDeck});
    place->SetActive(isShown);
    // The mayor is looked up among the shown player's units, so the id is used only once a town
    // has passed the checks above.
    const auto mayor = isShown ? shown.units->GetUserUnitFromID(town->mayorUnitId) : nullptr;
    if (!mayor) return;
    if (auto* const face = place->GetInChildren<UnitUI>(true)) face->SetUserUnit(mayor.get());
    if (auto* const effect = place->GetInChildren<MayorEffectUI>(true)) effect->SetMayorEffect(mayor, town);
}

// A tap on the lord's face opens what can be done with the lord.
void PanelUserInfo::OnBtnProfile() {
    if (IsOpponentShown() && UserDataUtil::CheckTutorialMatchPreset(ActingTownId())) return;
    // The buttons for the lord are offered only for uids from firstPlayerUid on.
    if (Shown().info->uid >= firstPlayerUid) Util::SetObjectVisible(object().Find("BtnLordInfo"), true);
}
void PanelUserInfo::OnBtnUserInfo() { PopupUserInfo::Show(Shown().info->uid); }
void PanelUserInfo::OnChangeKing() { PanelChangeKing::ShowChangeKing(); }
void PanelUserInfo::OnChangeFace() { PopupSkinItemInfo::ShowChangeKingFace(); }
