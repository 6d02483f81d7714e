#include "ui/widgets/heroes/reinforce_lev.h"

#include "ui/widget_util.h"

COMPONENT(ReinforceLev)

void ReinforceLev::UpdateUI(int reinforceLev) const {
    Util::SetUILabel(object().Find("Label"), GetReinforceLev(reinforceLev));
}
std::string_view ReinforceLev::GetReinforceLev(int lev) {
    // The sixth grade is a compatibility character that looks like U+516D, since the text tables use it.
    constexpr std::string_view grades[] = {"一", "二", "三", "四", "五",   "\uF9D1",
                                           "七", "八", "九", "十", "十一", "十二"};
    const auto index = static_cast<std::size_t>(lev);
    return grades[index < std::size(grades) ? index : 0];
}
