// The parts of tooltips about runes.
#include "core/texts/number_util.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "player/goods/rune_util.h"
#include "player/goods/user_runes.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/rune_ui.h"

using Type = TooltipSubject::Type;

// The rune page wins over wornRune when both are set. Null means that the subject shows no worn
// rune. The pointer is borrowed, so it must not be kept beyond the subject.
static const RuneItemSlot* WornRune(const TooltipSubject& subject) {
    return subject.runePage ? subject.runePage->GetEquippedRune(subject.runePlace) : subject.wornRune.get();
}

bool TooltipParts::RuneHead(engine::Object& part, const TooltipSubject& subject) {
    const Rune* const rune = Rows<Rune>()[subject.id];
    if (!rune) return false;
    const RuneItemSlot* const worn = WornRune(subject);
    // Owned is left null when a rune is worn, so the amount and its title appear only for runes in
    // the player's stock.
    const UserRuneItem* const owned = worn ? nullptr : subject.runeItem.get();
    // The name comes from the most specific source: the worn rune, then the owned one, then the
    // plain name with the prefix of the given passive, and last the plain name alone.
    Util::SetUILabel(part.Find("Name"), worn                  ? worn->nameWithPrefix()
                                        : owned               ? owned->nameWithPrefix()
                                        : subject.runePassive ? RuneUtil::GetRuneNameWithPrefix(
                                                                    rune->name, subject.runePassive->prefix)
                                                              : std::string(rune->name));
    Util::SetUILabel(part.Find("ItemType"), "보패");
    Util::SetObjectVisible(part.Find("ItemNumTitle"), owned);
    Util::SetObjectVisible(part.Find("ItemNum"), owned);
    if (owned) Util::SetUILabel(part.Find("ItemNum"), Util::Commify(owned->amount));
    if (auto* const icon = part.GetInChildren<RuneUI>(true)) {
        if (subject.wornRune) {
            icon->SetRuneItemSlot(*worn);
        } else if (worn) {
            // With wornRune ruled out above, worn can only have come from the page, so runePage is
            // set here.
            icon->SetUserRune(subject.runePage, subject.runePlace);
        } else if (owned) {
            icon->SetUserRune(subject.runeItem);
        } else {
            icon->SetRune(rune, true);
        }
    }
    return true;
}

// Shows a rune's passive: the range of its values, or its value for the hero.
bool TooltipParts::RuneAction(engine::Object& part, const TooltipSubject& subject) {
    const RuneItemSlot* const worn = WornRune(subject);
    // Uses the same order of sources as the name in RuneHead. A worn rune has a value of its own,
    // while the others use the first entry of val.
    const RunePassive* const given = worn               ? worn->runePassiveInfo
                                     : subject.runeItem ? subject.runeItem->runePassiveInfo()
                                                        : subject.runePassive;
    const Passive* const passive = given ? Rows<Passive>()[given->passive] : nullptr;
    if (subject.type != Type::Rune || !passive) return false;
    const int value = worn ? worn->passiveValue() : given->val[0];
    // With a hero, the text is the value for that hero. Without one, it is a range from 0: a value
    // of 250 with divisor 100 gives 0~2.5. The casts keep the fraction, and a divisor of 0 is
    // raised to 1 to avoid dividing by zero.
    const std::string range =
        subject.userUnit ? Util::GetRunePassiveShortDesc(*subject.userUnit, *passive, value)
                         : Format("0~{0:#0.##}", static_cast<float>(value) /
                                                     static_cast<float>(std::max(1, passive->divisorVal)));
    ShowPassive(part, passive->id, value, {Util::GetPassiveDesc(passive, value), range});
    return true;
}
