#include "heroes/growth/popup_get_unit_effect.h"

#include "core/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/sounds_lib.h"
#include "data/passive_util.h"
#include "data/permanent_data.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "engine/sound.h"
#include "heroes/lists/hero_info_tag.h"
#include "player/my_user_data.h"
#include "player/user_units.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/item_ui.h"
#include "ui/widgets/special_state_ui.h"
#include "ui/widgets/unit_sprite_rotate.h"

COMPONENT(PopupGetUnitEffect)

void PopupGetUnitEffect::Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }

void PopupGetUnitEffect::Show(std::uint64_t srl, int unitTreeNodeId, bool byGold,
                              engine::Callback<void()> callback) {
    const auto& hero = (*MyUserData::instance().units)[srl];
    auto* const popup =
        hero ? Util::InstantiateOnUIRoot<PopupGetUnitEffect>(PrefabsLib::getUnitEffect()) : nullptr;
    if (!popup) return callback();  // whoever waits for it goes on
    popup->m_callback = std::move(callback);
    const UnitTreeNode* const node = PermanentData::instance().unitTreeNodes[unitTreeNodeId];
    popup->Fill(*hero, byGold && node && node->itemCount > 0 ? node : nullptr);
    popup->ShowPanel();
    engine::SoundManager::PlayVoice(SoundsLib::GetUnitVoice(hero.get()));
}

void PopupGetUnitEffect::Fill(const UserUnit& hero, const UnitTreeNode* giftFrom) const {
    const PermanentData& data = PermanentData::instance();
    Util::SetUILabel(object().Find("Name"), hero.unitInfo()->name);
    if (auto* const figure = object().GetInChildren<UnitSpriteRotate>(true)) figure->Show(LookOf(hero));
    if (const auto* const tags = object().GetInChildren<HeroInfoTag>(true)) tags->SetUnitId(hero.id);

    const UnitPassive* const passives = data.unitPassives[hero.id];
    const engine::Object* const rows = object().Find("Passives");
    for (int i = 0; rows && i < rows->childCount(); ++i) {
        engine::Object& row = *rows->Child(i);
        const PassiveList* const entry =
            passives && i < std::ssize(passives->listId)
                ? data.passiveLists[passives->listId[static_cast<std::size_t>(i)]]
                : nullptr;
        row.SetActive(entry);
        if (!entry) continue;
        Util::SetUILabel(row.Find("PassiveName"), Util::GetPassiveName(entry->passive, entry->val));
        Util::SetUILabel(row.Find("Details"), Util::GetPassiveDescByList(entry->id));
        if (auto* const icon = row.GetInChildren<PassiveUI>(true))
            icon->SetPassive(data.passives[entry->passive], entry->val);
    }

    Util::SetObjectVisible(object().Find("PresentMessage"), giftFrom);
    auto* const gift = Util::GetSpecificComponent<ItemUI>(&object(), "PresentMessage/inst_item/Item");
    if (giftFrom && gift) gift->SetItem(giftFrom->goldBonusItem, giftFrom->itemCount);
}
