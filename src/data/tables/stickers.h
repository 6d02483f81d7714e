#pragma once

#include "data/columns.h"

// Stickers that are bought together.
struct StickerSet {
    Text name;  // the set's name; the one-line chat preview shows it in brackets after a sticker's name
    int id;
    Text thumbnail;  // texture name of the set's tab
    Ints stickerId;  // Stickers ids: the set's stickers in display order; ids without a row are skipped
    COLUMNS(name, id, thumbnail, stickerId)
};

struct Sticker {
    int id;
    Text displayName;  // the sticker's name, shown in the one-line chat preview of a sticker message
    Text icon;  // texture name of the sticker, loaded from "TextureAtlas/UI/Sticker/" followed by the name
    COLUMNS(id, displayName, icon)
};
