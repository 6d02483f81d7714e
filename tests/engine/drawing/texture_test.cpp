/*
 * Checks that textures give the same pixels however they were loaded, and that their memory is
 * given back. Pictures may be unpacked ahead of their use, read back, dyed through a mask and
 * released again. The tests compare pixels and the byte count kept by the texture store, so the
 * order of loading and releasing matters throughout.
 */
#include "engine/drawing/texture.h"
#include "engine/drawing/recolor.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

namespace {

using engine::Textures;

TEST(TexturesTest, PicturesThatWereUnpackedAheadAreTheSame) {
    const std::vector<std::string> paths = {"TextureAtlas/UI/Base", "TextureAtlas/UI/Buildings",
                                            "TextureAtlas/UI/Chronicle"};
    TestApplication app;
    Textures& textures = app.textures();
    std::vector<engine::Pixels> plain;
    for (const std::string& path : paths) plain.push_back(textures.Load(path)->Read());
    // Nobody holds the pictures loaded above, so they go away here. Otherwise the loads below
    // could be served by them, and nothing unpacked ahead would be tested.
    textures.ReleaseUnused();
    textures.LoadAhead({paths[0], paths[1], paths[2], "no such picture"});
    for (const char* const round : {"unpacked ahead", "unpacked anew"}) {  // each serves once
        // The pictures are fetched in the opposite order to the one they were asked for, so each
        // has to be found by its path. The path without a picture must not disturb the others.
        for (std::size_t i = paths.size(); i-- > 0;)
            EXPECT_EQ(textures.Load(paths[i])->Read().data, plain[i].data) << paths[i] << ", " << round;
        textures.ReleaseUnused();
    }
}

TEST(TexturesTest, SheetsThatAreOnlyRecolouredDontStayInMemory) {
    TestApplication app;
    Textures& textures = app.textures();
    textures.ReleaseUnused();
    // Whatever the application itself keeps is counted here, so the later checks look at the
    // difference from it.
    const std::size_t atFirst = textures.bytes();
    const std::string sheetPath = "TextureAtlas/WorldMap/Town/Town_0", maskPath = sheetPath + "_mask";
    auto sheet = textures.Load(sheetPath), mask = textures.Load(maskPath);
    // The lambda refers to the sheet and the mask themselves, so it can't be used once they are
    // let go below.
    const auto dye = [&](engine::Rgba color) {
        return textures.recolored().Dyed(sheet, mask, color, color, color)->Read().data;
    };
    textures.LoadAhead({});  // a scene is on its way, which needs more than one colour
    const auto red = dye({255, 0, 0});
    const std::size_t sheetAlone = textures.bytes() - atFirst;
    // The sheet stays unpacked for further colours and accounts for all of the added bytes. The
    // mask doesn't count any more, although the test still holds it.
    EXPECT_EQ(sheetAlone, sizeof(engine::Rgba) * static_cast<std::size_t>(sheet->width() * sheet->height()));
    const auto needed = textures.LargePictures();
    for (const std::string& path : {sheetPath, maskPath})
        EXPECT_EQ(std::ranges::count(needed, path), 1) << "unpacked ahead the next time: " << path;
    // The pixels go while the test still holds both textures. The textures stay usable and unpack
    // their picture again when they are read.
    textures.ReleaseUnshown();
    EXPECT_EQ(textures.bytes(), atFirst) << "just recoloured ones are shown";

    EXPECT_NE(red, sheet->Read().data);
    EXPECT_NE(red, dye({0, 0, 255}));
    EXPECT_EQ(mask->Read().width, sheet->width()) << "unpacked again for whoever shows it";
    EXPECT_EQ(textures.bytes(), atFirst);
    // The test's own references would keep both textures in use, so they have to go before the
    // release.
    sheet = mask = nullptr;
    app.Step(3);
    textures.ReleaseUnused();
    EXPECT_LE(textures.bytes(), atFirst) << "nobody needs them any more";
}

}  // namespace
