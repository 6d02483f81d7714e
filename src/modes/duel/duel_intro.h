// The card that presents the two who will fight a duel.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"

class UnitData;

class DuelIntroSceneController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // Kingdoms are States ids; below 0 the hero's own kingdom is shown.
    void Show(const UnitData& own, int ownKingdom, const UnitData& enemy, int enemyKingdom);
    static LocalizedText GetKingdomString(int kingdom);

private:
    void ShowSide(std::string_view side, const UnitData& unit, int kingdom, int lookUnitId);
};
