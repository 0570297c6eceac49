#include <gtest/gtest.h>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "foundation/CurrentProcess.h"

TEST(ProtectedUserData, CoversWhatMustNeverBeTouched) {
  for (const auto* path : {
           "/h/Library/Containers/com.apple.Safari/Data",
           "/h/Library/Group Containers/group.com.apple",
           "/h/Library/Group Containers/group.com.apple.notes",
           "/h/Library/Mobile Documents",
           "/h/Library/Mobile Documents/com~apple~CloudDocs",
           "/h/Library/Application Support/CloudDocs/x",
           "/h/Library/Application Support/FileProvider",
           "/h/Library/File Provider",
           "/H/LIBRARY/KEYCHAINS",
           "/h/x/../Library//Mail/",
           "/h/Photos Library.photoslibrary/originals/1.jpg",
           "/h/x.BACKUP/below",
           "/h/Disk.img",
           "/h/Library/Mobile Documents/.Trash/disk.img",
       })
    EXPECT_TRUE(isProtectedUserDataPath(Path(path))) << path;
  for (const auto* path : {
           "/",
           "/h/Library",
           "/h/Library/Containers",
           "/h/Library/Containers/com.example.editor",
           "/h/Library/Containers/com.applepie",
           "/h/Library/Application Support",
           "/h/Library/Mobile Documents/.Trash/old",
           "/h/Library/Mobile Documents/.Trash/Library/Keychains",
           "/h/mydisk.img",
           "/h/Mail",
       })
    EXPECT_FALSE(isProtectedUserDataPath(Path(path))) << path;
}

TEST(ProtectedUserData, CoversWhatOtherPeopleOwn) {
  const ProtectedUserDataTrail films(Path("/disk/Videos"));
  const std::uint32_t user = CurrentProcess::userId();
  for (const auto kind : {FileStatus::Kind::file, FileStatus::Kind::folder}) {
    EXPECT_TRUE(films.protects({.kind = kind, .owner = user + 1}));
    EXPECT_FALSE(films.protects({.kind = kind, .owner = user}));
    EXPECT_FALSE(films.protects({.kind = kind, .owner = 0})) << "the system made it for this user";
  }
}
