/*
 * Fills one entry of a hero list from its cell data, the settings shared by the list and the
 * current state of the battle. UpdateData keeps the cell and calls UpdateUnitGrid, which runs the
 * Show methods one after another. They write only to widgets and keep no results, so running them
 * again is enough to follow a changed deck. A tap goes the other way and hands the hero to the
 * list's callback. The shared settings must be present whenever a hero is.
 */
#include "heroes/lists/hero_list_item.h"

#include "battle/deck/battle_modes.h"
#include "battle/deck/deck_rules.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/color_util.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/tutorial_util.h"
#include "data/tables/arena.h"
#include "data/tables/battle_fields.h"
#include "data/tables/units.h"
#include "engine/widgets/sprite.h"
#include "guildwar/lobby/barracks.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/unit_picks.h"
#include "player/units/unit_sorting.h"
#include "player/units/user_unit.h"
#include "pvp/arena/arena_synergy.h"
#include "pvp/arena/arena_util.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(HeroListItem)

using EnumData::BattleMode;
using Type = BattleDeck::Type;

void HeroListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &HeroListItem::OnClick);
}

// Taps on a cell without a hero are ignored. The callback belongs to the shared settings, so all
// entries of a list report to the same receiver.
void HeroListItem::OnClick() {
    if (m_data.userUnit) m_data.list->OnSelect(*m_data.userUnit);
}

void HeroListItem::UpdateData(const UnitCellData& data) {
    // The copy shares ownership of the hero and the settings, which keeps both alive for later
    // taps and refreshes.
    m_data = data;
    UpdateUnitGrid();
}

void HeroListItem::UpdateUnitGrid() {
    // Without a hero the widgets keep what they showed before; nothing is cleared here.
    if (!m_data.userUnit) return;
    ShowHero();
    ShowPlaceInDeck();
    ShowObstacles();
    ShowRole();
    ShowSynergy();
}

void HeroListItem::ShowHero() const {
    const UserUnit& hero = *m_data.userUnit;
    if (auto* const portrait = Util::GetSpecificComponent<engine::TextureView>(&object(), "unitImage")) {
        // Cleared first, so that the test below can tell whether a grid texture was set. Otherwise
        // a reused cell would still hold the previous hero's portrait, and the fallback to the
        // face would be skipped.
        portrait->SetTexture(nullptr);
        SpritesLib::SetUnitGridTexture(portrait, hero.id, hero.skinId(), hero.jobType(), hero.jobLevel());
        if (!portrait->texture()) portrait->SetTexture(SpritesLib::GetFaceTexture(&hero));
    }
    constexpr engine::Color yellow{1, 0.92f, 0.016f}, white;
    // Favourites, with the value 0, get a yellow name as well as their mark; the value 2 shows the
    // "Out" mark instead.
    Util::SetUILabel(object().Find("Name"), hero.isFavorite() == 0 ? yellow : white, hero.unitInfo()->name);
    Util::SetObjectVisible(object().Find("Favorite"), hero.isFavorite() == 0);
    Util::SetObjectVisible(object().Find("Out"), hero.isFavorite() == 2);

    using EnumData::SortType;
    const SortType sorting = m_data.list->curSortType;
    const bool isGuildWar = TheBattle().isGuildWarMode();
    // Sorting by name leaves this label empty, since the name is already shown. A hero of level 30
    // gets "LV.30". Other sortings show their label and the value, which in guild war comes from a
    // separate function.
    Util::SetUILabel(
        object().Find("Sort"),
        sorting == SortType::NAME ? LocalizedText()
        : sorting == SortType::LEV
            ? LocalizedText("LV.{0}", hero.level())
            : LocalizedText("{0} {1}", LocalizedText(Util::GetSortingLabel(sorting)).Build(),
                            LocalizedText(isGuildWar ? Util::GetGuildWarSortingValue(hero, sorting)
                                                     : Util::GetSortingValue(hero, sorting))
                                .Build()));
}

void HeroListItem::ShowPlaceInDeck() const {
    const UserUnit& hero = *m_data.userUnit;
    const Type type = m_data.list->deckType;
    const bool isDeck = type == Type::BattleDeck || type == Type::RepresentDeck;
    // Compares ids, so the row is also marked when the selected hero is a different object with
    // the same id.
    const bool isShown = m_data.list->selected && m_data.list->selected->id == hero.id;
    Util::SetUISprite(&object(), isShown ? "row_selected" : "row");

    // Lists that aren't decks use an empty place instead of asking for the hero's picks.
    const DeckPlace place = isDeck ? Util::GetUnitPickInfos(hero) : DeckPlace();
    // A hero without a squad takes the colour of squad 0.
    const engine::Color color = Util::GetSquadFrameColor(place.squad.value_or(0));
    Util::SetObjectVisible(object().Find("Selected"), place.isSelected);
    Util::SetUISpriteColor(object().Find("Selected"), color);
    Util::SetObjectVisible(object().Find("Num"), place.picked && place.bfIndex);
    Util::SetUISpriteColor(object().Find("Num"), color);
    // The index counts from 0 and the label from 1: index 0 is shown as "1". The number appears
    // only if the hero is picked and has an index.
    if (place.bfIndex) Util::SetUILabel(object().Find("Num/Label"), std::to_string(*place.bfIndex + 1));
}

