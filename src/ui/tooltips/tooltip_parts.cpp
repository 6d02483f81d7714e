/*
 * Fills the parts of a tooltip by name: a template gives a component a part's name, a table maps
 * it to a function, and that function's answer shows or hides the object. Helpers for closing the
 * tooltip and showing a passive serve the part functions. A tail of buttons has a fixed order of
 * use: constructing it hides the buttons and offers the screen's, then a part may offer its own,
 * and asking whether there are buttons comes last, since that also lays them out.
 */
#include "ui/tooltips/tooltip_parts.h"

#include "data/tables/passives.h"
#include "engine/widgets/button.h"
#include "engine/widgets/grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(TooltipComponent)

using namespace TooltipParts;

void TooltipComponent::Describe(engine::ComponentClass& type) {
    type.Field("part", &TooltipComponent::m_part);
}

void TooltipComponent::UpdateComponent(const TooltipSubject& subject) const {
    // A template can only name what has a row here, so a new part needs one besides its function;
    // any other name throws.
    struct Named {
        std::string_view name;
        Part* part;
    };
    static constexpr Named all[] = {
        {"ItemHead", ItemHead},
        {"GoodsHead", GoodsHead},
        {"UnitHead", UnitHead},
        {"PassiveHead", PassiveHead},
        {"RuneHead", RuneHead},
        {"LeaderEffectHead", LeaderEffectHead},
        {"Explanation", Explanation},
        {"ArenaPassiveKind", ArenaPassiveKind},
        {"ItemStat", ItemStat},
        {"ItemWearJobType", ItemWearJobType},
        {"ItemSP", ItemSP},
        {"ItemEquipUnit", ItemEquipUnit},
        {"PassiveTerms", PassiveTerms},
        {"TreasureReinforcePassive", TreasureReinforcePassive},
        {"RuneAction", RuneAction},
        {"UnitStat", UnitStat},
        {"UnitSubRewards", UnitSubRewards},
        {"LordEffectTime", LordEffectTime},
        {"MayorEffectByDefenseDeck", MayorEffectByDefenseDeck},
        {"Buttons", Buttons},
        {"ItemButtons", ItemButtons},
        {"PassiveButtons", PassiveButtons},
        {"LordEffectButton", LordEffectButton},
    };
    const auto* const named = std::ranges::find(all, m_part, &Named::name);
    if (named == std::end(all)) throw std::invalid_argument("tooltips have no part \"" + m_part + '"');
    // The function runs whether or not the part is visible, so a part hidden for one subject comes
    // back when it is updated with one that suits it.
    object().SetActive(named->part(object(), subject));
}

void TooltipParts::Close(const engine::Object& part) {
    if (auto* const tooltip = part.GetInParents<TooltipContentsGenerator>()) tooltip->ClosePanel();
}

void TooltipParts::ShowPassive(const engine::Object& lines, int passiveId, int value, LocalizedText desc) {
    const Passive* const passive = Rows<Passive>()[passiveId];
    // An unknown id clears the picture and the kind, so that those of an earlier passive don't
    // stay.
    Util::SetUISprite(lines.Find("Slot"),
                      passive ? PassiveUI::IconOf(*passive, value) : engine::SpriteFrame());
    Util::SetUILabel(lines.Find("SPName"), Util::GetPassiveName(passive, value));
    Util::SetUILabel(lines.Find("SPType"),
                     passive ? Util::GetPassiveTypeString(EnumData::PassiveType{passive->type}) : "");
    Util::SetUILabel(lines.Find("Desc"), std::move(desc));
}

// ---- The tail

Tail::Tail(engine::Object& object, const TooltipSubject& subject) : m_object(object) {
    // Only direct children that are buttons are hidden; Offer relies on this, as it takes an
    // active one for already offered.
    for (int i = 0; i < object.childCount(); ++i)
        if (object.Child(i)->Get<engine::Button>()) object.Child(i)->SetActive(false);
    // The callback holds its own copy of the button, and a reference to the tail that it tests
    // after onClick, which may have destroyed the tooltip.
    for (const TooltipButton& button : subject.buttons)
        Offer(button.name, [tail = engine::Ref(&object), button] {
            button.onClick();
            if (button.closes && tail) Close(*tail);
        });
}

void Tail::Offer(std::string_view name, engine::Callback<void()> onClick, LocalizedText label) {
    engine::Object* const offered = m_object.Find(name);
    // The first offer of a name wins, so a part can't overwrite a button that the screen has
    // offered. A name that the template lacks is skipped and doesn't count as a button.
    if (!offered || offered->IsActiveSelf()) return;
    m_hasButtons = true;
    offered->SetActive(true);
    // Without a label the button keeps the text that it has.
    if (!label.IsEmpty()) Util::SetUILabel(offered->Find("Label"), std::move(label));
    Util::ReplaceButtonClick(offered, std::move(onClick));
}

bool Tail::HasButtons() {
    // The grid is arranged only after all offers, when it is settled which buttons are visible.
    if (auto* const row = m_object.Get<engine::Grid>()) row->Reposition();
    return m_hasButtons;
}

bool TooltipParts::Buttons(engine::Object& part, const TooltipSubject& subject) {
    return Tail(part, subject).HasButtons();
}
