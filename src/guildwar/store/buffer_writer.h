// Makes a snapshot or a step as the war's server sends it:
//
//     BufferWriter().Add(&dataBuilder::add_corps, {corps}).Add(&dataBuilder::add_world_seq,
//     seq).Finish({"map"})
#pragma once

#include <functional>

#include "guildwar/store/wire.h"

namespace GuildWar {

// Collects the parts of a message and writes them in the order that FlatBuffers demands: lists and
// strings have to be complete before the root table is opened. Add therefore writes a list at once
// but only notes the call that enters it, and Finish opens the root and makes those calls. A
// writer serves for one message.
class BufferWriter {
public:
    template <class Record>
    using List = flatbuffers::Offset<flatbuffers::Vector<const Record*>>;

    // The type_identity_t leaves Record to be deduced from the member function alone, so that
    // callers can pass a braced list.
    template <class Record>
    BufferWriter& Add(void (dataBuilder::*add)(List<Record>),
                      const std::type_identity_t<std::vector<Record>>& records) {
        m_parts.push_back(
            [add, list = m_builder.CreateVectorOfStructs(records)](dataBuilder& root) { (root.*add)(list); });
        return *this;
    }
    // Adds the world, or its sequence.
    template <class Record>
    BufferWriter& Add(void (dataBuilder::*add)(const Record*), const std::type_identity_t<Record>& record) {
        // Keeps a copy, as the record is written into the open root later, when the caller's may
        // be gone.
        m_parts.push_back([add, record](dataBuilder& root) { (root.*add)(&record); });
        return *this;
    }
    std::string Finish(const std::vector<std::string>& strings = {}) {
        const auto texts = m_builder.CreateVectorOfStrings(strings);
        dataBuilder root(m_builder);
        if (!strings.empty()) root.add_strings(texts);
        for (const auto& add : m_parts) add(root);
        m_builder.Finish(root.Finish());
        // Copied with its length, since the bytes may contain zeros and the builder's memory goes
        // with the writer.
        return {reinterpret_cast<const char*>(m_builder.GetBufferPointer()), m_builder.GetSize()};
    }

private:
    flatbuffers::FlatBufferBuilder m_builder;
    std::vector<std::function<void(dataBuilder&)>> m_parts;
};

}  // namespace GuildWar
