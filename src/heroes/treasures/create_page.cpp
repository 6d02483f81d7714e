/*
 * Runs the page that turns an ordinary treasure into one made by a recipe. Control follows three
 * members that are filled in order: the recipe, the treasure to be remade and the treasure used up
 * as material. The texts, the list of treasures and the cost all depend on which of them are set.
 * Changes to the choice go through Clear, SelectRecipe and Choose, and UpdateUI drops treasures
 * that have left the inventory. Run checks the whole choice, waits for the player's consent and
 * the payment, sends the request and, after a success, clears the page and shows the result.
 */
#include "heroes/treasures/create_page.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/treasure_workshop.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "heroes/treasures/popup_treasure_craft_result.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(TreasureCreatePage)

using Toast = PanelPopupCenterText;

// The recipe field holds the item id of the book, so the ordinary item count tells whether the
// player has it.
static bool HasBook(const CraftTreasure& recipe) { return Util::GetItemCount(recipe.recipe) > 0; }

void TreasureCreatePage::OnCreated() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    // The first tab is selected before the handler is added, so this selection can't reach
    // workshop() through it.
    tabs->SelectTab("BtnAll");
    tabs->OnTabChanged.Add({this, [this](ZorvikButton&) { workshop().UpdateChoice(); }});
}

// Leaves the widgets alone: SelectRecipe and Run ask the workshop for a refresh themselves
// afterwards.
void TreasureCreatePage::Clear() {
    m_recipe = nullptr;
    m_base = m_stuff = nullptr;
}
bool TreasureCreatePage::IsChosen(std::uint64_t itemSrl) const {
    return (m_base && m_base->srl == itemSrl) || (m_stuff && m_stuff->srl == itemSrl);
}

LocalizedText TreasureCreatePage::GetDescription() const {
    // The step follows from what is still missing, so the third text stays after the material has
    // been chosen too.
    return !m_recipe ? "(1/3) 제작할 보물의 비법서를 선택하세요."
           : !m_base ? "(2/3) 제작의 대상이 될 보물을 선택하세요."
                     : "(3/3) 재료로 사용할 보물을 선택한 후, 연마석을 사용해 보물을 제작합니다.";
}
LocalizedText TreasureCreatePage::GetListTitle() const {
    return m_base ? "사용 가능한 재료 보물" : "제작 대상 보물";
}
UserItems::List TreasureCreatePage::GetItems() const {
    if (!m_recipe) return {};
    // The first pick is limited to the item that the recipe starts from; once it is made, the list
    // changes to possible materials.
    if (!m_base)
        return Mine().items->Where(
            [this](const UserItem& item) { return item.id == m_recipe->baseTreasure; });
    UserItems::List stuff =
        Mine().items->GetItemWithTreasureType(EnumData::TreasureType::MULTIPLAY1, TreasureWorkshop::tiers);
    // The treasure to be remade could also be in the material list. Without this it could be
    // chosen for both parts.
    std::erase(stuff, m_base);
    return stuff;
}

// ---- Choosing the recipe and the treasures

void TreasureCreatePage::ShowRecipes() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!tabs || !grid) return;
    const bool hasBooks = std::ranges::any_of(Rows<CraftTreasure>(), HasBook);
    tabs->GetButton("BtnOwned")->SetEnabled(hasBooks);
    // With no books left the owned filter would show an empty list, so the page goes back to all
    // recipes.
    if (!hasBooks) tabs->SelectTab("BtnAll");
    const bool onlyOwned = tabs->selected() == tabs->GetButton("BtnOwned");
    std::vector<TreasureBookCellData::Pointer> cells;
    for (const CraftTreasure& recipe : Rows<CraftTreasure>()) {
        const Item* const book = Rows<Item>()[recipe.recipe];
        if (!book || !Util::OpenedContentByCountryCode(book->country) || (onlyOwned && !HasBook(recipe)))
            continue;
        // The reference is to the shared cell and not to the vector's slot, so it survives the
        // vector's growth.
        auto& cell = *cells.emplace_back(std::make_shared<TreasureBookCellData>());
        cell.itemID = book->id;
        cell.checkIsOwned = true;
        // Compares addresses, which works because m_recipe points at the row of the table itself.
        cell.isFocused = m_recipe == &recipe;
        cell.OnClickHandler = {this,
                               [this, &recipe](const TreasureBookCellData::Pointer&) { ShowRecipe(recipe); }};
    }
    grid->ChangeItem(std::move(cells));
}
// Shows the treasure that the book makes. With the book the player can select the recipe there.
void TreasureCreatePage::ShowRecipe(const CraftTreasure& recipe) {
    // Without the book the tooltip still opens below, but gets no button to select the recipe.
    if (!HasBook(recipe)) Toast::Show("비법서가 없습니다", 1.6f);
    TooltipSubject result{.id = recipe.resultTreasure};
    if (HasBook(recipe))
        result.buttons = {{"BtnUse", {this, [this, &recipe] { StartRoutine(SelectRecipe(recipe)); }}}};
    Util::ShowTooltip(PrefabsLib::itemRegisterTooltip(), std::move(result));
}
engine::Routine TreasureCreatePage::SelectRecipe(const CraftTreasure& chosen) {
    const CraftTreasure* const recipe = &chosen;  // safe after a wait, as rows of game data never move
    const Item* const result = Rows<Item>()[recipe->resultTreasure];
    if (!result) co_return;
    // Asks when the result belongs to a hero whom the player doesn't have. A refusal leaves the
    // earlier recipe and treasures as they were, since Clear comes later.
    if (result->unitId != 0 && !Mine().units->HaveUnit(result->unitId) &&
        !co_await Ask("장수 미등용",
                      "해당 보물의 전용 장수를 등용하지 않았습니다.\n정말 제작을 진행하시겠습니까?", "확인"))
        co_return;
    // Treasures chosen for the former recipe may not fit the new one, so they go before it is set.
    Clear();
    m_recipe = recipe;
    workshop().Invalidate();
}

