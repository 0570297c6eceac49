#include "CleanerCore/Model/FileResourceIdentity.h"

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "foundation/Volume.h"

std::optional<FileResourceIdentity> FileResourceIdentity::of(const Path& path) {
  const auto item = Descriptor::holding(path);
  return item ? ofDescriptor(item->get()) : std::nullopt;
}

std::optional<FileResourceIdentity> FileResourceIdentity::ofEntry(const char* name, int folder) {
  const auto item = Descriptor::holdingEntry(name, folder);
  return item ? ofDescriptor(item->get()) : std::nullopt;
}

std::optional<FileResourceIdentity> FileResourceIdentity::ofDescriptor(int descriptor) {
  const auto status = FileStatus::ofDescriptor(descriptor);
  if (!status) return std::nullopt;
  const auto volume = Volume::holdingDescriptor(descriptor, *status);
  return volume ? std::optional(of(*status, *volume)) : std::nullopt;
}

FileResourceIdentity FileResourceIdentity::of(const FileStatus& status, const Volume& volume) {
  FileResourceIdentity identity;
  identity.fileResourceIdentifier = volume.identifier() + "-" + std::to_string(status.inode);
  identity.volumeIdentifier = volume.identifier();
  identity.volumeName = volume.name;
  identity.isDirectory = status.isFolder();
  if (!status.isFolder()) identity.fileSize = status.size;
  identity.systemFileNumber = status.inode;
  identity.systemNumber = volume.number;
  identity.creationDate = status.created;
  identity.modificationDate = status.modified;
  return identity;
}
