// The parts of tooltips about passives.
#include "core/loaded_scene_check_util.h"
#include "core/looks/color_util.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/units/user_unit_passives.h"
#include "pvp/arena/popup_arena_passive_equip.h"
#include "ui/price.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"

using EnumData::ArenaLockState;
using EnumData::ArenaPassiveType;
using Type = TooltipSubject::Type;

namespace {

struct PassiveLook {
    const char* frame;
    engine::Rgba name;
};
constexpr engine::Rgba friendly{25, 255, 24}, hostile{255, 0, 0};
// The arena type counts only for arena passives. A relation passive has one fixed look, and the
// other types share the plain frame and the pale name colour. An arena passive of type None falls
// to the default: plain frame, friendly name.
PassiveLook LookOf(const TooltipSubject& subject) {
    if (subject.type == Type::RelationPassive) return {"itembox_treasure_n", friendly};
    if (subject.type != Type::ArenaPassive) return {"itembox_n", {244, 234, 210}};
    switch (subject.arenaPassiveType) {
        case ArenaPassiveType::Handicap:
            return {"PassiveStateFrame01_n", friendly};
        case ArenaPassiveType::Enemy:
            return {"itembox_treasure6_n", hostile};
        case ArenaPassiveType::Own:
            return {"itembox_green_n", friendly};
        default:
            return {"itembox_n", friendly};
    }
}

// Makes a frame that covers the whole texture. The size has to be read before the pointer is moved
// away. Without a picture, the frame keeps its default part and a null texture.
engine::SpriteFrame WholeOf(std::shared_ptr<engine::Texture> picture) {
    engine::SpriteFrame frame;
    if (picture) frame.part = {0, 0, picture->size().x, picture->size().y};
    frame.texture = std::move(picture);
    return frame;
}

}  // namespace

bool TooltipParts::PassiveHead(engine::Object& part, const TooltipSubject& subject) {
    const Passive* const passive = Rows<Passive>()[subject.id];
    const PassiveLook look = LookOf(subject);
    Util::SetUISprite(part.Find("Frame"), look.frame);
    Util::SetObjectVisible(part.Find("Marker"), subject.enhancePassive != nullptr);
    // For a base stat, subject.id is a StatType and not a passive's id, so whatever row the lookup
    // above found is ignored. This branch must stay before the null check, or a stat whose number
    // matches no passive would get no head.
    if (subject.type == Type::BaseStat) {
        const EnumData::StatType stat{subject.id};
        Util::SetUILabel(part.Find("Name"), Util::ToColor(look.name), Util::GetItemStatLabel(stat));
        Util::SetUILabel(part.Find("SkillType"), "능력");
        Util::SetUISprite(part.Find("Icon"), WholeOf(SpritesLib::GetBaseStatIcon(stat)));
        return true;
    }
    if (!passive) return false;
    Util::SetUILabel(part.Find("Name"), Util::ToColor(look.name),
                     Util::GetPassiveName(passive, subject.passive.val));
    Util::SetUILabel(part.Find("SkillType"),
                     Util::GetPassiveTypeString(EnumData::PassiveType{passive->type}));
    Util::SetUISprite(part.Find("Icon"), PassiveUI::IconOf(*passive, subject.passive.val));
    if (subject.enhancePassive) {
        // The marker's picture takes two lookups: the list entry gives the passive, and the
        // passive gives iconDeco. If either row is missing, the marker gets a null texture instead
        // of the picture of another passive.
        const PassiveList* const entry = Rows<PassiveList>()[subject.enhancePassive->passiveListId];
        const Passive* const drawn = entry ? Rows<Passive>()[entry->passive] : nullptr;
        Util::SetUITexture(
            part.Find("Marker"),
            drawn ? SpritesLib::GetTexture(Format("TextureAtlas/Magic/{0}", drawn->iconDeco)) : nullptr);
    }
    return true;
}

// Shows the level and stars that a passive asks for, coloured by whether the hero reaches them. A
// hero of another player gets the lacking colour even when the numbers suffice. A level of 0 or
// less hides the number.
void TooltipParts::ShowTerms(const engine::Object& part, const UserUnit& hero, int level, int jobLevel) {
    const auto colorOf = [&](int reached, int needed) {
        return hero.isMyUnit() && reached >= needed ? Util::payable : Util::lacking;
    };
    Util::SetObjectVisible(part.Find("LvValue"), level > 0);
    Util::SetUILabel(part.Find("LvValue"), colorOf(hero.realLevel(), level), std::to_string(level));
    Util::SetLabelColor(part.Find("Lv"), colorOf(hero.realLevel(), level));
    Util::SetLabelColor(part.Find("StarTitle"), colorOf(hero.realJobLevel(), jobLevel));
    const engine::Object* const stars = part.Find("Star");
    // Star 0 stands for job level 0, hence the <=: a jobLevel of 2 lights the first three stars.
    // The loop also ends at once if there is no Star object.
    for (int i = 0; stars && i < stars->childCount(); ++i)
        Util::SetUISprite(stars->Child(i), i <= jobLevel ? "cha_frame_star_s" : "cha_frame_star_n");
}
bool TooltipParts::PassiveTerms(engine::Object& part, const TooltipSubject& subject) {
    const PassiveList* const entry = subject.passiveList;
    if (subject.type != Type::Passive || !entry || !subject.userUnit) return false;
    ShowTerms(part, *subject.userUnit, entry->lv, entry->jobLv);
    return true;
}

