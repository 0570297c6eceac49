#pragma once

#include <map>
#include <memory>

#include "TidewellUI/Wording/FileWork.h"
#include "foundation/Observable.h"

/// Which work on the user's files goes on. Every button that begins some, and every press, asks here, and a
/// page watches nothing else for that.
///
/// Whoever works holds a token until the result is on the page:
///
///     if (ongoing->obstacle(FileWork::purge)) return;
///     deleting_.start(deleteAll,
///                     [this, token = ongoing->begin(FileWork::purge)](Result all) { show(all); });
///
/// All of this belongs to the main thread. What the program's end waits for, any thread can ask of the guards
/// in `Quitting`.
class OngoingFileWork : public Observable, public std::enable_shared_from_this<OngoingFileWork> {
 public:
  using Token = std::shared_ptr<const void>;
  [[nodiscard]] Token begin(FileWork work);
  /// For a look at the Trash. After an undo or a deletion, that goes on until everybody has looked, so that
  /// no page offers what has gone. Null when there was none: then the buttons stay as they are.
  [[nodiscard]] Token beginLook();

  bool isGoingOn(FileWork work) const { return counts_->contains(work); }
  /// Whether anything goes on that puts things into the Trash or takes them out.
  bool isChangingFiles() const;
  /// What `wanted` has to wait for; nothing when it may begin.
  std::optional<FileWork> obstacle(FileWork wanted) const;
  /// The same in words, for a button that is off meanwhile.
  std::optional<std::string> obstacleText(FileWork wanted, const TidewellCopy& copy) const;

 private:
  void end(FileWork work);

  Published<std::map<FileWork, int>> counts_{this};  ///< Of the tokens. What doesn't go on has no entry.
};
