#pragma once

#include "data/columns.h"

struct Sound {
    Text name;
    int id;
    Texts path;  // resource path of the clip for each voice language
    int substitute;
    COLUMNS(name, id, path, substitute)
};

struct SoundGroup {
    Text name;
    int id;
    Ints snd;  // Sounds ids: playing the alias picks one of them uniformly at random
    COLUMNS(name, id, snd)
};
