// A table of guild members, sorted by the column that was tapped last; equal members are sorted by the
// columns tapped before. Screens put Prefabs/GUIPrefabs/Guild/MemberTable in their template, with the columns
// that they want:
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

// A column of the table. When it has several orders (sortTypes="RaidRage|WeeklyRaidRage"), its button
// "Rotate" takes the next one.
class GuildUIMemberCategory : public engine::Component {
public:
    using SortType = EnumData::GuildMemberSortType;
    static void Describe(engine::ComponentClass& type);  // templates bind Sort and Rotate

    std::vector<SortType> sortTypes;
    // The column with the least priority sorts at first; the others follow where members are equal.
    int sortPiriority = 0;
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

    // Text and order for a column whose type is Custom: the first such column takes the first CustomColumn.
    struct CustomColumn {
        std::function<std::string(const GuildMember&)> text;  // the finished text, which isn't translated
        std::function<int(const GuildMember&, const GuildMember&)>
            compare;  // below 0 when the first member stands before the second
        // Members who stand behind all others, in either direction.
        std::function<bool(const GuildMember&)> isLast = {};
    };
    std::vector<CustomColumn> customColumns;

    // Shows these members. The selected member stays selected; otherwise the first one is. Nobody is selected
    // while useSelection is off.
    void SetMembers(std::vector<Pointer> members);
    bool useSelection = true;
    GuildMember* selected() const { return m_selected.get(); }
    engine::Callback<void()> onSelectedItem;    // runs also when the list has changed the selection by itself
    engine::Callback<void()> onReselectedItem;  // the selected member was tapped once more

    void UpdateSelected();  // call this when the data of the selected row has changed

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
    std::vector<GuildUIMemberCategory*> m_columns, m_order;  // m_order: the column that sorts is the first
    std::vector<Pointer> m_members;
    Pointer m_selected;
};

// A row of the table. It has a copy of its "Label" below each column; screens that show more derive their own
// rows.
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
