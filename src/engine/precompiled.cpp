// Makes the precompiled header that all rooms share.
