#include "TidewellUI/Animals/MacNowSprites.h"

#include <array>

#include "foundation/Parts.h"

namespace {

/// One animal in its three moods.
using Moods = std::array<TidewellPixelSprite, allCases<MacNowSprites::Mood>().size()>;

std::vector<std::string> rowsOf(std::string_view drawing) {
  const auto rows = partsOf(drawing.substr(1), "\n");
  return {rows.begin(), rows.end()};
}

/// All drawings share the outline's colour; `palette` has the others.
Moods animal(TidewellPixelSprite::Palette palette, std::string_view idle, std::string_view told,
             std::string_view disconnected) {
  palette["k"] = {0x3A2A20, 0x241912};
  return {TidewellPixelSprite(rowsOf(idle), palette), TidewellPixelSprite(rowsOf(told), palette),
          TidewellPixelSprite(rowsOf(disconnected), palette)};
}

/// In the order of the animals.
std::array<Moods, allCases<MacNowAnimal>().size()> drawAll() {
  return {
      // Cat
      animal({{"o", {0xE39A4A, 0xB77B3A}}, {"d", {0xB8702E, 0x945923}}, {"w", {0xFFF6E6, 0xCEC6B9}}},
             R"(
..........k...k.
.........kok.kok
.........koooook
.........kokokok
.........koowook
..........kowok.
........kkowwok.
.......koodwwok.
......kooodwwok.
.kk..koodoowwok.
kook.kooooowwok.
kok..koookookok.
kok.kooookookok.
kookkooookkokok.
.kkookkkkkkkkkk.
...kk...........
)",
             R"(
..k.......k...k.
.kok.....kok.kok
.kok.....koooook
.kok.....kokokok
.kok.....koowook
.kok......kowok.
.kok....kkowwok.
.kook..koodwwok.
..kokkkooodwwok.
..kooooodoowwok.
...koooooowwok..
...kookookwkok..
...kok.kokkkok..
...kok.kok.kok..
...kkk.kkk.kkk..
)",
             R"(
...........k..k.
....kkkkkkkokkok
..kkoodoodoooook
.koooodoodokkokk
kooooooooookowok
koooooooooookkk.
kokkkooooooook..
.kooookkkkkkk...
..kkkk..........
)"),
      // Dog
      animal({{"b", {0xF6EFE2, 0xC6C0B6}}, {"d", {0x8A5A3A, 0x6E472D}}},
             R"(
.........kkkkk..
........kbbbbbk.
.......kdbbbbbdk
.......kdbkbkbdk
.k.kkkkkdbbkbbdk
kdkbbbbbdbbbbbdk
kdbbddbbbbbbbkk.
.kbbddbbbbbbbbk.
kbbbbbbbbbbbbbk.
kbbbbbbkkbbkbbk.
.kkkkkk..kk.kk..
)",
             R"(
.........kkkkk..
.k......kbbbbbk.
kdk....kdbbbbbdk
kddk...kdbkbkbdk
.kddk..kdbbkbbdk
.kbbkkkkdbbbbbdk
.kbbbbbbbbbbbkk.
.kbbddbbbbbbbk..
.kbbddbbbbbbbk..
.kbbbbbbbbbbbk..
.kbbkbbkbbkbbk..
.kbbkbbkbbkbbk..
.kbbkbbkbbkbbk..
..kk.kk.kk.kk...
)",
             R"(
.........kkkkk..
...kkkk.kbbbbbk.
..kbbbbkdbbbbbdk
.kbbddbbdkkbkkdk
kdbbddbbdbbkbbdk
kdbbbbbbdbbbbbdk
.kbbbbbbbbbbbbk.
..kkkkkkkkkkkk..
)"),
      // Rabbit
      animal({{"g", {0xCFC8C0, 0xA6A09A}}, {"w", {0xFFF6E6, 0xCEC6B9}}, {"p", {0xE8A9A0, 0xBA8780}}},
             R"(
.........kk.kk..
........kggkggk.
........kgpkgpk.
........kgpkgpk.
........kgpkgpk.
........kgggggk.
.......kgggggggk
.......kgkgggkgk
....kkkkggwpwggk
...kggggkgwwwgk.
..kgggggggggggk.
.kgggggggggwwgk.
kwggggggggwwwgk.
kwwgggggggwwwgk.
.kwggggggggkggk.
..kkkkkkkkk.kk..
)",
             R"(
