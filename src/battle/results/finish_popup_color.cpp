/*
 * Colours the label and the sprite on its own object by victory or defeat. ReadField turns a
 * template's text into the list of colours. Apply goes through it once at creation, by the
 * battle's result and without the stamp colours, and again on each Judge, by the mission's result
 * and with them.
 */
#include "battle/results/finish_popup_color.h"

#include "core/battle/scene_data_pipe.h"
#include "engine/drawing/text.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"

COMPONENT(FinishPopupColor)

using EnumData::FinishPopupColorType;

bool ReadField(engine::Object& owner, std::string_view text, FinishPopupColor::ColorContainer& value) {
    const auto words = text::SplitFilled(text, ' ');
    if (words.size() < 2) return false;
    // "UILabelLocalized_LoseColor 6D7A8C stamp" gives three words: the type, the colour and the
    // mark that delays it.
    value.stampLabelSet = words.size() > 2 && words[2] == "stamp";
    const auto type = ParseEnum<FinishPopupColorType>(words[0]);
    if (type) value.colorType = *type;
    return type && ReadField(owner, words[1], value.color);
}

void FinishPopupColor::OnCreated() { Apply(TheBattle().isWin(), false); }

void FinishPopupColor::Apply(bool isWin, bool isJudged) const {
    using enum FinishPopupColorType;
    auto* const label = object().Get<engine::Label>();
    auto* const sprite = object().Get<engine::Sprite>();
    std::set<FinishPopupColorType> done;  // when two colours are for one thing, the first counts
    for (const ColorContainer& each : m_colors) {
        // Relies on the order of the enum: the types for a victory must all stand before
        // UILabelLocalized_LoseGradientTop.
        const bool isOfWin = each.colorType < UILabelLocalized_LoseGradientTop;
        // The type is entered before the other tests, so a skipped entry uses it up too: a stamp
        // colour listed first holds back a later plain one of the same type.
        if (!done.insert(each.colorType).second || isOfWin != isWin || (each.stampLabelSet && !isJudged))
            continue;
        switch (each.colorType) {
            case UILabelLocalized_WinGradientTop:
            case UILabelLocalized_LoseGradientTop:
                if (label) label->style.gradientTop = each.color;
                break;
            case UILabelLocalized_WinGradientBottom:
            case UILabelLocalized_LoseGradientBottom:
                if (label) label->style.gradientBottom = each.color;
                break;
            case UILabelLocalized_WinColor:
            case UILabelLocalized_LoseColor:
                if (label) label->SetColor(each.color);
                break;
            case SpriteWin:
            case SpriteLose:
                if (sprite) sprite->SetColor(each.color);
        }
    }
}
