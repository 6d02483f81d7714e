// Marks for places and nations on maps and in lists.
#pragma once

#include "core/enums/world.h"
#include "core/texts/localized_text.h"
#include "engine/drawing/text_mesh.h"
#include "engine/objects/object.h"

struct UserState;

// The flag of the country for which the client is made; only the Korean client shows one. It works on screens
// and on maps.
class NationFlagUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
    const std::string& nationCode() const { return m_nationCode; }  // "KOR"
    void SetNationCode(std::string_view code);

private:
    std::string m_nationCode;
};

// Shows with one of three pictures how far a state is conquered.
class StateConditionUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void SetStateCondition(const UserState* state);  // none: not conquered at all
    void SetStateCondition(EnumData::StateCondition condition);
};

// A text at a place of a map. The name of its object decides its colour: "Name" has that of the town whose id
// is the parent's name; "Value" (a level) and "Owner" show how hard the level is for the player.
class CustomPlaceLabel : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void SetText(LocalizedText text);
    const std::string& txt() const { return m_text; }
    void SetNameColor(engine::Color color);
    void SetTownNameColor(int townId);
    static engine::Color GetLevelColor(int level);

private:
    std::string m_text;
};
