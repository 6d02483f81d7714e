/*
 * Shows an item's recipe and crafts it by hand, together with its missing materials one by one, or
 * all in a single request. m_trail is the path from the popup's first item to the selected one,
 * and the recipe, the materials and the buttons are worked out from its end and m_amount. The
 * three ways of crafting are routines that pass through Start, so one at most runs in m_work.
 * Whatever changes the selection goes through SelectItem, which ends in UpdateUi. After a success
 * GoUp steps back along the trail or closes the popup.
 */
#include "heroes/items/popup_item_craft.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "engine/widgets/grid.h"
#include "guild/missions/guild_missions.h"
#include "heroes/items/popup_item_place.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/crafting.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/input_state.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/prefab_instance.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(PopupItemCraft)

using engine::Routine;
using engine::RoutineOf;
using EnumData::GoodsType;
using Toast = PanelPopupCenterText;

static const Mix* RecipeOf(const Item& item) {
    // Recipes are keyed by the id of the item they make. One that isn't in use counts as none, so
    // callers need to test for null alone.
    const Mix* const recipe = Rows<Mix>()[item.id];
    return recipe && recipe->isUse == 1 ? recipe : nullptr;
}

void PopupItemCraft::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("CraftItem", &PopupItemCraft::CraftItem);
    type.Operation("CraftAll", &PopupItemCraft::CraftAll);
    type.Operation("CraftImmediately", &PopupItemCraft::CraftImmediately);
    type.Operation("OnBack", &PopupItemCraft::OnBack);
}

void PopupItemCraft::Show(const Item& item) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupItemCraft>(PrefabsLib::itemCraftPopup());
    if (!popup) return;
    // selected() reads the end of the trail, which must not be empty once the panel can draw.
    // SelectItem below finds the item there, cuts it off and adds it again, so the trail still has
    // one entry.
    popup->m_trail = {&item};
    popup->ShowPanel();
    popup->SelectItem(item);
}

// ---- The item and its materials

std::vector<PopupItemCraft::Material> PopupItemCraft::GetMaterials() const {
    std::vector<Material> materials;
    const Mix* const recipe = RecipeOf(selected());
    // Without a recipe the list stays empty, and an empty list has nothing missing. That's why
    // UpdateUi and Craft test the recipe as well.
    for (std::size_t i = 0; recipe && i < static_cast<std::size_t>(recipe->mixId.size()); ++i) {
        const Item* const item = Rows<Item>()[recipe->mixId[i]];
        if (!item) continue;
        Material& material = materials.emplace_back();
        material.item = item;
        // Pieces that heroes wear don't count as owned.
        material.owned = Mine().items->GetItemCountNotEquipped(item->id);
        // With 3 in the recipe and an amount of 4 the need is 12; with 5 owned, 7 are missing.
        material.need = recipe->cnt[i] * m_amount;
        // missing() is worked out from owned and need, so both are set before. Each material is
        // judged by a Crafting of its own, without regard to what the others would use up.
        material.canCraft = Crafting().CanCraftRecursively(item->id, material.missing());
    }
    return materials;
}

// An item that is already part of the trail becomes its end again.
void PopupItemCraft::SelectItem(const Item& item, int amount) {
    // With a trail of A, B, C, choosing B cuts off B and C and adds B, which leaves A, B. Choosing
    // D finds nothing to cut and gives A, B, C, D.
    m_trail.erase(std::ranges::find(m_trail, &item), m_trail.end());
    m_trail.push_back(&item);
    m_amount = amount;
    if (auto* const choice = Util::GetSpecificComponent<QuantitySlider>(&object(), "Amount")) {
        // Taken off while the slider is set, so that a change it reports can't overwrite m_amount
        // or redraw too early. An amount above 999, which automatic crafting may ask for, stays in
        // m_amount whatever the slider makes of it.
        choice->OnChanged = {};
        choice->Set({.min = 1, .max = 999, .value = amount});
        choice->OnChanged = {this, [this](int chosen) {
                                 m_amount = chosen;
                                 UpdateUi();
                             }};
    }
    UpdateUi();
}

// ---- Display