.......kk.kk....
......kggkggk...
......kgpkgpk...
......kgpkgpk...
......kgggggk...
.....kgggggggk..
.....kgkgggkgk..
.....kggwpwggk..
......kgwwwgk...
.....kggwwwggk..
....kgggwwwgggk.
...kkggwwwwwggk.
..kwgggwwwwwggk.
..kwwggwwwwwggk.
...kkggggkggggk.
.....kkkk.kkkk..
)",
             R"(
....kkkkkk......
...kggggggkkk...
..kgppppgggggk..
.kggggggggggggk.
kwggggggkkgkkgk.
kwwgggggggwpwgk.
.kwgggggggwwwgk.
..kkkkkkkkkkkk..
)"),
      // Bird
      animal({{"b", {0x8FB8D8, 0x7293AD}},
              {"d", {0x5F8FB8, 0x4C7293}},
              {"c", {0xFFF6E6, 0xCEC6B9}},
              {"y", {0xE39A4A, 0xB77B3A}}},
             R"(
.......kkkkk....
......kbbbbbk...
.....kbbbbbbbkk.
.k...kbbbbkbbyyk
kdk..kbbbbbbcyk.
kddkkbbbbbbccck.
kddddddbbbcccck.
.kdddddddbcccck.
..kbddddbbccck..
...kbbbbbccck...
....kkkykkyk....
.......k..k.....
)",
             R"(
...kk...kkkkk...
..kddk.kbbbbbk..
..kdddkbbbbbbbk.
..kdddbbbbkbbyyk
...kdddbbbbbcyk.
.k.kddddbbbccck.
kdkkddddbbcccck.
kddbbddbbbcccck.
.kdbbbbbbccccck.
..kbbbbbbcccck..
...kkbbbbccck...
.....kkykkyk....
.......k..k.....
)",
             R"(
......kkkkkk....
....kkbbbbbbkk..
.k.kbbbbbbbbbbk.
kdkbbddbbbkkbbyk
kdddddddbbbbccck
.kdddddbbbbcccck
..kbbbbbbbcccck.
...kkkkkkkkkkk..
)"),
      // Penguin
      animal({{"n", {0x55648A, 0x434F6E}}, {"w", {0xFFF6E6, 0xCEC6B9}}, {"y", {0xE39A4A, 0xB77B3A}}},
             R"(
.....kkkkkk.....
....knnnnnnk....
...knnnnnnnnk...
...knwwnnwwnk...
...knwkwwkwnk...
...knwwyywwnk...
...knnwyywnnk...
..knnwwwwwwnnk..
.knnnwwwwwwnnnk.
.knnwwwwwwwwnnk.
.knnwwwwwwwwnnk.
..knwwwwwwwwnk..
...knwwwwwwnk...
...kyyykkyyyk...
....kkk..kkk....
)",
             R"(
.....kkkkkk.....
....knnnnnnk....
...knnnnnnnnk...
.k.knwwnnwwnk.k.
knkknwkwwkwnkknk
knnknwwyywwnknnk
.knnnnwyywnnnnk.
..knnwwwwwwnnk..
...knwwwwwwnk...
...knwwwwwwnk...
...knwwwwwwnk...
....knwwwwnk....
...kyyykkyyyk...
....kkk..kkk....
)",
             R"(
.........kkkk...
...kkkkkknnnnk..
..knnnnnnnnnnnk.
.knnnnnnnwwwwnk.
kynnnnnnnwkkwyyk
kyywwwwwwwwwwwk.
.kkkkkkkkkkkkk..
)"),
      // Turtle
      animal({{"g", {0x7FAE74, 0x668B5D}}, {"h", {0x56865A, 0x456B48}}, {"s", {0xE2D99A, 0xB5AE7B}}},
             R"(
.....kkkkk......
...kkgggggkkkkk.
..kghgghgghgsssk
.kgghggggghgsksk
.kghggghggghsssk
kshhhhhhhhhhssk.
.kssssssssssssk.
..ksskkkkkkssk..
...kk......kk...
)",
             R"(