// Computes the obstacles first and then lets the cost, the marks, the portrait's tint and the lock
// draw on them. The deck's rules count only for a battle deck outside the tutorial; elsewhere
// canPick stays true and isTired false, so the cost has its payable colour.
void HeroListItem::ShowObstacles() const {
    const UserUnit& hero = *m_data.userUnit;
    const Type type = m_data.list->deckType;
    const bool isForBattle = type == Type::BattleDeck && !Util::IsTutorialMode();
    const bool canPick = !isForBattle || DeckRules::CanPick(hero);
    const bool isTired = isForBattle && DeckRules::IsTooTired(hero);
    const bool isDead = TheBattle().isScenarioMode() && TheBattle().CheckDeadUnit(hero.id);

    Util::SetObjectVisible(object().Find("Cost"), m_data.list->useCost);
    Util::SetUILabel(object().Find("Cost/Label"), canPick ? Util::payable : Util::lacking,
                     std::to_string(hero.unitConsumptionCost()));
    Util::SetObjectVisible(object().Find("injury"), isTired);
    // Looked up only for a hero who can't be picked in guild war. If barracks are found, their
    // name replaces the word for a dead hero in the same label.
    const auto* const barracks = isForBattle && !canPick && TheBattle().isGuildWarMode()
                                     ? GuildWarBarracks::instance().FindOf(hero.id)
                                     : nullptr;
    Util::SetObjectVisible(object().Find("Dead"), isDead || barracks);
    Util::SetUILabel(object().Find("Dead/Label"), barracks ? barracks->name : "사망");
    Util::SetObjectVisible(object().Find("DuelNotice"), m_data.duelUnit);

    constexpr engine::Color gray{0.5f, 0.5f, 0.5f}, darkRed{137 / 255.0f, 0, 0}, white;
    // The order of the cases decides between overlapping states. Death and the mayor's ban come
    // first, then tiredness: a tired hero who also can't be picked turns dark red, not gray.
    if (auto* const portrait = Util::GetSpecificComponent<engine::TextureView>(&object(), "unitImage"))
        portrait->SetColor(isDead || TheBattle().IsBannedByMayor(hero) ? gray
                           : isTired                                   ? darkRed
                           : canPick                                   ? white
                                                                       : gray);

    // The label "Lock" marks heroes whom the player must pick, or can't pick.
    constexpr engine::Color gold{1, 217 / 255.0f, 5 / 255.0f}, red{1, 0, 0};
    const bool isDeck = type == Type::BattleDeck || type == Type::RepresentDeck;
    const bool isMayor = TheBattle().IsDefenseTownMayor(hero.id),
               isForced = TheBattle().IsForcePickByScenario(hero.id),
               isBanned = TheBattle().IsBannedByScenario(hero.id);
    // A mayor or a forced hero wins over a scenario's ban, in colour and in text. So a hero who is
    // both forced and banned shows the gold "강제출진".
    Util::SetObjectVisible(object().Find("Lock"), isDeck && (isMayor || isForced || isBanned));
    Util::SetUILabel(object().Find("Lock/Label"), isMayor || isForced ? gold : red,
                     isMayor    ? "태수"
                     : isForced ? "강제출진"
                                : "출진불가");
}

// ---- The hero's role in this battle, or elsewhere

