/*
 * Fills a popup with a hero's name, figure and texts, plays the hero's voice and runs a callback
 * when the popup closes. Both entry points look up the hero, let Open create the popup, fill in
 * what differs between them and show the panel last. A hero from the player's own units gets tags,
 * passives and perhaps a gift through Fill, while an arena hero gets other texts and has those
 * parts hidden.
 */
#include "heroes/growth/popup_get_unit_effect.h"

#include "core/back_button.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "data/passive_util.h"
#include "data/tables/arena.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "engine/device/sound.h"
#include "heroes/lists/hero_info_tag.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/unit_look.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"

COMPONENT(PopupGetUnitEffect)

void PopupGetUnitEffect::Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }

// A non-null result also proves that the hero exists, so callers may dereference the hero after
// checking the popup alone. The callback is moved only once the popup exists, which leaves it
// callable on the failing path.
PopupGetUnitEffect* PopupGetUnitEffect::Open(const UserUnit* hero, engine::Callback<void()> callback) {
    auto* const popup =
        hero ? Util::InstantiateOnUIRoot<PopupGetUnitEffect>(PrefabsLib::getUnitEffect()) : nullptr;
    if (!popup) {
        callback();  // the caller may be waiting for the callback
        return nullptr;
    }
    popup->m_callback = std::move(callback);
    Util::SetUILabel(popup->object().Find("Name"), hero->unitInfo()->name);
    engine::SoundManager::PlayVoice(SoundsLib::GetUnitVoice(hero));
    return popup;
}

void PopupGetUnitEffect::Show(std::uint64_t srl, int unitTreeNodeId, bool byGold,
                              engine::Callback<void()> callback) {
    const auto& hero = (*Mine().units)[srl];
    PopupGetUnitEffect* const popup = Open(hero.get(), std::move(callback));
    if (!popup) return;
    const UnitTreeNode* const node = Rows<UnitTreeNode>()[unitTreeNodeId];
    // A gift needs all three: a purchase with gold, an existing node and a positive item count.
    // Otherwise Fill gets null and hides the gift's message.
    popup->Fill(*hero, byGold && node && node->itemCount > 0 ? node : nullptr);
    popup->ShowPanel();
}

void PopupGetUnitEffect::ShowArenaGetUnit(std::uint64_t arenaUnitSrl, int promotionPresetId,
                                          engine::Callback<void()> callback) {
    const MyUserData& mine = Mine();
    const auto& hero = (*ArenaOwnData::instance().units)[mine.userArenaUnits->Srl2UnitSrl(arenaUnitSrl)];
    PopupGetUnitEffect* const popup = Open(hero.get(), std::move(callback));
    if (!popup) return;
    const engine::Object& window = popup->object();
    // The arena's hero is a separate record, so the skin comes from the player's own unit with the
    // same id, if there is one.
    const auto& own = mine.units->GetUserUnitFromID(hero->id);
    UnitLook look = LookOf(*hero);
    if (own) look.skinId = own->skinId();
    if (auto* const figure = window.GetInChildren<UnitSpriteRotate>(true)) figure->Show(look);
    for (const char* const name : {"Tags", "Passives", "PresentMessage"})
        Util::SetObjectVisible(window.Find(name), false);
    // An id without a row in the table gives null, which selects the texts for a hero who has just
    // joined instead of those for a promotion.
    const ArenaPreset* const grade = Rows<ArenaPreset>()[promotionPresetId];
    Util::SetUILabel(window.Find("Title"), grade ? "장수 승급" : "장수 합류");
    Util::SetUILabel(window.Find("Text"),
                     grade ? LocalizedText("다음 장수로 승급하였습니다: {0}", grade->presetName)
                           : LocalizedText("무장전에서 새로운 장수를 편성할 수 있게 되었습니다."));
    popup->ShowPanel();
}

void PopupGetUnitEffect::ShowPanelImpl() {
    if (BackButtonManager* const keys = BackButtonManager::instance()) keys->showLockMessage = true;
}
void PopupGetUnitEffect::ClosePanelImpl() {
    // The flag is cleared before the callback runs. If the callback opens another popup that sets
    // the flag, this one no longer overwrites it.
    if (BackButtonManager* const keys = BackButtonManager::instance()) keys->showLockMessage = false;
    engine::TakeAndCall(m_callback);
}

void PopupGetUnitEffect::Fill(const UserUnit& hero, const UnitTreeNode* giftFrom) const {
    if (auto* const figure = object().GetInChildren<UnitSpriteRotate>(true)) figure->Show(LookOf(hero));
    if (const auto* const tags = object().GetInChildren<HeroInfoTag>(true)) tags->SetUnitId(hero.id);

    const UnitPassive* const passives = Rows<UnitPassive>()[hero.id];
    const engine::Object* const rows = object().Find("Passives");
    // The number of rows is fixed by the prefab, not by the hero. With three rows and two listed
    // passives, the third row finds no entry and is hidden; passives beyond the last row are not
    // shown.
    for (int i = 0; rows && i < rows->childCount(); ++i) {
        engine::Object& row = *rows->Child(i);
        const PassiveList* const entry =
            passives && i < std::ssize(passives->listId)
                ? Rows<PassiveList>()[passives->listId[static_cast<std::size_t>(i)]]
                : nullptr;
        row.SetActive(entry);
        if (!entry) continue;
        Util::SetUILabel(row.Find("PassiveName"), Util::GetPassiveName(entry->passive, entry->val));
        Util::SetUILabel(row.Find("Details"), Util::GetPassiveDescByList(entry->id));
        if (auto* const icon = row.GetInChildren<PassiveUI>(true))
            icon->SetPassive(Rows<Passive>()[entry->passive], entry->val);
    }

    Util::SetObjectVisible(object().Find("PresentMessage"), giftFrom);
    auto* const gift = Util::GetSpecificComponent<ItemUI>(&object(), "PresentMessage/inst_item/Item");
    // Without a gift the item keeps its old content, which does not matter because its parent was
    // hidden just above.
    if (giftFrom && gift) gift->SetItem(giftFrom->goldBonusItem, giftFrom->itemCount);
}