...........kkkk.
..........kssssk
..........kskssk
..........kssssk
.....kkkk.ksskk.
...kkggggkkssk..
..kgghgghggssk..
.kgghggggghgssk.
.kghggghgggghsk.
kshhhhhhhhhhhsk.
.kkssssssssssk..
..kssskkksssk...
...kkk...kkk....
)",
             R"(
.....kkkkkkk....
...kkgggggggk...
..kghggghggghk..
.kgggghggghgggk.
khhhhhhhhhhhhhhk
.kkkkkkkkkkkkkk.
)"),
      // Fox
      animal({{"f", {0xD2622F, 0xA94D24}}, {"w", {0xFFF6E6, 0xCEC6B9}}, {"d", {0x8A5A3A, 0x6E472D}}},
             R"(
.........k...k..
........kdk.kdk.
........kfdkdfk.
........kfffffk.
.......kfffffffk
.......kfkfffkfk
.......kwwfffwwk
...kk...kwwkwwk.
..kffk..kfwwwfk.
.kffffkkffwwffk.
kffffffffffwffk.
kwwffffffffwffk.
.kwwffkfffkdddk.
..kkkk.kkk.kkk..
)",
             R"(
.........k...k..
.kk.....kdk.kdk.
kwwk....kfdkdfk.
kwffk...kfffffk.
kfffk..kfkfffkfk
.kfffk.kwwfffwwk
.kfffkkkkwwkwwk.
..kfffffffwwwfk.
..kfffffffffffk.
..kfffffffffffk.
..kffkffkkffkffk
..kddkddkkddkddk
...kk.kk..kk.kk.
)",
             R"(
..........k..k..
...kkkkkkkdkkdk.
..kffffffkffffk.
.kffffffffffffk.
kffffffffkkfkkfk
kffffffffwwkwwwk
kwwffffffffwwfk.
kwwwfffffffffk..
.kkkkkkkkkkkk...
)"),
      // Frog
      animal({{"g", {0x8FC45A, 0x729D47}}, {"y", {0xE2D99A, 0xB5AE7B}}, {"h", {0x56865A, 0x456B48}}},
             R"(
...kkk....kkk...
..kgggk..kgggk..
..kgykkkkkgykk..
..kggggggggggk..
.kggggggggggggk.
.kggkkkkkkkkggk.
.kghyyyyyyyyhgk.
kgghyyyyyyyyhggk
kgggkhhkkhhkgggk
.kkk.kk..kk.kkk.
)",
             R"(
...kkk....kkk...
..kgggk..kgggk..
..kgykkkkkgykk..
..kggggggggggk..
.kggggggggggggk.
.kggkkkkkkkkggk.
..kggggggggggk..
.kkghyyyyyyhgkk.
kgkghyyyyyyhgkgk
kgggghyyyyhggggk
.kggkggggggkggk.
kgggkkkkkkkkgggk
.kkk........kkk.
)",
             R"(
...kkk....kkk...
..kgggkkkkgggk..
.kggggggggggggk.
.kgkkkggggkkkgk.
kggggggggggggggk
kggghyyyyyyhgggk
kgggghhhhhhggggk
.kkkkkkkkkkkkkk.
)"),
      // Duck
      animal({{"y", {0xF2D25C, 0xC3A949}}, {"d", {0xD9B441, 0xAF9032}}, {"o", {0xE39A4A, 0xB77B3A}}},
             R"(
.........kkkk...
........kyyyyk..
.......kyyyyyyk.
.......kyyykyook
.k.....kyyyyyook
kdk....kkyyyykk.
kydkkkkyyyyyyk..
kyyyyyyyyyyyyyk.
kyyyddddddyyyyk.
.kyyyddddyyyyyk.
..kyyyyyyyyyyk..
...kkkkkkkkkk...
)",
             R"(
.........kkkk...
........kyyyyk..
.......kyyyyyyk.
.......kyyykyook
.......kyyyyyook
.kk.....kyyyykk.
kddk....kyyyyk..
kdddk.kkyyyyyk..
kydddkyyyyyyyyk.
kyyddddyyyyyyyk.
.kyyddddyyyyyyk.
..kyyyyyyyyyyk..
...kkyyyyyyyk...
.....kookkook...
......kk..kk....
)",
             R"(
