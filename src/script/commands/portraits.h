// The portraits that a story lays over its scene (320 to 322).
#pragma once

void RemovePortraits();
