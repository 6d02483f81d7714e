#pragma once

#include "data/table.h"

// Stickers that are bought together.
struct StickerSet {
    Text name;
    int id;
    Text thumbnail;  // texture name of the set's tab
    Ints stickerId;  // Stickers, as they are shown
    COLUMNS(name, id, thumbnail, stickerId)
};

struct Sticker {
    int id;
    Text displayName;
    Text icon;  // below "TextureAtlas/UI/Sticker/"
    COLUMNS(id, displayName, icon)
};
