/*
 * Splits a screen area around its open parts and lays copies of a template over the pieces. The
 * first function yields rectangles that the second can take as its areas.
 */
#include "ui/navigation/collider_util.h"

#include "engine/widgets/widget.h"
#include "ui/construction.h"

using engine::Rect;

std::vector<Rect> ColliderUtil::DivideAreaWithRectangle(const Rect& area, std::span<const Rect> open) {
    std::vector<Rect> pieces{area};
    for (const Rect& hole : open) {
        std::vector<Rect> left;
        for (const Rect& piece : pieces) {
            // Only the part of the hole within this piece is cut out, since another hole could lie beside it.
            const float x0 = std::max(piece.x, hole.x),
                        x1 = std::min(piece.x + piece.width, hole.x + hole.width);
            const float y0 = std::max(piece.y, hole.y),
                        y1 = std::min(piece.y + piece.height, hole.y + hole.height);
            // A hole that only touches the edge of a piece cuts nothing, so the piece stays whole.
            if (x0 >= x1 || y0 >= y1) {
                left.push_back(piece);
                continue;
            }
            const float right = piece.x + piece.width, top = piece.y + piece.height;
            // Up to four parts remain: a full-width strip on either side of the hole in y, and
            // what lies beside it in x. A 10 by 10 piece at 0, 0 with a 2 by 2 hole at 4, 4 leaves
            // 40 + 8 + 8 + 40 = 96. Parts without width or height are dropped.
            for (const Rect& part :
                 {Rect{piece.x, piece.y, piece.width, y0 - piece.y}, Rect{piece.x, y0, x0 - piece.x, y1 - y0},
                  Rect{x1, y0, right - x1, y1 - y0}, Rect{piece.x, y1, piece.width, top - y1}})
                if (part.width > 0 && part.height > 0) left.push_back(part);
        }
        pieces = std::move(left);
    }
    return pieces;
}

std::vector<engine::Object*> ColliderUtil::CreateGameObjectsWithCollider(const engine::Object* original,
                                                                         engine::Object& parent,
                                                                         std::span<const Rect> areas) {
    constexpr float least = 3;
    std::vector<engine::Object*> objects;
    for (const Rect& area : areas) {
        engine::Object* const object =
            std::min(area.width, area.height) < least ? nullptr : Util::InstantiateOn(original, &parent);
        // Null entries are kept, so that objects[i] belongs to areas[i].
        objects.push_back(object);
        if (!object) continue;
        object->SetPosition(Util::GetUIRoot()->placement().Apply(area.center()));
        if (auto* const widget = object->Get<engine::Widget>()) widget->SetSize(area.size());
    }
    return objects;
}