.......kkkkk....
.k....kyyyyyk...
kdk..kyyyyyyykk.
kydkkyyykkyyyook
kyyyyyyyyyyyyyk.
kyyyddddddyyyyk.
.kyyyyyyyyyyyk..
..kkkkkkkkkkk...
)"),
      // Pig
      animal({{"p", {0xF0A8A8, 0xC18787}}, {"s", {0xD97F86, 0xAF656B}}},
             R"(
........kk...kk.
...kkkkksskkkssk
..kppppppppppppk
.kpppppspkpppkpk
.kpppppsppsssppk
kskppppsppkskppk
.ksppppsppsssppk
..kpppppssssssk.
..kppkppkppkppk.
..ksskssksskssk.
...kk.kk.kk.kk..
)",
             R"(
........kk...kk.
.k.....ksskkkssk
ksk....kspppppsk
.ksk...kpppppppk
ksk.kkkkpkpppkpk
.kskpppsppsssppk
..kppppsppkskppk
.kpppppsppsssppk
.kppppppssssspk.
.kppppppppppppk.
.kppppppppppppk.
.kppkppkppkppk..
.ksskssksskssk..
..kk.kk.kk.kk...
)",
             R"(
........kk...kk.
...kkkkksskkkssk
..kppppppppppppk
.kpppppskkpppkkk
kpppppspppsssppk
ksppppspppkskppk
.kpppppssssssssk
..kkkkkkkkkkkkk.
)"),
      // Hedgehog
      animal({{"q", {0x8A5A3A, 0x6E472D}}, {"t", {0xC9A27A, 0xA18261}}, {"f", {0xF6EFE2, 0xC6C0B6}}},
             R"(
.....kkkkk......
...kkqtqtqkk....
..kqtqqqtqqqkk..
.kqqqtqqqqtqffk.
kqtqqqqtqqqffkfk
kqqqqtqqqtqffffk
kqqtqqqqqqqfffkk
.kqqqqqqqqffffk.
..kttkttkkttkk..
...kk.kk..kk....
)",
             R"(
...k..k..k......
..ktkktkktk.....
.kqtqqtqqtqkkk..
kqqqqqqqqqqqffk.
ktqqtqqqtqqffffk
kqqqqqqqqqqffkfk
ktqqqtqqqtqffffk
kqqqqqqqqqqfffkk
.kqqtqqqtqffffk.
..kqqqqqqffffk..
...kttkkkkttk...
....kk....kk....
)",
             R"(
.....kkkkkk.....
...kkqtqqtqkk...
..kqqqqtqqqqtkk.
.kqtqqqqqtqqfffk
kqqqqtqqqqqfkkfk
.kqqqqqqqqffffkk
..kkkkkkkkkkkkk.
)"),
      // Elephant
      animal({{"e", {0x9FA9B8, 0x7F8794}}, {"r", {0x7F8A9C, 0x656E7D}}, {"w", {0xFFF6E6, 0xCEC6B9}}},
             R"(
....kkkkkkk.....
..kkeeeeeeekkk..
.keeeeeeeeeeeek.
keeeeeerrreeeeek
keeeeerrrrrekeek
keeeeerrrrreeeek
keeeeeerrreeewek
keeeeeeeeeeekeek
keeeeeeeeeekkeek
.keekeekeek.keek
.krrkrrkrrk.kek.
..kk.kk.kk...k..
)",
             R"(
............kk..
...........keek.
...kkkkkkkk.keek
..keeeeeeeekkeek
.keeeeeeeeeeeeek
keeeeeerrreekeek
keeeeerrrrreeek.
keeeeerrrrreewk.
keeeeeerrreeeek.
keeeeeeeeeeeek..
keeeekeeekeeek..
.krrrkrrrkrrrk..
..kkk.kkk.kkk...
)",
             R"(
.....kkkkkk.....
...kkeeeeeekkk..
..keeeeeeeeeeek.
.keeeeerrreeeeek
keeeeerrrrrkkeek
keeeeerrrrreeeek
keeeeeeerreeewek
keeeeeeeeeeeeeek
.kkkkkkkkkkkkkk.
)"),
  };
}

}  // namespace

const TidewellPixelSprite& MacNowSprites::sprite(MacNowAnimal animal, Mood mood) {
  static const auto all = drawAll();
  return all[static_cast<size_t>(animal)][static_cast<size_t>(mood)];
}