// Shows whether a passive adds up with others, and to whom it is bound.
bool TooltipParts::ArenaPassiveKind(engine::Object& part, const TooltipSubject& subject) {
    const Passive* const passive = Rows<Passive>()[subject.id];
    if (subject.type != Type::ArenaPassive || !passive) return false;
    // A passive that nobody owns yet has no entry here and counts as unlocked. The checks on
    // ownerUnit below rely on this: lock can be Lock only if owned is set, so && stops before a
    // null pointer is read.
    const UserArenaPassive* const owned = subject.arenaPassive.get();
    const ArenaLockState lock = owned ? owned->lockState : ArenaLockState::Unlock;
    // The order matches the objects Type1 to Type5. One of the first two is true, and at most one
    // of the last three. A passive that accumulates and is locked with ownerUnit 0 shows Type1 and
    // Type3.
    const bool kinds[] = {
        passive->accumulate != 0,
        passive->accumulate == 0,
        lock == ArenaLockState::Lock && owned->ownerUnit == 0,
        lock == ArenaLockState::Lock && owned->ownerUnit != 0,
        lock == ArenaLockState::CompleteLock,
    };
    for (int i = 0; i < 5; ++i) Util::SetObjectVisible(part.Find("Type" + std::to_string(i + 1)), kinds[i]);
    return true;
}

namespace {

// Offers the buttons for one place of a unit's passives. In the unit's list the player can look for another
// passive. In the screen that chooses one, which brings its own buttons, the passive can be taken out of the
// place, or put there unless the present one is locked.
void OfferArenaPlace(TooltipParts::Tail& buttons, engine::Object& tail, const TooltipSubject& subject) {
    // These names refer to the subject's own fields and copy nothing. The unit must not be null;
    // PassiveButtons checks that before it calls.
    const auto& [unit, shown, place] = std::tie(subject.arenaUnit, subject.arenaPassive, subject.arenaPlace);
    // Leaves before a button is offered or enabled. A place equal to the size of the list, which a
    // failed search gives, ends here too.
    if (place < 0 || place >= static_cast<int>(unit->passives.size())) return;
    const auto& there = (*Mine().userArenaPassives)[unit->passives[static_cast<std::size_t>(place)]];
    // An empty place counts as free, and so does a passive in the state Lock; only CompleteLock
    // holds a place shut.
    const auto isFree = [](const auto& passive) {
        return !passive || passive->lockState != ArenaLockState::CompleteLock;
    };
    // These values are for the unit's list: nothing can be cleared there, and change needs a
    // passive in the place that is not completely locked.
    bool canClear = false, canChange = there && isFree(there);
    if (subject.buttons.empty()) {
        buttons.Offer("BtnCancel", [&tail] { TooltipParts::Close(tail); });
        // The unit and the place are copied into the callback, because it runs on a later press,
        // when the subject may have changed. The tail is held by reference and has to outlive the
        // button.
        buttons.Offer("BtnChange", [&tail, unit = unit, place = place] {
            PopupArenaPassiveEquip::Show(unit, place);
            TooltipParts::Close(tail);
        });
    } else {
        // Both the shown passive and the present one must be free, outside battle. If the place
        // holds A, showing A enables clearing and showing B enables changing, so the two are never
        // enabled together. If A is completely locked, both stay disabled.
        const bool isOpen = shown && isFree(shown) && isFree(there) && !LoadedSceneCheckUtil::isBattleState();
        canClear = isOpen && there == shown;
        canChange = isOpen && there != shown;
    }
    Util::SetButtonEnable(tail.Find("BtnClear"), canClear);
    Util::SetButtonEnable(tail.Find("BtnChange"), canChange);
}

}  // namespace

// Whether the tooltip gets a button to confirm: for passives that a hero or an item has already, and for
// effects on several heroes.
static bool IsToBeConfirmed(const TooltipSubject& subject) {
    // Base stats and relation passives get the button even in battle; the others need an owner and
    // no battle.
    if (subject.type == Type::BaseStat || subject.type == Type::RelationPassive) return true;
    return (subject.userUnit || subject.userItem) && !LoadedSceneCheckUtil::isBattleState();
}

// Shows a passive's price, and the buttons that the screen offers.
bool TooltipParts::PassiveButtons(engine::Object& part, const TooltipSubject& subject) {
    Tail buttons(part, subject);
    // The three cases below exclude each other, and their order matters: a passive on offer comes
    // before an arena place, and the plain confirm button comes last, when the screen brings no
    // buttons of its own.
    const bool isOffered = subject.passiveList && subject.userUnit && !subject.buttons.empty();
    Util::SetObjectVisible(part.Find("Money"), isOffered);
    if (isOffered) {
        const MyUserData& mine = Mine();
        const UserUnitPassiveInfo& points = *mine.userUnitPassiveInfo;
        // Another player's hero counts as bought, so the cost shown is 0 and the player's own
        // inventory is not asked about it.
        const bool isBought = !subject.userUnit->isMyUnit() ||
                              mine.unitPassiveInvens->Get(subject.userUnit->id, subject.passiveList->id);
        Util::SetUILabel(part.Find("Money/TotalValue"), Util::Commify(std::max(0, points.current_point)));
        Util::SetUILabel(part.Find("Money/SpendValue"),
                         Util::Commify(isBought ? 0 : std::max(0, subject.passiveList->point)));
        Util::SetUILabel(part.Find("BtnReset/Label"), {"초기화 ({0}/{1})", points.remainResetCount(), 2});
    } else if (subject.arenaUnit) {
        OfferArenaPlace(buttons, part, subject);
    } else if (subject.buttons.empty() && IsToBeConfirmed(subject)) {
        buttons.Offer("BtnConfirm", [&part] { Close(part); });
    }
    return buttons.HasButtons();
}
