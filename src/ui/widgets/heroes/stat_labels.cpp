/*
 * Writes a hero's stats into text labels and a troop stat into a picture with a signed amount.
 * GeneralStatsUI gathers the numbers of a unit, matches each line to a stat by the name of its
 * parent and lets the line write itself.
 */
#include "ui/widgets/heroes/stat_labels.h"

#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"

COMPONENT(GeneralStatLabelUI)
COMPONENT(GeneralStatsUI)
COMPONENT(BaseStatUI)

using EnumData::GeneralStatType;

std::string_view GeneralStatLabelUI::GetStatString(GeneralStatType type) {
    constexpr std::string_view titles[] = {"", "무력", "지력", "통솔", "민첩", "행운", "성격"};
    // A negative value turns into a huge index, so the single comparison below covers both ends.
    const auto index = static_cast<std::size_t>(ToInt(type));
    return index < std::size(titles) ? titles[index] : "";
}

void GeneralStatLabelUI::SetStat(GeneralStatType type, int value, bool withBg) {
    const CharType* const character = type == GeneralStatType::CharType ? Rows<CharType>()[value] : nullptr;
    Util::SetUILabel(object().Find("Title"), GetStatString(type));
    Util::SetUILabel(object().Find("Value"),
                     character ? LocalizedText(character->name) : Util::Commify(value));
    Util::SetObjectVisible(object().Find("list_bg"), withBg);
}

void GeneralStatsUI::SetUserUnit(const UserUnit& unit) const {
    const GeneralStat& stat = unit.generalStat();
    const Hero* const hero = Rows<Hero>()[unit.unitInfo()->heroId];
    // The enum value is the index, so this order must follow GeneralStatType, as the titles above
    // do; the first 0 only fills the place before them.
    const int values[] = {0, stat.str, stat.wis, stat.cha, stat.dex, stat.luck, hero ? hero->charType : 0};
    for (GeneralStatLabelUI* const line : object().GetAllInChildren<GeneralStatLabelUI>(true)) {
        const auto type = ParseEnum<GeneralStatType>(line->object().parent()->name());
        if (type) line->SetStat(*type, values[ToInt(*type)], ToInt(*type) % 2 == 0);
    }
}

void BaseStatUI::Describe(engine::ComponentClass& type) { type.Operation("OnClick", &BaseStatUI::OnClick); }

void BaseStatUI::SetStat(EnumData::StatType type, int value) const {
    Util::SetUITexture(object().Find("icon"), SpritesLib::GetBaseStatIcon(type));
    Util::SetObjectVisible(object().Find("desc"), value != 0);
    // The sections are for positive, negative and zero: 5 gives "+5" and -3 gives "-3".
    Util::SetUILabel(object().Find("desc"), Format("{0:+0;-0;0}", value));
}
