/*
 * Builds a popup from a prefab, fills its grid with one object per row and opens it, scrolled to
 * the current row where there is one. A click closes the popup and then hands the row's index to
 * the caller's callback. The grid is laid out before the popup opens, and scrolling comes last.
 */
#include "modes/instances/instance_list.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/sprite.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(InstanceList)

void InstanceList::Show(const LocalizedText& title, const std::vector<Row>& rows,
                        const engine::Callback<void(int)>& onChosen) {
    auto* const list =
        Util::InstantiateOnUIRoot<InstanceList>(PrefabsLib::GetPrefab("Prefabs/Instances/InstanceList"));
    if (!list) return;
    Util::SetUILabel(list->object().Find("Title/Label"), title);
    engine::Object* const grid = list->object().Find("List/Scroll View/Grid");
    // The first row decides the prefab for the whole list, so rows with and without pictures can't
    // be mixed. An empty list counts as one without pictures.
    const bool hasPictures = !rows.empty() && rows.front().picture;
    for (int i = 0; i < std::ssize(rows); ++i) {
        const Row& row = rows[static_cast<std::size_t>(i)];
        engine::Object* const shown =
            Util::InstantiateOn(PrefabsLib::GetPrefab(hasPictures ? "Prefabs/Instances/InstanceListPlace"
                                                                  : "Prefabs/Instances/InstanceListRow"),
                                grid);
        if (!shown) return;
        constexpr engine::Color white, grey{0.5f, 0.5f, 0.5f};
        Util::SetUILabel(shown->Find("Label"), row.isBright ? white : grey, row.name);
        Util::SetUILabel(shown->Find("LV"), row.levels);
        if (auto* const picture = Util::GetSpecificComponent<engine::TextureView>(shown, "Picture")) {
            picture->SetTexture(row.picture);
            picture->part = row.part;
        }
        Util::SetObjectVisible(shown->Find("Selected"), row.isCurrent);
        Util::SetObjectVisible(shown->Find("Clear"), row.isCleared);
        // The handler keeps its own copies of the index and the callback, because Show has long
        // returned when the player clicks.
        Util::SetButtonClick(shown, {list, [list, onChosen, i] {
                                         list->ClosePanel();
                                         onChosen(i);
                                     }});
    }
    if (auto* const layout = grid->Get<engine::Grid>()) {
        // Rows with pictures need another cell height and top offset. Both are set before
        // Reposition, so that it places the cells by the new values.
        if (auto* const top = grid->Get<engine::Anchor>(); top && hasPictures) {
            layout->cellSize.y = 158;
            top->offset.y = -83;
            top->Apply();
        }
        layout->Reposition();
    }
    list->ShowPanel();
    const auto current = std::ranges::find(rows, true, &Row::isCurrent);
    auto* const scroll = grid->GetInParents<engine::ScrollView>();
    // The target is a fraction of the list's length: with 7 rows and the fourth one current, 3 / 6
    // gives 0.5.
    if (scroll && scroll->ShouldMove() && current != rows.end())
        scroll->ScrollTo(
            {0, static_cast<float>(current - rows.begin()) / static_cast<float>(rows.size() - 1)});
}