void PopupItemCraft::UpdateUi() {
    const Mix* const recipe = RecipeOf(selected());
    const std::vector<Material> materials = GetMaterials();
    // True for an empty list too, hence the separate test of the recipe for the button below.
    const bool hasAll =
        std::ranges::all_of(materials, [](const Material& each) { return each.missing() == 0; });
    if (auto* const icon = Util::GetSpecificComponent<PrefabInstance>(&object(), "Product")) {
        auto* const product = icon->inst()->Get<ItemUI>();
        product->IsCountable = true;
        product->SetItem(selected().id, m_amount);
        product->OnClickHandler = {this, [this](ItemUI&) { PopupItemPlace::Show(selected()); }};
    }
    Util::SetUILabel(object().Find("Name"), selected().name);
    UpdateMaterials(materials);
    UpdateHistory();

    Price(GoodsType::Silver, recipe ? recipe->price * m_amount : 0).Show(object().Find("BtnCompose/Icon"));
    ButtonDim::Toggle(object().Find("BtnCompose"), !recipe || !hasAll || m_isAutomatic);
    // Counts materials that would have to be crafted first, so it can hold while hasAll doesn't.
    // The two buttons that craft materials as well go by it.
    const bool canCraft = Crafting().CanCraftRecursively(selected().id, m_amount);
    ButtonDim::Toggle(object().Find("BtnComposeNow"), !canCraft || m_isAutomatic);
    // While automatic crafting runs, the other two buttons are dim and this one stays lit, because
    // it is then the one that cancels.
    ButtonDim::Toggle(object().Find("BtnComposeAll"), !canCraft && !m_isAutomatic);
    Util::SetUILabel(object().Find("BtnComposeAll/Label"), m_isAutomatic ? "자동 조합 취소" : "자동 조합");
}

void PopupItemCraft::UpdateMaterials(const std::vector<Material>& materials) {
    const engine::Object* const row = object().Find("Materials");
    if (!row) return;
    // Uses the slots that the row already has and hides those past the last material. No slots are
    // added here, unlike in UpdateHistory.
    for (int i = 0; i < row->childCount(); ++i) {
        engine::Object& slot = *row->Child(i);
        slot.SetActive(i < std::ssize(materials));
        if (!slot.IsActiveSelf()) continue;
        const Material& material = materials[static_cast<std::size_t>(i)];
        const bool isShort = material.missing() > 0;
        const engine::Color color = isShort ? Util::lacking : Util::payable;
        Util::SetUILabel(slot.Find("Name"), color, material.item->name);
        Util::SetUILabel(slot.Find("Count"), color,
                         {"({0}/{1})", Util::Commify(material.owned), Util::Commify(material.need)});
        // The hint goes by whether the missing pieces can be crafted now, while a tap goes by
        // whether there is a recipe. A material with a recipe but without enough of its own
        // materials therefore opens its recipe, though the hint speaks of where to get it.
        Util::SetUILabel(slot.Find("Hint"), !isShort ? "" : material.canCraft ? "조합 가능" : "입수 정보");
        auto* const icon = slot.GetInChildren<ItemUI>(true);
        if (!icon) continue;
        icon->SetItem(material.item->id);
        // The item pointer is copied out, since the Material itself is gone once UpdateUi has
        // returned.
        icon->OnClickHandler = {this, [this, item = material.item](ItemUI&) { ClickMaterial(*item); }};
    }
    row->Get<engine::Grid>()->Reposition();
}

void PopupItemCraft::UpdateHistory() {
    engine::Object* const row = object().Find("History");
    for (const char* const part : {"History", "BtnBack"})
        Util::SetObjectVisible(object().Find(part), m_trail.size() > 1);
    if (!row || !row->IsActiveSelf()) return;
    // Steps are added up to the longest trail so far and then just hidden, so that later trails
    // use them again. Giving up when one can't be made also keeps this loop from running on
    // without end.
    while (row->childCount() < std::ssize(m_trail))
        if (!Util::InstantiateOn(PrefabsLib::itemHistoryListItem(), row)) return;
    for (int i = 0; i < row->childCount(); ++i) {
        engine::Object& step = *row->Child(i);
        step.SetActive(i < std::ssize(m_trail));
        if (!step.IsActiveSelf()) continue;
        const Item* const item = m_trail[static_cast<std::size_t>(i)];
        Util::SetObjectVisible(step.Find("Arrow"), i + 1 < std::ssize(m_trail));
        if (auto* const icon = step.GetInChildren<ItemUI>(true)) {
            icon->SetItem(item->id);
            icon->OnClickHandler = {this, [this, item](ItemUI&) { ClickMaterial(*item); }};
        }
    }
    row->Get<engine::Grid>()->Reposition();
}