namespace {

// An empty text means no role, and ShowRole then hides the badge. Roles that give no background
// use the default colour.
struct Role {
    LocalizedText text;
    engine::Color background = {};
};
constexpr engine::Color red{0.73f, 0, 0}, green{0.12f, 0.6f, 0}, yellow{0.8f, 0.6f, 0};

Role RoleInDefence(const UserUnit& hero) {
    const MyUserData& mine = Mine();
    const auto& defender = (*mine.defenseDecks)[hero.id];
    // A hero without a defence deck is looked up under town id 0, and an empty result leads to no
    // role below.
    const auto& town = (*mine.towns)[defender ? defender->townID : 0];
    if (!town || !town->IsOwnTerritory() ||
        !(TheBattle().IsDefenseUnit(hero) || TheBattle().IsBannedByMayor(hero)))
        return {};
    // The town's mayor and its other defenders differ only in the wording around the town's name.
    return {{town->mayorUnitId == hero.id ? "{0} 태수" : "{0} 방어", town->localizedTownName()}};
}

// Attacking outranks defending: a hero found in an attack group gets the red badge, and the
// defence groups aren't asked. Field id 0 means that the hero is in no group.
Role RoleOnBattleFields(const UserUnit& hero) {
    const MyUserData& mine = Mine();
    const auto nameOf = [](int fieldId) {
        const BattleField* const field = Rows<BattleField>()[fieldId];
        return LocalizedText(field ? field->npcName : Text()).Build();
    };
    const int attacked = mine.battleFieldAttackGroups->GetAttackFieldId(hero.id);
    if (attacked != 0) return {{"{0} 점령", nameOf(attacked)}, red};
    // While the player arranges a field's defence, that field's heroes aren't marked: they show their number
    // instead.
    const int arranged = TheBattle().isBattleFieldDefenseMode() ? ActingFieldId() : 0;
    const int defended = mine.battleFieldDefenseGroups->GetDefenseFieldId(hero.id, arranged);
    return defended != 0 ? Role{{"{0} 방어", nameOf(defended)}} : Role();
}

// The first heroes of the deck can't be banned, which only matters until a match begins.
Role RoleInCompetition(const UserUnit& hero) {
    // Places count from 0. With a hold count of 2, places 0 and 1 are protected. A hero without a
    // place gets the count itself, which fails the comparison.
    const int safe = Competition().holdCount();
    // A friendly battle counts as open at every step; otherwise the protection is shown only
    // before the match step.
    const bool isOpen = runningMatch.isFriendlyBattle || !Match().IsStepGTE(MultiplayManager::Step::Match);
    return isOpen && Util::GetUnitPickInfos(hero).bfIndex.value_or(safe) < safe ? Role{"보호", green}
                                                                                : Role();
}
Role RoleInBrawl(const UserUnit& hero) {
    // Places 0 to 2 are starters and places from 6 on are commanders. The default of 3 falls
    // between them, so a hero without a place gets no role.
    const int place = Util::GetUnitPickInfos(hero).bfIndex.value_or(3);
    return place < 3 ? Role{"선발", yellow} : place >= 6 ? Role{"지휘", green} : Role();
}

}  // namespace

void HeroListItem::ShowRole() const {
    const UserUnit& hero = *m_data.userUnit;
    const BattleMode mode = TheBattle().battleMode();
    const bool isForBattle = m_data.list->deckType == Type::BattleDeck;
    // Lists other than the battle deck never show a role, whatever the mode. The result is applied
    // even when empty, so a reused cell loses the badge of its previous hero.
    const Role role = !isForBattle                                   ? Role()
                      : mode == BattleMode::DefenseDeck              ? RoleInDefence(hero)
                      : mode == BattleMode::Competition_Brawl        ? RoleInBrawl(hero)
                      : mode == BattleMode::Competition_Annihilation ? RoleInCompetition(hero)
                      : mode == BattleMode::BattleField || mode == BattleMode::BattleFieldDefenseDeck
                          ? RoleOnBattleFields(hero)
                          : Role();
    Util::SetObjectVisible(object().Find("Role"), !role.text.IsEmpty());
    Util::SetUISpriteColor(object().Find("Role"), role.background);
    // The names of places take a second line.
    const bool namesPlace =
        mode != BattleMode::Competition_Brawl && mode != BattleMode::Competition_Annihilation;
    if (auto* const badge = Util::GetSpecificComponent<engine::Widget>(object().Find("Role")))
        badge->SetHeight(namesPlace ? 46 : 28);
    Util::SetUILabel(object().Find("Role/Label"), role.text);

    // The arrow shows whether the ground favours the hero. It is hidden when the ground isn't known yet.
    const auto ground =
        isForBattle && mode != BattleMode::Competition_Brawl ? Util::GetBattleGround(mode) : std::nullopt;
    // No ground is looked up outside the battle deck or in a brawl, so the arrow is hidden there
    // too.
    Util::SetObjectVisible(object().Find("Ground"), ground.has_value());
    if (ground)
        Util::SetUISprite(object().Find("Ground"), hero.IsTileJobDefensePositive(mode, *ground, m_data.tileId)
                                                       ? "Arrow_Up"
                                                       : "Arrow_Down");
}

// Arena heroes of one synergy type strengthen one another. The sign is lit on picked heroes whose synergy is
// active.
void HeroListItem::ShowSynergy() const {
    auto* const sign = object().GetInChildren<ArenaSynergyTypeUI>(true);
    if (!sign) return;
    const int type = m_data.userUnit->unitSynergyType();
    // Outside the arena the sign gets type 0 in place of the hero's own type. The sign's active
    // state after this call decides whether there is anything to light.
    sign->SetSynergyType(TheBattle().isArenaMode() ? type : 0);
    if (!sign->object().IsActiveSelf()) return;
    const auto counts = [&](const ArenaSynergyList* level) { return level->synergy.Contains(type); };
    // Other lists light the sign without further conditions. In a battle deck the hero must be
    // picked, and one of the active synergies of the picked heroes must contain its type.
    sign->SetActive(m_data.list->deckType != Type::BattleDeck ||
                    (TheBattle().IsPicked(Util::GetPickSrl(*m_data.userUnit)) &&
                     std::ranges::any_of(ArenaUtil::GetPickedSynergies(), counts)));
}
