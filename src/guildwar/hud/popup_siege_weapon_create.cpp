/*
 * Offers the siege weapons as cards and reports the player's choice through a callback. Show
 * settles the price for the selected corps before UpdateUI writes it on the cards, and Choose
 * compares it with the player's funds. Choosing and closing share the one callback, so whichever
 * takes it first gives the answer.
 */
#include "guildwar/hud/popup_siege_weapon_create.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/guild_war.h"
#include "guildwar/backend/manager.h"
#include "guildwar/battlefield/battle_field_controller.h"
#include "guildwar/render/guild_war_material.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarPopupSiegeWeaponCreate)

using namespace GuildWar;

void UIGuildWarPopupSiegeWeaponCreate::Show(engine::Callback<void(int)> onSelect) {
    const auto* const field = GuildWarBattleFieldController::Field();
    const CorpsData* const corps = field ? field->GetSelectedMyCorps() : nullptr;
    auto* const popup = corps ? Util::InstantiateOnUIRoot<UIGuildWarPopupSiegeWeaponCreate>(
                                    PrefabsLib::GuildWarPopupSiegeWeaponCreate())
                              : nullptr;
    // Without a selected corps or a popup the caller is answered at once, so it is not left
    // waiting.
    if (!popup) return onSelect(noWeapon);
    using enum EGuildWarConstantsId;
    // With a free count of 2, a corps that has used 0 or 1 weapons pays nothing, and from 2 on it
    // pays.
    const bool isFree =
        corps->siege_weapon_use_count() < GetPermanentDataGuildWarConst(siegeWeaponFreeUseCount);
    popup->m_onSelectSiegeWeapon = std::move(onSelect);
    popup->m_price = isFree ? 0 : GetPermanentDataGuildWarConst(siegeWeaponCost);
    popup->UpdateUI();
    popup->ShowPanel();
}

void UIGuildWarPopupSiegeWeaponCreate::UpdateUI() {
    constexpr int fullStrength = 3;
    const GuildData* const guild = Manager::instance().GetDataTable()->myGuild();
    int number = 0;
    for (const GuildWarSiegeWeapon& weapon : Rows<GuildWarSiegeWeapon>()) {
        // The number rises even for rows that are skipped, so the third weapon belongs to Weapon3
        // whether or not the second could be shown.
        engine::Object* const card = object().Find("Weapon" + std::to_string(++number));
        const GuildWarCorpsJob* const crew = Rows<GuildWarCorpsJob>()[weapon.corpsJobId];
        if (!card || !crew) continue;
        card->SetActive(true);
        Util::SetUILabel(card->Find("Name"), weapon.name);
        // A weapon has no range of its own here; it comes from the basic attack of the job that
        // crews it.
        const auto* const attack = Rows<GuildWarCombatActiveFunction>()[crew->basicAttackFunctionId];
        Util::SetUILabel(card->Find("Range"), {"사거리 {0}", attack ? attack->targetRange : 0});
        if (engine::Object* const picture = card->Find("Picture"))
            picture->GetOrAdd<GuildWarMaterial>()->SetCorpsMaterial(
                guild ? guild->GetGuildColors() : GuildWarGuildColors::GetNoneTeamColors(), fullStrength,
                crew->corpsPrefab1);
        Util::SetUILabel(card->Find("Use/Label"),
                         m_price > 0 ? LocalizedText("군자금 {0}", m_price) : LocalizedText("사용"));
        // The id is copied because the click comes after the loop's reference is gone.
        Util::ReplaceButtonClick(card->Find("Use"), {this, [this, id = weapon.id] { Choose(id); }});
    }
}

void UIGuildWarPopupSiegeWeaponCreate::Choose(int weaponId) {
    const GuildWar::UserData* const me = Manager::instance().GetDataTable()->myUser();
    const UserTradingPostData* const post = me ? me->tradingPost : nullptr;
    // What is left is the total received less the total spent: 500 and 350 leave 150. Without a
    // trading post it is 0, which still covers a free weapon.
    const int funds = post ? post->get_gold() - post->use_gold() : 0;
    if (funds < m_price)
        PanelPopup1BtnConfirm::ShowPopup("군자금 부족", "병기 생성에 필요한 군자금이 부족합니다.");
    else
        engine::TakeAndCall(m_onSelectSiegeWeapon, weaponId);
    // Runs after a shortage too. The callback is then still held, so closing answers noWeapon;
    // after a choice it has already been taken.
    ClosePanel();
}