void PopupItemCraft::ClickMaterial(const Item& item) {
    // The crafting routines count on the selection staying as they left it between their waits, so
    // taps on items are ignored until they are done.
    if (m_work.IsRunning()) return;
    if (RecipeOf(item)) return SelectItem(item);
    // An item without a recipe can't become part of the trail. The number passed is what the
    // selected item's recipe takes of it.
    PopupItemPlace::Show(item, Util::GetMaterialCount(RecipeOf(selected()), item.id));
}
void PopupItemCraft::OnBack() {
    // Goes through ClickMaterial to share its check for running work. Selecting the item before
    // the last cuts the trail back to it.
    if (m_trail.size() > 1) ClickMaterial(*m_trail[m_trail.size() - 2]);
}

// ---- Crafting

void PopupItemCraft::Start(Routine work) {
    if (!m_work.IsRunning()) m_work = StartRoutine(std::move(work));
}

void PopupItemCraft::CraftItem() { Start(CraftByHand()); }
Routine PopupItemCraft::CraftByHand() {
    if (co_await Craft(false)) GoUp();
}

// Returns to the item for which this one was made, once there are enough for one piece.
void PopupItemCraft::GoUp() {
    // The popup's first item has no parent, so the popup has done its work.
    if (m_trail.size() == 1) return ClosePanel();
    const Item& parent = *m_trail[m_trail.size() - 2];
    // If the parent takes 3 and the player has 2 after crafting, the popup stays here; with 3 it
    // goes back. One piece is the measure because SelectItem sets the parent's amount to 1.
    if (Mine().items->GetItemCountNotEquipped(selected().id) >=
        Util::GetMaterialCount(RecipeOf(parent), selected().id))
        return SelectItem(parent);
    UpdateUi();
}

RoutineOf<bool> PopupItemCraft::Craft(bool isAutomatic) {
    const Item* const item = &selected();
    // Taken once at the start: the slider can change m_amount while the routine waits, and
    // payment, request and missions have to agree on one number.
    const int amount = m_amount;
    const Mix* const recipe = RecipeOf(*item);
    if (!recipe ||
        std::ranges::any_of(GetMaterials(), [](const Material& each) { return each.missing() > 0; })) {
        Toast::Show("재료 아이템이 부족합니다.", 1.6f);
        co_return false;
    }
    const int cost = recipe->price * amount;
    // Automatic crafting that has enough silver goes on without a popup. By hand, or when silver
    // is short, the player has to get through the payment first, and declining ends the work.
    if (!(isAutomatic && Util::CanUseGoods(GoodsType::Silver, cost)) &&
        !co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "조합(아이템)",
             .text = {"{0}을(를) {1}개 조합합니다.", item->name, amount},
             .button = "조합(아이템)",
             .skipStartingPopup = true},
            {{GoodsType::Silver, cost}}))
        co_return false;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/item/craftItem", {{"itemID", item->id}, {"itemAmount", amount}});
    // A reply with isRetrieve set is treated like a failed one: nothing is counted or celebrated.
    if (!reply.success() || reply.body().Get("isRetrieve", false)) co_return false;
    GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::DO_CRAFT_ITEM, amount,
                                   GuildMissions::FlushType::Immediately);
    co_await Celebrate(item->id, "아이템 합성", cost);
    co_return true;
}

// Shared by both kinds of request. It ends after a second of real time, so whoever awaits it, be
// it GoUp or the next automatic step, goes on after that.
Routine PopupItemCraft::Celebrate(int itemId, const char* reason, int cost) {
    PluginManager::TrackCommodity(GoodsType::Silver, reason, cost, true);
    PluginManager::TrackManufactureItem(itemId);
    PanelTreasureCraft::Refresh();
    UpdateUi();
    Util::AddInputQueue(Util::InputPriority::Normal, false, *this);
    Util::PlayOnUIRoot(PrefabsLib::itemCraftEffect());
    Toast::Show("아이템 합성에 성공하였습니다.", 2);
    co_await engine::RealSeconds(1);
    Util::RemoveInputQueue(Util::InputPriority::Normal, *this);
}