// A tap on a chosen treasure takes it back. With 10 as base and 20 as material, tapping 20 keeps
// 10, while tapping 10 drops both, because the material was chosen for that base. Another treasure
// fills the first free part, or replaces the material when a base is set.
engine::Routine TreasureCreatePage::Choose(Treasure treasure) {
    const bool isBase = m_base == treasure, isStuff = m_stuff == treasure;
    if (isBase || isStuff) {
        m_stuff = nullptr;
        if (isBase) m_base = nullptr;
        workshop().Invalidate();
        co_return;
    }
    const char* const wornText = "착용 중인 보물을 선택하셨습니다.\n정말 재료로 사용하시겠습니까?";
    const char* const enhancedText =
        m_base ? "강화된 보물을 선택하셨습니다.\n정말 재료로 사용하시겠습니까?"
               : "제작 시 강화 상태가 +0으로 초기화됩니다.\n정말 제작 대상 보물로 사용하시겠습니까?";
    if (!co_await CanUseUp(treasure, {"착용 중인 보물", wornText, "강화된 보물", enhancedText})) co_return;
    (m_base ? m_stuff : m_base) = treasure;
    workshop().Invalidate();
    Toast::Show("보물이 선택되었습니다.", 2);
}

void TreasureCreatePage::UpdateUI() {
    // Must run before the slots are drawn, so that they don't show a treasure that the inventory
    // no longer has.
    for (Treasure* const chosen : {&m_base, &m_stuff})
        if (*chosen && !(*Mine().items)[(*chosen)->srl]) *chosen = nullptr;
    ShowRecipes();
    const auto show = [&](std::string_view part, const Treasure& treasure, const char* empty) {
        const engine::Object* const slot = object().Find(part);
        if (!slot) return;
        ShowTreasure(object().Find(part), treasure);
        Util::SetUILabel(slot->Find("Name"),
                         treasure ? LocalizedText(treasure->itemInfo->name) : LocalizedText(empty));
    };
    show("Base", m_base, "제작 대상 보물");
    show("Stuff", m_stuff, "재료 보물");
    // Without a recipe the lookup uses id 0; the icon and the label below both cope with a null
    // result.
    const Item* const result = Rows<Item>()[m_recipe ? m_recipe->resultTreasure : 0];
    if (auto* const icon = object().Find("Reward")->GetInChildren<ItemUI>(true)) {
        icon->SetItem(result ? result->id : 0);
        icon->OnClickHandler = [](ItemUI& touched) {
            // without the button to this page, which would forget the recipe
            Util::ShowTooltip(PrefabsLib::itemRegisterTooltip(), {.id = touched.itemData()->id});
        };
    }
    Util::SetUILabel(object().Find("Reward/Name"),
                     result ? LocalizedText(result->name) : LocalizedText("제작 보물"));
}

// ---- Creating the treasure

WorkshopPage::Offer TreasureCreatePage::GetOffer() const {
    return OfferForItems("제작", TreasureWorkshop::stone, m_recipe ? m_recipe->craftStoneCount : 0);
}

// The flag for tickets is ignored, as this page overrides no ticket offer.
engine::Routine TreasureCreatePage::Run(bool) {
    if (!m_recipe) co_return;
    if (!m_base || !m_stuff) {
        Toast::Show("보물을 선택해 주세요.", 1.6f);
        co_return;
    }
    if (!HasStones(m_recipe->craftStoneCount)) co_return;
    if (m_base->locked || m_stuff->locked) {
        Toast::Show("잠긴 보물이 선택되었습니다.", 1.6f);
        co_return;
    }
    const CraftTreasure& recipe = *m_recipe;
    // The ids are copied before the first wait, because UpdateUI or a tap may reset the members
    // while a popup is open.
    const std::uint64_t base = m_base->srl, stuff = m_stuff->srl;
    // One question covers both treasures: a +3 base with a +0 material asks once, and two at +0
    // skip it.
    if ((m_base->dbEnhanceLevel() > 0 || m_stuff->dbEnhanceLevel() > 0) &&
        !co_await Ask("강화된 보물", "강화된 보물을 선택하였습니다.\n정말 제작하시겠습니까?", "확인"))
        co_return;
    if (!co_await ConsumingItemsPopupController::WaitForPayment(
            {.title = "보물 제작",
             .text = {"{0}을(를) 제작합니다.", Rows<Item>()[recipe.resultTreasure]->name},
             .button = "제작"},
            {{TreasureWorkshop::stone, recipe.craftStoneCount}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/item/craftHeroOwnedTreasure", {{"base_srl", base}, {"stuff_srl", stuff}, {"recipe_id", recipe.id}});
    // A failed request keeps the recipe and the treasures, so the player can try again without
    // choosing anew.
    if (!reply.success()) co_return;
    Clear();
    workshop().Invalidate();
    PopupTreasureCraftResult::Show("보물 제작", {{reply.packet().Get("srl", std::uint64_t{0})}},
                                   "보물 제작에 성공하였습니다.\n특수 효과를 부여할 수 있습니다.");
}
