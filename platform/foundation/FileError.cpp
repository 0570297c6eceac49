/*
 * Gathers related codes under one meaning and words the message by that meaning, so that a refused
 * and a timed out connection read the same, while `code` keeps the difference.
 */
#include "foundation/FileError.h"

#include <cstring>

int FileError::meaning() const {
  switch (code) {
    case ECONNABORTED:
    case ECONNREFUSED:
    case ECONNRESET:
    case EHOSTUNREACH:
    case ENETDOWN:
    case ENETUNREACH:
    case ETIMEDOUT:
      return EHOSTDOWN;
    case ENODEV:
    case ENOMEDIUM:
    case ENXIO:
    case ESHUTDOWN:
      return ENOTCONN;
    case EBADMSG:
    case EREMOTEIO:
    case EUCLEAN:
      return EIO;
    default:
      return code;
  }
}

std::string FileError::message() const {
  // Here the system speaks of hosts and endpoints.
  if (meaning() == EHOSTDOWN) return "Folder does not answer";
  if (meaning() == ENOTCONN) return "disk is missing or unreadable";
  // strerror would follow the locale.
  const char* text = strerrordesc_np(meaning());
  // The description is null for a number that the system doesn't know.
  return text ? text : "Unknown error " + std::to_string(code);
}