// ---- Crafting missing materials first, one after the other

void PopupItemCraft::CraftAll() {
    if (!m_isAutomatic) return Start(CraftAutomatically());
    // The routine is dropped in the middle, so its own line that clears m_isAutomatic isn't
    // reached; the flag has to be cleared here.
    m_work.Stop();
    m_isAutomatic = false;
    UpdateUi();
}

Routine PopupItemCraft::CraftAutomatically() {
    const Item* const target = &selected();
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("자동 조합");
    question->SetLabel2(
        {"{0}와(과) 필요한 재료를 조합합니다.\n은전 부족시 징세, 금전 사용 확인 후 조합합니다.",
         target->name});
    question->SetYes("자동 조합");
    question->SetCancel("취소");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // Set after the player agrees and not before, since the flag turns the button that started
    // this into the one that cancels.
    m_isAutomatic = true;
    const bool isDone = co_await CraftWithMaterials(target, m_amount);
    m_isAutomatic = false;
    // After a success the last round has selected the target again, so GoUp starts from it. After
    // a failure the trail stays at the item where it stopped.
    isDone ? GoUp() : UpdateUi();
}

// Works depth first. If A needs 2 of B and 1 of C and none are there, a nested call makes 2 of B,
// the next round finds C missing and makes 1, and the round after that makes A.
RoutineOf<bool> PopupItemCraft::CraftWithMaterials(const Item* item, int amount) {
    for (;;) {  // materials are checked again after each, as one may have used up another
        // Needed in each round: a nested call has moved the end of the trail to a material, and
        // GetMaterials and Craft work on the selected item and m_amount.
        SelectItem(*item, amount);
        co_await engine::Seconds(1);
        const std::vector<Material> materials = GetMaterials();
        const auto next =
            std::ranges::find_if(materials, [](const Material& each) { return each.missing() > 0; });
        // Craft is also called when a missing material can't be crafted. It finds the lack, shows
        // the toast and returns false, which ends the outer calls too.
        if (next == materials.end() || !next->canCraft) co_return co_await Craft(true);
        if (!co_await CraftWithMaterials(next->item, next->missing())) co_return false;
    }
}

// ---- Crafting everything in one request

void PopupItemCraft::CraftImmediately() { Start(CraftAtOnce()); }
Routine PopupItemCraft::CraftAtOnce() {
    const Item* const item = &selected();
    const int amount = m_amount;
    Crafting plan;
    // The call fills the plan besides giving the cost. The question shows its reserved items, and
    // the missions below read what it crafts.
    const int cost = plan.GetCraftCostRecursively(item->id, amount);
    const bool canPay = Util::CanUseGoods(GoodsType::Silver, cost);
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("즉시 조합");
    question->SetLabel1("해당 아이템을 즉시 조합 하시겠습니까?");
    PopupCenter::SetCraftAllInfo(*question, *item, amount, cost, plan.reserved(), !canPay);
    question->SetYes("조합(아이템)");
    question->SetCancel("취소");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // With enough silver the question above is consent enough; the payment popup comes up just
    // when silver is short.
    if (!canPay && !co_await ConsumingGoodsPopupController::WaitForPayment({.title = "즉시 조합",
                                                                            .text = "즉시 조합 하시겠습니까?",
                                                                            .button = "조합(아이템)",
                                                                            .skipStartingPopup = true},
                                                                           {{GoodsType::Silver, cost}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/item/craftItemImmediately",
                                                          {{"itemId", item->id}, {"itemAmount", amount}});
    if (!reply.success() || reply.body().Get("isRetrieve", false)) co_return;
    // Adds the product's own pieces to the plan. With 6 of a material planned for 2 products, the
    // missions are told of 6 and of 2.
    plan.craft[item->id] += amount;
    for (const auto& [id, count] : plan.craft) {
        using enum EnumData::GuildMissionCheckType;
        GuildMissions::OnUpdateMission(DO_CRAFT_ITEM, count, GuildMissions::FlushType::Manually);
        GuildMissions::OnUpdateMission(GET_ITEM_ANY, count, GuildMissions::FlushType::Manually, {id});
    }
    // The updates in the loop are marked Manually, so they are sent together here and not one by
    // one.
    GuildMissions::Flush();
    co_await Celebrate(item->id, "아이템 즉시 합성", cost);
    GoUp();
}
