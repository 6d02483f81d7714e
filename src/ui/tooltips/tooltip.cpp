/*
 * Fills a tooltip from one TooltipSubject and stacks its head, body and tail on a background that
 * fits them. The Update methods for items, passives and effects each build a subject and pass it
 * to UpdateTooltip, which stores it, follows its item and lets the parts draw themselves. When the
 * followed item changes, its events run Fill again with the stored subject. The layout is
 * separate: LayOut runs in the late update, once for each time m_repositionNow is found set.
 * Util::ShowTooltip creates the popup and shows its panel before a subject is given.
 */
#include "ui/tooltips/tooltip.h"

#include "data/tables/arena.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "engine/device/collider.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"

COMPONENT(TooltipContentsGenerator)

using Type = TooltipSubject::Type;

void TooltipContentsGenerator::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("forInPanel", &TooltipContentsGenerator::forInPanel);
    type.Field("bodyHeightInPanel", &TooltipContentsGenerator::bodyHeightInPanel);
}

// The subject has to be stored first, since Fill and the later item events read m_subject. A
// subject without an item ends the following of the earlier one.
void TooltipContentsGenerator::UpdateTooltip(TooltipSubject subject) {
    m_subject = std::move(subject);
    Follow(m_subject.userItem);
    Fill();
}
void TooltipContentsGenerator::Fill() {
    // Sections that are switched off are skipped, so their parts keep what they last showed.
    for (const char* const section : {"Contents/Head", "Contents/Body", "Contents/Tail"}) {
        const engine::Object* const parts = object().Find(section);
        if (!parts || !parts->IsActiveSelf()) continue;
        for (const TooltipComponent* const part : parts->GetAllInChildren<TooltipComponent>(true))
            part->UpdateComponent(m_subject);
    }
    UpdatePosition();
}
// Moves the subscriptions from the old item to the new one. The lambda reads m_followed at each
// call, so it gives the old item's events before the move and the new item's after it. Removing
// first also keeps Fill from being added twice when the same item comes again.
void TooltipContentsGenerator::Follow(std::shared_ptr<UserItem> item) {
    const engine::Callback<void()> fill(this, &TooltipContentsGenerator::Fill);
    const auto changes = [this] {
        return std::array{&m_followed->deserializeCallback, &m_followed->updatedCallback};
    };
    if (m_followed)
        for (engine::Event<>* const change : changes()) change->Remove(fill);
    m_followed = std::move(item);
    if (m_followed)
        for (engine::Event<>* const change : changes()) change->Add(fill);
}

void TooltipContentsGenerator::UpdateItemTooltip(std::shared_ptr<UserItem> item,
                                                 std::shared_ptr<UserUnit> userUnit) {
    const int id = item->id;
    UpdateTooltip(
        {.type = Type::Item, .id = id, .userUnit = std::move(userUnit), .userItem = std::move(item)});
}
// The subject keeps the address of entry, so the row must live as long as the tooltip can be
// filled again.
void TooltipContentsGenerator::UpdatePassiveTooltip(const PassiveList& entry,
                                                    std::shared_ptr<UserUnit> userUnit) {
    UpdateTooltip({.type = Type::Passive,
                   .id = entry.passive,
                   .userUnit = std::move(userUnit),
                   .passive = {.passiveId = entry.passive, .val = entry.val},
                   .passiveList = &entry});
}
void TooltipContentsGenerator::UpdateArenaPassiveTooltip(const ArenaPassiveList& entry, LocalizedText origin,
                                                         EnumData::ArenaPassiveType type) {
    UpdateTooltip({.type = Type::ArenaPassive,
                   .id = entry.passive,
                   .passive = Util::InUse(entry),
                   .origin = std::move(origin),
                   .arenaPassiveType = type});
}
// For a passive that the player owns; if its row is missing, the tooltip keeps its present
// contents. The wearer is looked up by the passive's srl and may be null.
void TooltipContentsGenerator::UpdateArenaPassiveTooltip(std::shared_ptr<UserArenaPassive> passive) {
    const ArenaPassiveList* const entry = Rows<ArenaPassiveList>()[passive->passiveId];
    if (!entry) return;
    const UserArenaUnits& heroes = *Mine().userArenaUnits;
    const auto& wearer = heroes[heroes.GetEquippedUnitPassive(passive->srl)];
    // With passives 7, 9 and 12, an srl of 9 gives place 1. If the search fails, the result is the
    // size of the list, which OfferArenaPlace rejects. Without a wearer, the 0 has no effect
    // there, as arenaUnit is null.
    const auto place =
        wearer ? std::ranges::find(wearer->passives, passive->srl) - wearer->passives.begin() : 0;
    UpdateTooltip({.type = Type::ArenaPassive,
                   .id = entry->passive,
                   .passive = Util::InUse(*entry),
                   .arenaPassive = std::move(passive),
                   .arenaUnit = wearer,
                   .arenaPlace = static_cast<int>(place),
                   .arenaPassiveType = entry->value < 0 ? EnumData::ArenaPassiveType::Handicap
                                                        : EnumData::ArenaPassiveType::None});
}
void TooltipContentsGenerator::UpdateLordEffect(std::shared_ptr<UserUnit> userUnit, bool canUse) {
    // Read while userUnit still holds the unit; the move below empties it.
    const int id = userUnit->unitInfo()->lordSkill;
    UpdateTooltip(
        {.type = Type::LordEffect, .id = id, .userUnit = std::move(userUnit), .canUseLordEffect = canUse});
}
void TooltipContentsGenerator::UpdateMayorEffect(std::shared_ptr<UserUnit> userUnit,
                                                 std::shared_ptr<UserTown> userTown) {
    const int id = userUnit->unitInfo()->mayorSkill;
    UpdateTooltip({.type = Type::MayorEffect,
                   .id = id,
                   .userUnit = std::move(userUnit),
                   .userTown = std::move(userTown)});
}

