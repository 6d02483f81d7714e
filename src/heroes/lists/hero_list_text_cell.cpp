/*
 * Shows a hero as a row whose eight columns are steered by the sort types in the cell data. A
 * column shows either a text value or an item icon, and ShowItem fills the icon with the worn item
 * or a default for the slot. UpdateData stores the cell before anything else, because ShowItem and
 * OnClick read the stored copy.
 */
#include "heroes/lists/hero_list_text_cell.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/jobs.h"
#include "player/units/unit_growth.h"
#include "player/units/unit_sorting.h"
#include "player/units/user_unit.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(HeroListTextCell)

using EnumData::SortType;

void HeroListTextCell::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &HeroListTextCell::OnClick);
}
void HeroListTextCell::OnClick() {
    if (m_data.userUnit) m_data.OnSelectUnit(*m_data.userUnit);
}

void HeroListTextCell::UpdateData(const HeroListTextCellData& data) {
    m_data = data;
    // The cell must have a hero here. Only OnClick allows for a cell that has none yet.
    const UserUnit& hero = *data.userUnit;
    struct Column {
        const char* label;
        const char* item;  // the icon's object; null for columns that never show items
    };
    // Paired by position with the cell's sort types: column 2, "JobType", shows sortTypes[2] as
    // text or as an icon in "weapon".
    constexpr Column columns[] = {{"Name", nullptr},        {"Level", nullptr},     {"JobType", "weapon"},
                                  {"Str", "armor"},         {"Cha", "kit"},         {"Wis", "Treasureweapon"},
                                  {"Dex", "Treasurearmor"}, {"Luck", "Treasurekit"}};
    constexpr engine::Color yellow{1, 0.92f, 0.016f}, white;
    for (std::size_t i = 0; i < std::size(columns); ++i) {
        const SortType type = data.sortTypes[i];
        // Relies on the sort types for items lying together between these two values.
        const bool isItem = type >= SortType::WEAPON && type <= SortType::KIT_T;
        engine::Object* const label = object().Find(columns[i].label);
        Util::SetObjectVisible(label, !isItem);
        if (!isItem)
            Util::SetUILabel(label, hero.isFavorite() == 0 ? yellow : white,
                             Util::GetSortingValue(hero, type));
        engine::Object* const holder = columns[i].item ? object().Find(columns[i].item) : nullptr;
        // Both halves are set on each update, so a reused cell doesn't keep an icon from another
        // category.
        Util::SetObjectVisible(holder, isItem);
        if (auto* const icon = holder && isItem ? holder->GetInChildren<ItemUI>(true) : nullptr)
            ShowItem(*icon, type);
    }
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(hero.id, hero.skinItemId));
    Util::SetObjectVisible(object().Find("Select"), data.isFocused);
    Util::SetObjectVisible(object().Find("Notice"),
                           UnitGrowth::canPromote(hero) || UnitGrowth::canReinforce(hero));
}

void HeroListTextCell::ShowItem(ItemUI& icon, SortType type) const {
    const EnumData::ItemSlotType slot = Util::ItemSortTypeToSlotType(type);
    icon.SetSlotType(slot);
    if (const auto& worn = m_data.userUnit->GetEquipment(slot)) {
        icon.SetUserItem(worn);
    } else {
        const Job* const job = m_data.userUnit->job();
        // Slots count from 1 and repeat in threes: slots 1 and 4 give place 0, slots 3 and 6 give
        // place 2. A job with too short a list of item types sets no default.
        const int place = (ToInt(slot) - 1) % 3;
        if (job && place < job->itemType.size())
            icon.SetDefaultEquip(EnumData::ItemType{job->itemType[place]});
    }
    // Captures nothing and asks the touched icon for its item at the time of the tap. An icon
    // without a worn item opens no tooltip.
    icon.OnClickHandler = [](ItemUI& touched) {
        if (const auto& item = touched.userItem())
            Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(), {.id = item->id, .userItem = item});
    };
}
