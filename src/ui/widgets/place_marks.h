// Marks of places and nations on maps and lists.
#pragma once

#include "core/enums/world.h"
#include "core/texts/localized_text.h"
#include "engine/drawing/text_mesh.h"
#include "engine/objects/object.h"

struct UserState;

// The flag of the country that the client is made for; only Korea's shows one. In a screen as well as on a
// map.
class NationFlagUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
    const std::string& nationCode() const { return m_nationCode; }  // "KOR"
    void SetNationCode(std::string_view code);

private:
    std::string m_nationCode;
};

// How far a state is conquered, by one of three pictures.
class StateConditionUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void SetStateCondition(const UserState* state);  // none: nothing of it is
    void SetStateCondition(EnumData::StateCondition condition);
};

// A text at a place of a map. What it tells follows from its object's name, and so does its colour: "Name"
// that of the town whose id the parent bears as its name; "Value" (a level) and "Owner" by how hard the level
// is for the player.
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
