#pragma once

#include "data/table.h"

struct Sound {
    Text name;
    int id;
    Texts path;  // by language
    int substitute;
    COLUMNS(name, id, path, substitute)
};

struct SoundGroup {
    Text name;
    int id;
    Ints snd;  // Sounds, each as likely as the others
    COLUMNS(name, id, snd)
};