void TooltipContentsGenerator::OnLateUpdate() {
    // The flag is cleared before the layout runs, so a request made during LayOut is kept for the
    // next late update. Several requests before one late update lead to a single layout.
    if (std::exchange(m_repositionNow, false)) LayOut();
}

// The area from the upper edge of a section's highest visible widget to the lower edge of its lowest.
static engine::Rect AreaOf(const engine::Object* section) {
    // A missing or hidden section gives an empty area and so takes up no height.
    if (!section || !section->IsActive()) return {};
    return engine::BoundsOfWidgets(*section, *section).value_or(engine::Rect());
}

// Works downwards from 0: measures the body, places the sections one below another, then sizes the
// background. If one of the four main objects is missing, nothing is changed.
void TooltipContentsGenerator::LayOut() {
    constexpr float maxBodyHeight = 395, bodyMargin = 10, frameMargin = 15, minHeight = 72, top = 5;
    engine::Object* const head = object().Find("Contents/Head");
    engine::Object* const body = object().Find("Contents/Body");
    engine::Object* const tail = object().Find("Contents/Tail");
    engine::Object* const background = object().Find("BG");
    if (!head || !body || !tail || !background) return;

    float bodyHeight = 0;
    auto* const view = body->GetInChildren<engine::ScrollView>();
    if (auto* const table = body->GetInChildren<engine::Table>(); view && table) {
        // The rows must be arranged before the content is measured, or the height would belong to
        // the old contents.
        table->Reposition();
        const engine::Rect content = AreaOf(&table->object());
        if (auto* const touched = table->object().Get<engine::BoxCollider>()) {
            touched->SetSize(content.size());
            touched->SetCenter(content.center());
        }
        // Content 210.3 high gives 211 + 10 = 221, and content 600 high stops at 395 + 10 = 405,
        // with the rest left to scrolling. Inside a panel, the fixed height replaces both.
        bodyHeight = std::min(std::ceil(content.height), maxBodyHeight) + bodyMargin;
        if (forInPanel) bodyHeight = static_cast<float>(bodyHeightInPanel);
        engine::Panel& window = view->panel();
        // Centred half its height below 0, the window reaches from 0 down to -bodyHeight. That is
        // why the body is later placed with an upper edge of 0.
        window.viewCenter.y = -bodyHeight / 2;
        window.viewSize.y = bodyHeight;
    }

    float height = 0;
    // Puts a section's highest widget at the current depth, then adds the section's height. With
    // height at 60 and the upper edge at 12, the section goes to -72 and its edge lands at -60.
    // The calls must run in the order head, body, tail.
    const auto place = [&](engine::Object& section, float upperEdge, float sectionHeight) {
        section.SetLocalPosition({section.localPosition().x, -height - upperEdge, 0});
        height += sectionHeight;
    };
    const engine::Rect headArea = AreaOf(head), tailArea = AreaOf(tail);
    place(*head, headArea.y + headArea.height, std::ceil(headArea.height));
    place(*body, 0, bodyHeight);
    if (engine::Object* const bar = object().Find("Contents/ScrollBar")) {
        if (auto* const track = bar->Get<engine::Widget>()) track->SetHeight(bodyHeight);
        // The height already includes the body here. With a head of 60 and a body of 200, the bar
        // goes to 100 - 260 = -160, the middle of the body.
        bar->SetLocalPosition({bar->localPosition().x, bodyHeight / 2 - height, 0});
    }
    place(*tail, tailArea.y + tailArea.height, std::ceil(tailArea.height));
    // Comes after the body has its new size and place, so the scrolling starts from the final
    // window.
    if (view) view->ResetPosition();

    // Short contents still get a full frame: 50 + 15 = 65 is raised to 72.
    const float frameHeight = std::max(height + frameMargin, minHeight);
    background->Get<engine::Widget>()->SetHeight(frameHeight);
    engine::Object* const closeButton = object().Find("BtnCancel");
    // Inside a panel, the background has its new height, but the background and contents are not
    // moved up or down.
    if (forInPanel) return Util::SetObjectVisible(closeButton, false);
    // The tooltip's middle stays where the template has it.
    const float upperEdge = std::trunc(frameHeight / 2);
    const auto moveTo = [](engine::Object* part, float y) {
        if (part) part->SetLocalPosition({part->localPosition().x, y, part->localPosition().z});
    };
    // A frame 301 high gives an upper edge of 150 after truncation, so the contents and the close
    // button start at 145.
    moveTo(background, upperEdge);
    moveTo(closeButton, upperEdge - top);
    moveTo(object().Find("Contents"), upperEdge - top);
}

TooltipContentsGenerator* Util::ShowTooltip(const engine::Object* tooltipPrefab) {
    auto* const tooltip =
        InstantiateOnUIRoot<TooltipContentsGenerator>(tooltipPrefab, {.preserveLocalPosition = true});
    if (!tooltip) return nullptr;
    // Raises the grade to at least the highest one in use and never lowers it. This happens before
    // ShowPanel, so the panel is shown with its final grade.
    tooltip->DepthGrade = std::max(tooltip->DepthGrade, DepthManager::instance().highestGrade());
    tooltip->ShowPanel();
    return tooltip;
}
void Util::ShowTooltip(const engine::Object* tooltipPrefab, TooltipSubject subject) {
    if (auto* const tooltip = ShowTooltip(tooltipPrefab)) tooltip->UpdateTooltip(std::move(subject));
}
