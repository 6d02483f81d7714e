// A table of guild members, sorted by the column that was tapped last; equal ones by those before it. Screens
// put Prefabs/GUIPrefabs/Guild/MemberTable in their template, with the columns that they want:
//
//     <at path="Columns">
//         <use template="Prefabs/GUIPrefabs/Guild/MemberColumn" position="-300,0">
//             <Sprite size="220,48"/><GuildUIMemberCategory sortTypes="Name"/>
//         </use> …
//
//     m_list->onSelectedItem = {this, &GuildUIMemberList::OnSelectItem};
//     m_list->SetMembers({members.begin(), members.end()});
#pragma once

#include <memory>

#include "core/enums/guild.h"
#include "ui/ui_reuse_grid.h"

class GuildMember;

// A column. Of several orders (sortTypes="RaidRage|WeeklyRaidRage") its button "Rotate" takes the next.
class GuildUIMemberCategory : public engine::Component {
public:
    using SortType = EnumData::GuildMemberSortType;
    static void Describe(engine::ComponentClass& type);  // templates bind Sort and Rotate

    std::vector<SortType> sortTypes;
    int sortPiriority = 0;  // the least one sorts at first; the others follow where members are equal
    bool isAscending = false;

    SortType sortType() const;
    void ShowState(bool isFirst) const;

    void OnCreated() override;

private:
    void Sort();
    void Rotate();
    std::size_t m_rotateIndex = 0;
};

class GuildUIMemberListObject : public engine::Component {
public:
    using Pointer = std::shared_ptr<GuildMember>;
    static void Describe(engine::ComponentClass& type);

    // A column whose order is Custom shows something of the screen's own: the first of them the first of
    // these.
    struct CustomColumn {
        std::function<std::string(const GuildMember&)> text;  // as it is to be read
        std::function<int(const GuildMember&, const GuildMember&)>
            compare;                                          // below 0: the first stands before
        std::function<bool(const GuildMember&)> isLast = {};  // behind all others, in either direction
    };
    std::vector<CustomColumn> customColumns;

    // Whoever was selected stays so; else it is the first. Nobody is while selecting is off.
    void SetMembers(std::vector<Pointer> members);
    bool useSelection = true;
    GuildMember* selected() const { return m_selected.get(); }
    engine::Callback<void()> onSelectedItem;    // also when the list has changed the selection by itself
    engine::Callback<void()> onReselectedItem;  // tapped once more

    void UpdateSelected();  // what its row shows has changed

    void SortBy(GuildUIMemberCategory& column);

    struct Entry {
        Pointer member;
        engine::Ref<GuildUIMemberListObject> list;
    };

private:
    friend class GuildUIRecruitMemberListItem;
    const std::vector<GuildUIMemberCategory*>& columns();  // from left to right, as the template has them
    const CustomColumn* CustomOf(const GuildUIMemberCategory& column);
    int Compare(const GuildMember& a, const GuildMember& b);
    void Refresh();
    void Select(const Pointer& member);
    void UpdateRow(const Pointer& member);

    engine::Ref<UIReuseGrid> m_grid;
    engine::Ref<engine::Object> m_header;
    std::vector<GuildUIMemberCategory*> m_columns, m_order;  // m_order: the one that sorts stands first
    std::vector<Pointer> m_members;
    Pointer m_selected;
};

// A row. It has a copy of its "Label" below each column; screens with more to show derive theirs.
class GuildUIRecruitMemberListItem : public UIReuseScrollViewCell<GuildUIMemberListObject::Entry> {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind Choose
    void UpdateData(const GuildUIMemberListObject::Entry& entry) override;

private:
    void Choose();
    void MakeLabels();

    GuildUIMemberListObject::Entry m_entry;
    std::vector<engine::Ref<engine::Object>> m_labels;
};
