#pragma once

#include <vector>

#include "TidewellUI/SystemData/SystemDataTexts.h"
#include "desktop/WebPage.h"

/// What the rows depend on beside their pieces.
struct MacSystemDataRowContext {
  /// The check also looks into what developers' tools keep, and at files of phones and tablets.
  bool checkAlsoLooksAtDeveloperTools = false;
  /// Words may speak of Full Disk Access.
  bool showsFullDiskAccessGuidance = false;
};

/// A piece of System Data in words, for its row and for what unfolds below it.
struct MacSystemDataRow {
  /// With which a tool clears its folder.
  struct Command {
    std::string tool, command;
    std::optional<std::string> note = {};

    bool operator==(const Command&) const = default;
  };
  struct Folder {
    std::string name, sizeText;

    bool operator==(const Folder&) const = default;
  };

  SystemDataPieceKind kind = {};
  std::string title;
  std::string summary;
  std::optional<std::string> sizeText = {};
  bool isSizeNumeric = false;  ///< It's no word in the place of a number.
  MacSystemDataReducer reducer = {};
  std::string actionText;        ///< What can be done about it.
  bool showsActionText = false;  ///< The title of its group doesn't say that already.
  /// Other apps' data was left out, since the user hasn't been asked about it.
  bool isHeldBack = false;

  std::vector<Folder> largestFolders = {};
  std::optional<std::string> howTo = {};
  std::vector<Command> commands = {};
  std::optional<std::string> checkCoverageNote = {};
  bool showsCheckButton = false;
  std::vector<std::string> cautions = {};  ///< The gravest first.
  std::optional<WebPage> guide = {};

  static MacSystemDataRow of(const SystemDataPiece& piece, const MacSystemDataRowContext& context,
                             const TidewellCopy& copy);

  bool operator==(const MacSystemDataRow&) const = default;
};
